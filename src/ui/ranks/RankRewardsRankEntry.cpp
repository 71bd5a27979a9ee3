#include "ui/ranks/RankRewardsRankEntry.h"

#include "assets/AssetCacher.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Toggle.h"
#include "foundation/collections/StableSort.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/PvPRankManager.h"
#include "ui/base/UIUtils.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/ranks/RankInfoWindows.h"
#include "ui/ranks/RankRewardsDetailsUI.h"
#include "ui/ranks/RankRewardsTokenEntry.h"
#include "ui/safes/MeteorRankData.h"

namespace qorv {

QORV_DESCRIBE(RankRewardsRankEntry) {
  QORV_FIELDS(m_rankIcon, m_rankFlavorText, m_safeViewToggleText, m_safeViewToggleTextOutline,
              m_safeViewToggleTextOutlineColorTokens, m_safeViewToggleTextOutlineColorSafes, m_unitToggle, m_safeView,
              m_townView, m_meteorView, m_rankUnitViewParent, m_noUnitsGO, m_citizenViewParent, m_towerViewParent,
              m_rankUnitViewTID);
  QORV_METHODS(OnSafeButton);
}

RankRewardsRankEntry::RankRewardsRankEntry() = default;
RankRewardsRankEntry::~RankRewardsRankEntry() = default;

// Returns true if the rank unlocks units or towers.
static bool UnlocksUnitsOrTowers(int32_t a_bandLevel) {
  const auto* newUnits = UnitManager::Get().GetNewUnitsAtPvPBand(a_bandLevel);
  const auto newTowers = BuildingManager::Get().GetNewTowersAtPvPBand(a_bandLevel);
  return (newUnits && !newUnits->empty()) || (newTowers && !newTowers->empty());
}

void RankRewardsRankEntry::RefreshView(int32_t a_bandLevel, RankRewardsDetailsUI* a_parent, bool a_unitView) {
  m_bandLevel = a_bandLevel;
  m_parent = a_parent;
  // In the list, ranks without new units or towers show their safes.
  m_unitView = a_unitView && (!a_parent || UnlocksUnitsOrTowers(a_bandLevel));
  UpdateTabType();
  if (m_unitToggle) m_unitToggle->SetQuietly(!m_unitView);
}
void RankRewardsRankEntry::OnSafeButton(bool a_safeView) {
  m_unitView = !a_safeView;
  if (m_parent) m_parent->RememberView(m_bandLevel, m_unitView);
  UpdateTabType();
}

// Returns the rarity of the meteor in a row, or -1. It cannot be derived from the row number, because the content may
// not contain all rarities.
static int32_t MeteorInRow(int32_t a_row) {
  const MeteorRankData* meteors = MeteorRankData::Instance();
  const auto index = static_cast<size_t>(a_row) - 1;
  return meteors && index < meteors->MeteorRarityInfos().size()
             ? static_cast<int32_t>(meteors->MeteorRarityInfos()[index].m_rarity)
             : -1;
}

void RankRewardsRankEntry::UpdateTabType() {
  using Tab = RankRewardsDetailsUI::TabType;
  const Tab tab = m_parent ? m_parent->TabInfoType() : Tab::Rank;
  const bool isRank = tab == Tab::Rank;
  UIUtils::SetActive(m_safeView, isRank && !m_unitView);
  UIUtils::SetActive(m_rankUnitViewParent, isRank && m_unitView);
  UIUtils::SetActive(m_noUnitsGO, false);
  UIUtils::SetActive(m_townView, tab == Tab::Town);
  UIUtils::SetActive(m_meteorView, tab == Tab::Meteor);
  UIUtils::SetActive(m_unitToggle, isRank && UnlocksUnitsOrTowers(m_bandLevel));
  UIUtils::SetActive(m_rankIcon, isRank);
  UIUtils::SetActive(m_rankFlavorText, isRank);
  if (m_meteorView) m_meteorView->ClearData();
  if (tab == Tab::Meteor) {
    if (m_meteorView) m_meteorView->RefreshView(MeteorInRow(m_bandLevel));
  } else if (tab == Tab::Town) {
    if (m_townView) m_townView->RefreshView(m_bandLevel, m_parent->GetPoisUnlockedForLevel(m_bandLevel));
  } else {
    ShowRank();
    if (m_unitView) {
      ShowUnits();
    } else if (m_safeView) {
      m_safeView->RefreshView(m_bandLevel, true);
    }
  }
}

void RankRewardsRankEntry::ShowRank() {
  const char* words = m_unitView ? "ViewSafes" : "ViewUnits";
  UIUtils::SetText(m_safeViewToggleText, New<LocalizationText>("Ranks", words));
  if (m_safeViewToggleTextOutline) {
    m_safeViewToggleTextOutline->SetColor(m_unitView ? m_safeViewToggleTextOutlineColorTokens
                                                     : m_safeViewToggleTextOutlineColorSafes);
  }
  const PvPBandTemplate* band = PvPRankManager::Get().GetPvPBand(m_bandLevel);
  if (band) UIUtils::SetText(m_rankFlavorText, band->FlavorText);
  if (!m_rankIcon) return;
  const PlayerData* player = PlayerData::Current();
  const bool isOwn = player && player->PvP && player->PvP->CurrentBandID() == m_bandLevel;
  if (isOwn) {
    m_rankIcon->InitAsLocalPlayer(true);
  } else {
    m_rankIcon->Init(m_bandLevel, Enums::SURVIVALREWARDBAND::NONE, -1);
  }
  m_rankIcon->ShowVictoryPoints(isOwn);
}

// --- Units and towers ---

RankRewardsTokenEntry* RankRewardsRankEntry::NextTile(size_t a_index) {
  if (a_index == m_unitViews.size()) {
    m_unitViews.emplace_back(AssetCacher::Get().InstantiateComponent<RankRewardsTokenEntry>(m_rankUnitViewTID));
  }
  return m_unitViews[a_index].Get();
}

void RankRewardsRankEntry::ShowUnits() {
  constexpr int32_t c_topRank = 10;
  for (const Ref<RankRewardsTokenEntry>& tile : m_unitViews) {
    if (!tile) continue;
    tile->ClearData();
    tile->Owner().SetActive(false);
  }
  if (m_bandLevel > c_topRank) return;
  size_t count = 0;
  const auto show = [&](const Ref<SceneObject>& a_parent, const auto& a_load) {
    RankRewardsTokenEntry* tile = NextTile(count++);
    if (!tile) return;
    a_load(*tile);
    tile->Owner().SetParent(a_parent.Get(), Keep::Local);
    tile->Owner().SetActive(true);
  };
  if (const auto* found = UnitManager::Get().GetNewUnitsAtPvPBand(m_bandLevel)) {
    for (const auto& unit : *found) show(m_citizenViewParent, [&](auto& a_tile) { a_tile.LoadCitizenData(*unit); });
  }
  if (const auto found = BuildingManager::Get().GetNewTowersAtPvPBand(m_bandLevel)) {
    for (const auto& tower : *found)
      show(m_towerViewParent, [&](auto& a_tile) { a_tile.LoadDefenseTowerData(*tower); });
  }
  UIUtils::SetActive(m_noUnitsGO, count == 0);
  StableSort(m_unitViews, &Compare);
  for (const Ref<RankRewardsTokenEntry>& tile : m_unitViews) {
    if (tile) tile->Owner().MoveLast();
  }
}

int RankRewardsRankEntry::Compare(const Ref<RankRewardsTokenEntry>& a_left, const Ref<RankRewardsTokenEntry>& a_right) {
  const auto kind = [](const Ref<RankRewardsTokenEntry>& a_tile) {
    if (!a_tile || !a_tile->Initialized()) return 1;
    return a_tile->GetCitizenTemplate() ? 0 : 2;
  };
  const auto compare = [](const auto& a_first, const auto& a_second) {
    return a_first < a_second ? -1 : a_second < a_first ? 1 : 0;
  };
  const auto compareNames = [&](const LocalizationText* a_first, const LocalizationText* a_second) {
    return compare(a_first ? a_first->ToString() : "", a_second ? a_second->ToString() : "");
  };
  if (const int order = compare(kind(a_left), kind(a_right))) return order;
  if (kind(a_left) == 0) {
    const UnitTemplate& left = *a_left->GetCitizenTemplate();
    const UnitTemplate& right = *a_right->GetCitizenTemplate();
    if (const int order = compare(left.LootLevel, right.LootLevel)) return order;
    if (const int order = compare(left.DeploymentCost, right.DeploymentCost)) return order;
    return compareNames(left.DisplayName(), right.DisplayName());
  }
  if (kind(a_left) == 1) return 0;
  const TowerDataTemplate& left = *a_left->GetTowerDataTemplate();
  const TowerDataTemplate& right = *a_right->GetTowerDataTemplate();
  if (const int order = compare(left.m_lootLevel, right.m_lootLevel)) return order;
  return compareNames(left.DisplayName.Get(), right.DisplayName.Get());
}

}  // namespace qorv
