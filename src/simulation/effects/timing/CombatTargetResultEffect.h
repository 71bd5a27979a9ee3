// The effects that go from an origin to a target: at once, as a projectile, as one that hits all along its way, or as
// an area that grows.
#pragma once

#include "foundation/math/FixedVectors.h"
#include "simulation/effects/timing/CombatResultEffect.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

class CombatEffectTimeData;
class OriginPositionData;
class TargetPositionData;
class TargetSelectIntervalData;

class CombatTargetResultEffect : public CombatResultEffect {
 public:
  CombatTargetResultEffect(Ref<CombatTargetedEffectInfo> a_info, CombatEffectParticipant& a_participant,
                           Ref<CombatEffectLevelResults> a_results);
  ~CombatTargetResultEffect() override;

  // Whether the participant tells anything of an origin or a target.
  static bool ValidateContext(CombatEffectParticipant& a_participant, bool a_populateInitialTarget);

  void OnStart() override;
  void OnComplete() override;

 protected:
  const CombatTargetedEffectInfo& TargetedInfo() const;
  TargetableInstance* OriginInstance() const;
  TargetableInstance* TargetInstance() const;

  void InitializePositionData();
  void FinalizePositionData();
  // For effects that apply their results bit by bit.
  void SetInterval(FixedValue a_start, FixedValue a_end, bool a_adds);

  // The records that this effect has made itself; those that came with the participant stay as they are.
  Ref<OriginPositionData> m_originData;
  Ref<TargetPositionData> m_targetData;
};

// Applies its results when it has arrived.
class CombatProjectileResultEffect : public CombatTargetResultEffect {
 public:
  CombatProjectileResultEffect(Ref<CombatProjectileEffectInfo> a_info, CombatEffectParticipant& a_participant,
                               Ref<CombatEffectLevelResults> a_results);
  ~CombatProjectileResultEffect() override;

  void OnStart() override;
  void UpdateEffect() override;
  bool IsComplete() override;

 protected:
  int32_t m_projectileTime = 0;  // ticks of flight

 private:
  FixedVector3 Origin() const;
  int32_t FlightTicks(FixedVector3 a_origin, FixedVector3 a_target) const;

  Ref<CombatEffectTimeData> m_projectileTimeData;
};

// Applies its results to each stretch of its way as it passes.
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
