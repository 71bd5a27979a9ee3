// Applies its results each time the health of its source falls to the next mark; one blow may pass several of them.
#pragma once

#include "simulation/effects/timing/CombatResultEffect.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

class OriginPositionData;
class TargetPositionData;

class CombatHealthIncrementResultEffect : public CombatResultEffect {
 public:
  CombatHealthIncrementResultEffect(Ref<CombatHealthIncrementEffectInfo> a_info, CombatEffectParticipant& a_participant,
                                    Ref<CombatEffectLevelResults> a_results);
  ~CombatHealthIncrementResultEffect() override;

  static bool ValidateContext(const CombatEffectParticipant& a_participant);

  void OnStart() override;
  void UpdateEffect() override;
  bool IsComplete() override;
  void OnComplete() override;

 private:
  const CombatHealthIncrementEffectInfo& HealthInfo() const;
  void CheckBreakpoints();

  bool m_isSuspended = false;
  size_t m_currentBreakpoint = 0;  // the next one
  // Made by this effect, or none.
  Ref<OriginPositionData> m_instanceOriginPosition;
  Ref<TargetPositionData> m_instanceTargetPosition;
};

}  // namespace qorv
