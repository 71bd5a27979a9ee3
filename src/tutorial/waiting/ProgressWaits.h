// Steps that wait for a state of the game, for example until a safe is unlocked or a tower is in range.
#pragma once

#include "tutorial/StatefulAction.h"

namespace qorv {

// Waits until a safe at the locksmith is unlocked.
class SafeUnlockedAction : public StatefulAction {
  QORV_TYPE(SafeUnlockedAction, StatefulAction)
 public:
  ActionResult CheckResult(GameInstance* a_game) override;
};
// Waits until a safe at the locksmith is unlocked or being unlocked.
class SafeUnlockingAction : public StatefulAction {
  QORV_TYPE(SafeUnlockingAction, StatefulAction)
 public:
  ActionResult CheckResult(GameInstance* a_game) override;
};
// Waits until there is a safe at the locksmith that is not unlocked.
class LocksmithNotEmptyAction : public StatefulAction {
  QORV_TYPE(LocksmithNotEmptyAction, StatefulAction)
 public:
  ActionResult CheckResult(GameInstance* a_game) override;
};

// Waits until an attacker has a tower in its attack range.
class TowerInUnitAttackRangeAction : public StatefulAction {
  QORV_TYPE(TowerInUnitAttackRangeAction, StatefulAction)
 public:
  ActionResult CheckResult(GameInstance* a_game) override;

 private:
  int32_t m_unitID = 0;  // below 1: any
};

}  // namespace qorv
