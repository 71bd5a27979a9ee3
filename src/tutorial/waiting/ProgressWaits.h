// Steps that wait for something to be so in the game: a safe that opens, a tower within reach.
#pragma once

#include "tutorial/StatefulAction.h"

namespace qorv {

// One of the locksmith's safes can be opened.
class SafeUnlockedAction : public StatefulAction {
  QORV_TYPE(SafeUnlockedAction, StatefulAction)
 public:
  ActionResult CheckResult(GameInstance* a_game) override;
};
// One of them is being unlocked, or already is.
class SafeUnlockingAction : public StatefulAction {
  QORV_TYPE(SafeUnlockingAction, StatefulAction)
 public:
  ActionResult CheckResult(GameInstance* a_game) override;
};
// There is one that cannot be opened yet.
class LocksmithNotEmptyAction : public StatefulAction {
  QORV_TYPE(LocksmithNotEmptyAction, StatefulAction)
 public:
  ActionResult CheckResult(GameInstance* a_game) override;
};

// An attacker has come near enough to a tower to hit it.
class TowerInUnitAttackRangeAction : public StatefulAction {
  QORV_TYPE(TowerInUnitAttackRangeAction, StatefulAction)
 public:
  ActionResult CheckResult(GameInstance* a_game) override;

 private:
  int32_t m_unitID = 0;  // below 1: any
};

}  // namespace qorv
