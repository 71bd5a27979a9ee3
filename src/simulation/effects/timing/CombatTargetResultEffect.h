// Effects that go from an origin to a target: immediately, as a projectile, as a projectile that hits everything on its
// way, or as a growing area.
#pragma once

#include "foundation/math/FixedVectors.h"
#include "simulation/effects/timing/CombatResultEffect.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

class CombatEffectTimeData;
class OriginPositionData;
class TargetPositionData;

class CombatTargetResultEffect : public CombatResultEffect {
 public:
  CombatTargetResultEffect(Ref<CombatTargetedEffectInfo> a_info, CombatEffectParticipant& a_participant,
                           Ref<CombatEffectLevelResults> a_results);
  ~CombatTargetResultEffect() override;

  // Returns true if the participant defines an origin or a target.
  static bool ValidateContext(CombatEffectParticipant& a_participant, bool a_populateInitialTarget);

  void OnStart() override;
  void OnComplete() override;

 protected:
  const CombatTargetedEffectInfo& TargetedInfo() const;
  TargetableInstance* OriginInstance() const;
  TargetableInstance* TargetInstance() const;

  void InitializePositionData();
  void FinalizePositionData();
  // For effects that apply their results in several parts.
  void SetInterval(FixedValue a_start, FixedValue a_end, bool a_adds);

  // The positions that this effect has added itself. It does not change those that the participant already had.
  Ref<OriginPositionData> m_originData;
  Ref<TargetPositionData> m_targetData;
};

// Applies its results on arrival.
class CombatProjectileResultEffect : public CombatTargetResultEffect {
 public:
  CombatProjectileResultEffect(Ref<CombatProjectileEffectInfo> a_info, CombatEffectParticipant& a_participant,
                               Ref<CombatEffectLevelResults> a_results);
  ~CombatProjectileResultEffect() override;

  void OnStart() override;
  void UpdateEffect() override;
  bool IsComplete() override;

 protected:
  int32_t m_projectileTime = 0;  // flight time in ticks

 private:
  FixedVector3 Origin() const;
  int32_t FlightTicks(FixedVector3 a_origin, FixedVector3 a_target) const;

  Ref<CombatEffectTimeData> m_projectileTimeData;
};

// Applies its results to each section of its path as it passes.
class CombatIntervalProjectileResultEffect : public CombatProjectileResultEffect {
 public:
  CombatIntervalProjectileResultEffect(Ref<CombatIntervalProjectileEffectInfo> a_info,
                                       CombatEffectParticipant& a_participant, Ref<CombatEffectLevelResults> a_results);

  void OnStart() override;
  void UpdateEffect() override;
  void OnComplete() override;

 private:
  int32_t m_previousTime = 0;
};

// Applies its results to an area that grows over its duration.
class CombatExpandingResultEffect : public CombatTargetResultEffect {
 public:
  CombatExpandingResultEffect(Ref<CombatExpandingEffectInfo> a_info, CombatEffectParticipant& a_participant,
                              Ref<CombatEffectLevelResults> a_results);

  void OnStart() override;
  void UpdateEffect() override;
  void OnComplete() override;

 private:
  int32_t m_previousTime = 0;
};

}  // namespace qorv
