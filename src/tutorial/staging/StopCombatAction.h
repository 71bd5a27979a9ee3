// Pauses time, energy, towers, units and effects of a fight while its StatefulActionList runs, so that the tutorial can
// explain them. Units that the player deploys meanwhile arrive and are then paused as well.
#pragma once

#include "tutorial/StatefulAction.h"

namespace qorv {

class CombatFreeze;

class StopCombatAction : public StatefulAction {
  QORV_TYPE(StopCombatAction, StatefulAction)
 public:
  StopCombatAction();
  ~StopCombatAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  Ref<CombatFreeze> m_freeze;
};

}  // namespace qorv
