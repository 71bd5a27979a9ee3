/*
 * Works out whether the arsenal badge is visible. The badge combines its own count of running
 * token showers with the static conditions of ArsenalUI, which are defined further down. These
 * look for new items and for units or towers with enough tokens whose ids are not in the viewed
 * sets. The sets are static and are emptied when the account changes.
 */
#include "ui/army/ArsenalAlertUI.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "net/Account.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "ui/army/ArsenalUI.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/hud/ResourceShower.h"

namespace qorv {

QORV_DESCRIBE(ArsenalAlertUI) {}

void ArsenalAlertUI::CheckAlertStatus() {
  EnableAlert(m_showeringTokensCount == 0 && ArsenalUI::HasActions());
}

void ArsenalAlertUI::OnShoweringTokens(bool a_showing) {
  // Showers can overlap, so they are counted: two of them give 1, 2, 1, 0, and the badge may
  // return only at 0. Each call with true therefore needs a later one with false.
  m_showeringTokensCount += a_showing ? 1 : -1;
  CheckAlertStatus();
}

void ArsenalAlertUI::OnStarted() {
  ResourceShower::OnShowShowerTokens.Add(this, &ArsenalAlertUI::OnShoweringTokens);
  ArsenalUI::OnClosed.Add(this, &ArsenalAlertUI::ArsenalClosed);
}

// --- ArsenalUI: conditions of the badge ---

// a_seen contains the ids that the library has displayed since they could be levelled up.
static bool IsNewlyLevelable(int32_t a_held, int32_t a_needed, int32_t a_id, const std::set<int32_t>& a_seen) {
  // With 12 tokens held and 10 needed, this is true until the id is in a_seen. A cost of 0 or less
  // never counts, which rules out items without a next level.
  return a_needed > 0 && a_held >= a_needed && !a_seen.contains(a_id);
}

bool ArsenalUI::HasActions() {
  return HasTroopActions() || HasTowerActions() || HasArtifactActions();
}

bool ArsenalUI::HasTroopActions() {
  const TownInstance* town = Current::PlayerTown();
  return town && std::ranges::any_of(town->Data->AllCitizens, [](const Ref<CitizenData>& unit) {
           if (!unit->Template()) return false;  // an update has removed the unit
           return unit->IsNew() || IsNewlyLevelable(unit->RewardTokens(), unit->GetRewardTokensToLevelUp(),
                                                    unit->TemplateID(), sm_viewedLevelableUnits);
         });
}

bool ArsenalUI::HasTowerActions() {
  const TownInstance* town = Current::PlayerTown();
  return town && std::ranges::any_of(town->Data->AllDefenseTowers, [&](const Ref<DefenseTowerUnitData>& tower) {
           return tower->IsNew() || IsNewlyLevelable(tower->UpgradeTokens, tower->GetRewardTokensToLevelUp(*town),
                                                     tower->TowerDataTemplateID, sm_viewedLevelableTowers);
         });
}

bool ArsenalUI::HasArtifactActions() {
  const auto* crystals = CrystalServices::Inventory();
  return crystals && crystals->HasRevievedCrystal &&
         std::ranges::any_of(crystals->AllCrystals(), [](const Ref<CrystalInstance>& one) { return one->IsNew(); });
}

// The ids are those of templates, so they would also match the units and towers of the next
// player.
static void ForgetViewed() {
  ArsenalUI::sm_viewedLevelableUnits.clear();
  ArsenalUI::sm_viewedLevelableTowers.clear();
}
// The comma expression exists to subscribe during static initialization; the value itself is not
// used.
[[maybe_unused]] static const bool s_subscribed = (Account::OnChanging.Add(&ForgetViewed), true);

// Once its id is removed, a unit counts as unseen and can raise the badge again. The badge does
// not change until its next check.
void ArsenalUI::RemoveViewedUnit(int32_t a_templateID) {
  sm_viewedLevelableUnits.erase(a_templateID);
}
void ArsenalUI::RemoveViewedTower(int32_t a_templateID) {
  sm_viewedLevelableTowers.erase(a_templateID);
}

}  // namespace qorv
