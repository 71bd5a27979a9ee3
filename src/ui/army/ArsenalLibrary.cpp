// Part of ArsenalUI: the library, with a card for each unit or tower of the game. Those that the player owns come
// first.
#include <algorithm>
#include <tuple>

#include "engine/animation/Animator.h"
#include "engine/screen/ScrollView.h"
#include "foundation/text/CompareText.h"
#include "foundation/text/Fill.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenDragger.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/UIUtils.h"

namespace qorv {

static bool IsLevelable(int32_t a_held, int32_t a_needed) {
  return a_needed > 0 && a_held >= a_needed;
}

// --- Collecting and sorting ---

struct SortedName {
  std::string text;
  bool operator==(const SortedName&) const = default;
  std::strong_ordering operator<=>(const SortedName& a_other) const { return CompareText(text, a_other.text); }
};
static SortedName NameOf(LocalizationText* a_text) {
  return {a_text ? a_text->Text() : ""};
}

std::vector<ArsenalUI::CitizenArsenalData> ArsenalUI::FindUnits(int32_t& a_total) const {
  std::vector<CitizenArsenalData> found;
  const TownInstance* town = Current::PlayerTown();
  const UnitManager& units = UnitManager::Get();
  if (!town || !units.Manifest) return found;
  std::set<int32_t> owned;
  for (const Ref<qorv::CitizenData>& unit : town->Data->AllCitizens) {
    if (!unit->Template() || !FactionIsSelected(unit->Template()->Faction)) continue;
    found.push_back({unit, nullptr});
    owned.insert(unit->TemplateID());
  }
  for (const Ref<qorv::UnitTemplate>& unit : units.Manifest->UnitTemplates) {
    if (!unit->IsCitizen || unit->Rarity == Enums::RARITY::NONE || unit->LootLevel < 0) continue;
    if (!FactionIsSelected(unit->Faction)) continue;
    ++a_total;
    if (!owned.contains(unit->UnitTemplateID)) found.push_back({nullptr, unit});
  }

  struct Place {
    bool isMissing;
    int32_t lootLevel;  // 0 for owned units
    int32_t cost;
    SortedName name;
    auto operator<=>(const Place&) const = default;
  };
  auto placeOf = [](const CitizenArsenalData& a_unit) {
    const qorv::UnitTemplate& type = a_unit.CitizenData ? *a_unit.CitizenData->Template() : *a_unit.UnitTemplate;
    const bool isMissing = !a_unit.CitizenData;
    return Place{isMissing, isMissing ? type.LootLevel : 0, type.DeploymentCost, NameOf(type.DisplayName())};
  };
  std::ranges::stable_sort(found, {}, placeOf);
  return found;
}

std::vector<ArsenalUI::TowerData> ArsenalUI::FindTowers(int32_t& a_total) const {
  std::vector<TowerData> found;
  const TownInstance* town = Current::PlayerTown();
  const BuildingManager& buildings = BuildingManager::Get();
  if (!town) return found;
  std::set<int32_t> owned;
  for (const Ref<DefenseTowerUnitData>& tower : town->Data->AllDefenseTowers) {
    if (!FactionIsSelected(buildings.GetTowerFaction(tower->TowerDataTemplateID))) continue;
    found.push_back({nullptr, tower});
    owned.insert(tower->TowerDataTemplateID);
  }
  for (const Ref<TowerDataTemplate>& tower : buildings.GetTowers()) {
    if (tower->m_lootLevel < 0 || !FactionIsSelected(tower->m_faction)) continue;
    ++a_total;
    if (!owned.contains(tower->TemplateID)) found.push_back({tower, nullptr});
  }

  auto placeOf = [&](const TowerData& a_tower) {
    const bool isMissing = !a_tower.TowerUnitData;
    const Ref<TowerDataTemplate> type =
        isMissing ? a_tower.TowerTemplate : buildings.FindTowerData(a_tower.TowerUnitData->TowerDataTemplateID);
    return std::tuple(isMissing, isMissing ? type->m_lootLevel : 0, NameOf(type ? type->DisplayName.Get() : nullptr));
  };
  std::ranges::stable_sort(found, {}, placeOf);
  return found;
}

bool ArsenalUI::FactionIsSelected(Enums::FACTION a_faction) const {
  const auto state = m_factionFilterStates.find(a_faction);
  return state != m_factionFilterStates.end() && state->second;
}

// --- Building the library ---

void ArsenalUI::RefreshLibrary(bool a_staggerSpawn) {
  m_unitLoadCR.Stop();
  m_unitLoadCR = Start(RefreshLibraryWithFilters(a_staggerSpawn));
}
void ArsenalUI::OnNewUnitGained() {
  RefreshLibrary(false);
}

// If a_staggerSpawn is true, creates only two visible cards per frame, so that the opening animation stays smooth.
Routine ArsenalUI::RefreshLibraryWithFilters(bool a_staggerSpawn) {
  ClearPoolData(false);
  m_unusedUnitViews.insert(m_unusedUnitViews.end(), m_tokenEntries.begin(), m_tokenEntries.end());
  m_tokenEntries.clear();
  ShowCleanseAllPanel(false);
  if (m_currentTab == ArsenalTab::Artifacts) co_return;
  m_isLibraryBuilt = false;
  UIUtils::SetActive(m_nobodyLeftGO, false);
  if (m_building) {
    ShowAppearances();
    co_return;
  }

  const bool isTowers = m_currentTab == ArsenalTab::Towers;
  int32_t total = 0;
  const std::vector<CitizenArsenalData> units = isTowers ? std::vector<CitizenArsenalData>() : FindUnits(total);
  const std::vector<TowerData> towers = isTowers ? FindTowers(total) : std::vector<TowerData>();
  const size_t count = isTowers ? towers.size() : units.size();
  if (isTowers) UpdateRadiatedPanelVisibility(0);
  m_cardCount = static_cast<int>(count);
  FitLibrary();

  int32_t owned = 0;
  int32_t radiated = 0;
  int32_t shown = 0;
  for (size_t i = 0; i < count; ++i) {
    const Ref<ArsenalTokenEntry> entry = GetArsenalTokenEntry();
    if (!entry) continue;
    entry->SetArsenalUI(this);
    m_tokenEntries.push_back(entry);
    entry->del_elementClicked.Add(this, &ArsenalUI::UnitItemSelected);
    const bool isOwned = isTowers ? Load(*entry, towers[i]) : Load(*entry, units[i]);
    owned += isOwned;
    radiated += entry->IsRadiated();
    const bool isLastOwned =
        isOwned && (i + 1 == count || (isTowers ? !towers[i + 1].TowerUnitData : !units[i + 1].CitizenData));
    if (isLastOwned) {
      RefreshAvailableUnits();
      if (!isTowers) UpdateRadiatedPanelVisibility(radiated);
    }
    const bool isSeated = std::ranges::count(m_currentlySlottedUnitIDs, entry->GetUnitID()) > 0;
    if (isSeated) {
      UIUtils::SetActive(entry, false);
    } else {
      ++shown;
    }
    if (a_staggerSpawn && shown % 2 == 0) co_await NextFrame();
  }

  for (const Ref<ArsenalTokenEntry>& unused : m_unusedUnitViews) UIUtils::SetActive(unused, false);
  ShowFound(isTowers ? m_TowersFoundText : m_TroopsFoundText, owned, total);
  UIUtils::SetActive(isTowers ? m_TroopsFoundText : m_TowersFoundText, false);
  m_isLibraryBuilt = true;
  RefreshAvailableUnits();
  m_unitLoadComplete = true;
  if (const int32_t wanted = std::exchange(m_unitToSelect, -1); wanted != -1) SelectUnitByID(wanted);
}

// Returns true if the player owns the unit or tower.
bool ArsenalUI::Load(ArsenalTokenEntry& a_entry, const CitizenArsenalData& a_unit) {
  const Ref<qorv::CitizenData>& unit = a_unit.CitizenData;
  a_entry.SetShowName(unit != nullptr);
  if (!unit) {
    a_entry.LoadCitizenData(a_unit.UnitTemplate.Get(), m_preventInspection, m_exhuastionIndex);
    return false;
  }
  a_entry.LoadCitizenData(unit.Get(), m_preventInspection, m_showExhaustion, unit->IsNew());
  if (a_entry.UnitDragger()) a_entry.UnitDragger()->SetOverlayTransform(m_DraggingUnitOverlayTransform.Get());
  a_entry.del_cleanseClicked.Add(this, static_cast<void (ArsenalUI::*)(ArsenalTokenEntry*)>(&ArsenalUI::CleanseUnit));
  if (IsLevelable(unit->RewardTokens(), unit->GetRewardTokensToLevelUp())) {
    sm_viewedLevelableUnits.insert(unit->TemplateID());
  }
  return true;
}

bool ArsenalUI::Load(ArsenalTokenEntry& a_entry, const TowerData& a_tower) {
  const Ref<DefenseTowerUnitData>& tower = a_tower.TowerUnitData;
  a_entry.SetShowName(tower != nullptr);
  if (!tower) {
    a_entry.LoadDefenseTowerData(a_tower.TowerTemplate.Get());
    return false;
  }
  a_entry.LoadDefenseTowerData(tower.Get(), tower->IsNew());
  if (a_entry.UnitDragger()) a_entry.UnitDragger()->SetOverlayTransform(m_DraggingUnitOverlayTransform.Get());
  if (!m_isMoveModeTowerSwap &&
      IsLevelable(tower->UpgradeTokens, tower->GetRewardTokensToLevelUp(*Current::PlayerTown()))) {
    sm_viewedLevelableTowers.insert(tower->TowerDataTemplateID);
  }
  return true;
}

void ArsenalUI::ShowFound(const Ref<LocalizedText>& a_label, int32_t a_owned, int32_t a_total) {
  const auto found = New<LocalizationText>("UnitManagement", "FoundRatio");
  UIUtils::SetPlainText(a_label, Fill(found->Text(), a_owned, a_total));
  UIUtils::SetActive(a_label, true);
}

// --- Card pool ---

ArsenalTokenEntry* ArsenalUI::GetArsenalTokenEntry() {
  const auto unused = std::ranges::find_if(m_unusedUnitViews, [](const auto& entry) { return !entry->Initialized(); });
  if (unused != m_unusedUnitViews.end()) {
    const Ref<ArsenalTokenEntry> entry = *unused;
    m_unusedUnitViews.erase(unused);
    UIUtils::SetActive(entry, true);
    entry->Owner().MoveLast();
    return entry.Get();
  }
  auto* entry = GameObjectPool::GetFromPool<ArsenalTokenEntry>(m_arsenalTokenEntryTID);
  if (!entry) return nullptr;
  entry->Owner().SetParent(m_AvailableUnitAttachPoint.Get(), Keep::Local);
  entry->Owner().SetActive(true);
  return entry;
}

void ArsenalUI::ClearPoolData(bool a_releaseToPool) {
  for (const Ref<ArsenalTokenEntry>& entry : m_tokenEntries) {
    entry->del_elementClicked.Remove(this, &ArsenalUI::UnitItemSelected);
    entry->del_cleanseClicked.Remove(this,
                                     static_cast<void (ArsenalUI::*)(ArsenalTokenEntry*)>(&ArsenalUI::CleanseUnit));
    if (entry->UnitDragger()) entry->UnitDragger()->SetOverlayTransform(nullptr);
    entry->ClearData();
    UIUtils::SetActive(entry, false);
  }
  if (!a_releaseToPool) return;
  for (const auto* entries : {&m_tokenEntries, &m_unusedUnitViews}) {
    for (const Ref<ArsenalTokenEntry>& entry : *entries) GameObjectPool::ReleaseToPool(entry.Get());
  }
}

// --- Finding and updating single cards ---

ArsenalTokenEntry* ArsenalUI::GetArsenalTokenEntry(qorv::UnitTemplate* a_unit) const {
  const auto found = std::ranges::find_if(
      m_tokenEntries, [&](const Ref<ArsenalTokenEntry>& a_entry) { return a_entry->GetCitizenTemplate() == a_unit; });
  return a_unit && found != m_tokenEntries.end() ? found->Get() : nullptr;
}
ArsenalTokenEntry* ArsenalUI::GetArsenalTokenEntry(DefenseTowerUnitData* a_tower) const {
  const auto found = std::ranges::find_if(
      m_tokenEntries, [&](const Ref<ArsenalTokenEntry>& a_entry) { return a_entry->GetTowerData() == a_tower; });
  return a_tower && found != m_tokenEntries.end() ? found->Get() : nullptr;
}

void ArsenalUI::UpdateCitizen(qorv::CitizenData* a_citizen) {
  if (!a_citizen) return;
  const int32_t id = a_citizen->TemplateID();
  for (const Ref<ArsenalTokenEntry>& entry : m_tokenEntries) {
    if (!entry->GetCitizenData() || entry->GetCitizenData()->TemplateID() != id) continue;
    entry->LoadCitizenData(a_citizen, m_preventInspection, m_showExhaustion, a_citizen->IsNew());
    if (!IsLevelable(a_citizen->RewardTokens(), a_citizen->GetRewardTokensToLevelUp())) RemoveViewedUnit(id);
    break;
  }
  ArsenalSelectedUnitEntry* seat = GetUnitSlotByID(id);
  if (seat)
    seat->LoadData(a_citizen, m_slotContainer && m_slotContainer->IsSlotLocked(seat->SlotNumber()), m_showExhaustion);
}

void ArsenalUI::UpdateTower(DefenseTowerUnitData* a_tower) {
  const TownInstance* town = Current::PlayerTown();
  if (!a_tower || !town) return;
  const int32_t id = a_tower->TowerDataTemplateID;
  for (const Ref<ArsenalTokenEntry>& entry : m_tokenEntries) {
    if (!entry->GetTowerData() || entry->GetTowerData()->TowerDataTemplateID != id) continue;
    entry->LoadDefenseTowerData(a_tower, a_tower->IsNew());
    if (!IsLevelable(a_tower->UpgradeTokens, a_tower->GetRewardTokensToLevelUp(*town))) RemoveViewedTower(id);
    break;
  }
  if (ArsenalSelectedUnitEntry* seat = GetUnitSlotByID(id)) seat->LoadData(a_tower);
  OnTowerUpdated.Raise(a_tower);
}

void ArsenalUI::ScrollToEntry(int32_t a_index) {
  if (!m_AvailableUnitScrollRect) return;
  const auto count = static_cast<float>(m_tokenEntries.size());
  m_AvailableUnitScrollRect->SetPositionX(a_index == 0 || count < 2 ? 0 : static_cast<float>(a_index) / (count - 1));
}

}  // namespace qorv
