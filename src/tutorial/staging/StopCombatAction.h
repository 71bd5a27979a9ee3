// A fight stands still as long as the list runs, so that it can be explained: time, energy, towers, units and effects.
// A unit that the player deploys meanwhile arrives, then stands still, too. Afterwards everything goes on where it was.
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
