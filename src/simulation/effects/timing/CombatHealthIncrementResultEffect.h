// Applies its results each time the health of its source drops to the next breakpoint. A single hit may reach several
// breakpoints.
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
  size_t m_currentBreakpoint = 0;  // index of the next breakpoint
  // Created by this effect, or null.
  Ref<OriginPositionData> m_instanceOriginPosition;
  Ref<TargetPositionData> m_instanceTargetPosition;
};

}  // namespace qorv
