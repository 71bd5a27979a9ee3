// Effects that apply their results in pulses: auras, burning ground, healing fields. With a negative duration, they
// last as long as their source lives, and pause while it is stunned.
#pragma once

#include <memory>
#include <vector>

#include "simulation/effects/timing/CombatResultEffect.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

class CombatEffectPulseData;
class CombatEffectTargetData;

class CombatPeriodicResultEffect : public CombatResultEffect {
 public:
  CombatPeriodicResultEffect(Ref<CombatPeriodicEffectInfo> a_info, CombatEffectParticipant& a_participant,
                             Ref<CombatEffectLevelResults> a_results);
  ~CombatPeriodicResultEffect() override;

  static bool ValidateContext(CombatEffectParticipant& a_participant, const CombatPeriodicEffectInfo& a_info);

  void OnStart() override;
  void UpdateEffect() override;
  bool IsComplete() override;
  void OnComplete() override {}

 protected:
  const CombatPeriodicEffectInfo& PeriodicInfo() const;
  virtual int32_t GetTotalFrameDuration() const;
  virtual int32_t GetRequiredTicks() const;  // ticks between pulses
  virtual void RunResults();                 // runs one pulse

 private:
  void Begin();  // also called after a stun

  int32_t m_deltaTickCount = 0;  // ticks since the last pulse
  Ref<CombatEffectTargetData> m_impactTargetData;
  // The targets hit since the start or the last stun.
  std::shared_ptr<std::vector<Ref<TargetableInstance>>> m_presentationImpactList;
  bool m_isSuspended = false;
};

// Pulses once at the end of its duration, and once more for each additional source of the power, up to
// m_extraSourceCap.
class CombatScalablePeriodicResultEffect : public CombatPeriodicResultEffect {
 public:
  CombatScalablePeriodicResultEffect(Ref<CombatScalablePeriodicEffectInfo> a_info,
                                     CombatEffectParticipant& a_participant, Ref<CombatEffectLevelResults> a_results);
  ~CombatScalablePeriodicResultEffect() override;

  bool IsComplete() override;

 protected:
  int32_t GetTotalFrameDuration() const override;
  int32_t GetRequiredTicks() const override;
  void RunResults() override;

 private:
  int32_t m_extraSources = 0;
  Ref<CombatEffectPulseData> m_pulseData;
};

}  // namespace qorv
