/*
 * Lets tutorial steps wait for a state by testing the game anew in each CheckResult, without
 * subscriptions or stored results. A state that already holds therefore ends the step at its first
 * check. The three safe steps only differ in the test that they pass to AnySafe, while the tower
 * step searches the town itself. A missing player, locksmith or town means that the step keeps
 * waiting, not that it fails.
 */
#include "tutorial/waiting/ProgressWaits.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE(SafeUnlockedAction) {}
QORV_DESCRIBE(SafeUnlockingAction) {}
QORV_DESCRIBE(LocksmithNotEmptyAction) {}
QORV_DESCRIBE(TowerInUnitAttackRangeAction) {
  QORV_FIELDS(m_unitID);
}

using ActionResult = StatefulAction::ActionResult;

// The test is a plain function pointer, so the lambdas passed here must not capture anything.
static ActionResult AnySafe(bool (*a_test)(const SafeData&)) {
  const PlayerInstance* player = Current::Player();
  const Locksmith* locksmith = player ? player->Data->Info->Locksmith.Get() : nullptr;
  // A null locksmith ends the loop before its first pass. Slots can be empty, hence the null check
  // on each safe.
  for (int32_t i = 0; locksmith && i < locksmith->MaxCapacity(); ++i) {
    const SafeData* safe = locksmith->GetSafe(i);
    if (safe && a_test(*safe)) return StatefulAction::Succeeded;
  }
  return StatefulAction::InProgress;
}
ActionResult SafeUnlockedAction::CheckResult(GameInstance* /*a_game*/) {
  return AnySafe([](const SafeData& a_safe) { return a_safe.IsUnlocked(); });
}
ActionResult SafeUnlockingAction::CheckResult(GameInstance* /*a_game*/) {
  // Unlocked safes count too, in case the unlocking starts and ends between two checks.
  return AnySafe([](const SafeData& a_safe) { return a_safe.IsUnlocking() || a_safe.IsUnlocked(); });
}
ActionResult LocksmithNotEmptyAction::CheckResult(GameInstance* /*a_game*/) {
  // If all safes are unlocked, the step keeps waiting as if there were none.
  return AnySafe([](const SafeData& a_safe) { return !a_safe.IsUnlocked(); });
}

ActionResult TowerInUnitAttackRangeAction::CheckResult(GameInstance* /*a_game*/) {
  const TownInstance* town = Current::Town();
  if (!town) return InProgress;
  const auto buildings = town->Data->Grid->GetBuildings(false);
  for (const Ref<UnitInstance>& attacker : town->Attackers()) {
    // With m_unitID 0 any attacker will do; with 12, attackers of other templates are skipped.
    if (!attacker || (m_unitID > 0 && attacker->TemplateID() != m_unitID)) continue;
    for (const Ref<BuildingTileOccupant>& place : buildings) {
      BuildingInstance* building = place->BuildingInstance();
      // One pair of attacker and tower is enough. The range is measured from the attacker's
      // present position.
      if (building && building->TowerControl && attacker->TargetInRange(building, attacker->Position())) {
        return Succeeded;
      }
    }
  }
  return InProgress;
}

}  // namespace qorv
