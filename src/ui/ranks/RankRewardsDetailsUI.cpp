#include "ui/ranks/RankRewardsDetailsUI.h"

#include <algorithm>

#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/WorldMapManager.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/ranks/RankRewardsRankEntry.h"
#include "ui/safes/MeteorRankData.h"
#include "ui/widgets/RowList.h"

namespace qorv {

QORV_DESCRIBE(RankRewardsDetailsUI) {
  QORV_FIELDS(m_window, m_entryList, m_townTabActive, m_townTabInactive, m_rankTabActive, m_rankTabInactive,
              m_meteorTabActive, m_meteorTabInactive, m_townTabLevelActive, m_townTabLevelInactive, m_rankTabImage,
              m_rankActiveTabImage);
  QORV_METHODS(OnRankTab, OnTownTab, OnMeteorTab);
}

Ref<RankRewardsDetailsUI> RankRewardsDetailsUI::s_instance;

RankRewardsDetailsUI::RankRewardsDetailsUI() = default;
RankRewardsDetailsUI::~RankRewardsDetailsUI() = default;

static int32_t TownLevel() {
  const PlayerData* player = PlayerData::Current();
  return player && player->Town && player->Town->XP ? player->Town->XP->Level() : 1;
}

void RankRewardsDetailsUI::OnCreated() {
  s_instance = this;
  Display::OnChanged.AddWhileRunning(this, &RankRewardsDetailsUI::OnDisplayChanged);
  const auto& manifest = WorldMapManager::Get().m_poiManifest;
  if (!manifest) return;
  for (const Ref<MapPOITemplate>& point : manifest->POITemplates) {
    if (!point->IsPeriodicPOI()) ++m_poiLevelUnlockMap[point->m_unlockPlayerLevel];
  }
}
void RankRewardsDetailsUI::OnStarted() {
  const PlayerData* player = PlayerData::Current();
  if (m_currentBand == -1 && player && player->PvP) RefreshView(player->PvP->CurrentBandID());
  RefreshLevel(TownLevel());
}
void RankRewardsDetailsUI::OnDestroyed() {
  if (s_instance.Peek() == this) s_instance = nullptr;
}

void RankRewardsDetailsUI::SetBand(int32_t a_band) {
  RefreshView(std::clamp(a_band, 1, MAX_BAND));
}
void RankRewardsDetailsUI::RefreshView(int32_t a_band) {
  m_currentBand = a_band;
  const std::vector<Ref<Sprite>>& icons = GameSettings::Game().m_rankIcons;
  const auto band = static_cast<size_t>(a_band);
  for (const Ref<Picture>& image : {m_rankTabImage, m_rankActiveTabImage}) {
    if (image && band < icons.size()) image->SetSprite(icons[band]);
  }
  SwitchTabs(m_tabType, true);
}
void RankRewardsDetailsUI::RefreshLevel(int32_t a_level) {
  for (const Ref<Label>& text : {m_townTabLevelActive, m_townTabLevelInactive}) {
    if (text) text->SetText(std::to_string(a_level));
  }
}

int32_t RankRewardsDetailsUI::GetPoisUnlockedForLevel(int32_t a_townLevel) const {
  const auto found = m_poiLevelUnlockMap.find(a_townLevel);
  return found == m_poiLevelUnlockMap.end() ? 0 : found->second;
}
void RankRewardsDetailsUI::RememberView(int32_t a_bandLevel, bool a_isUnitView) {
  a_isUnitView ? (void)m_safeViews.erase(a_bandLevel) : (void)m_safeViews.insert(a_bandLevel);
}

// --- Tabs ---

int32_t RankRewardsDetailsUI::RowCount() const {
  const MeteorRankData* meteors = MeteorRankData::Instance();
  switch (m_tabType) {
    case TabType::Rank:
      return MAX_BAND;
    case TabType::Meteor:
      return meteors ? static_cast<int32_t>(meteors->MeteorRarityInfos().size()) : 0;
    default:
      return TownDataManager::Get().MaxTownLevel();
  }
}

void RankRewardsDetailsUI::SwitchTabs(TabType a_type, bool a_waitForInit) {
  m_tabType = a_type;
  UIUtils::SetActive(m_rankTabActive, a_type == TabType::Rank);
  UIUtils::SetActive(m_rankTabInactive, a_type != TabType::Rank);
  UIUtils::SetActive(m_townTabActive, a_type == TabType::Town);
  UIUtils::SetActive(m_townTabInactive, a_type != TabType::Town);
  for (const auto& tab : {m_meteorTabActive, m_meteorTabInactive})
    UIUtils::SetActive(tab, false);  // the meteor tab is opened only by WorldRegionTownNameHUDUI::OpenMeteorRewards
  Start(ShowRowsCR(a_waitForInit));
}

// Returns the row of the player's own rank or town level, or the first one in the tab of the meteors.
int RankRewardsDetailsUI::OwnRow() const {
  const int32_t own = m_tabType == TabType::Rank ? m_currentBand : m_tabType == TabType::Town ? TownLevel() : 1;
  return std::clamp(own, 1, std::max(RowCount(), 1)) - 1;
}

// Fills the list and scrolls to the player's own rank or town level.
Routine RankRewardsDetailsUI::ShowRowsCR(bool a_waitForInit) {
  if (a_waitForInit) co_await NextFrame();
  if (!m_entryList) co_return;
  const int32_t count = RowCount();
  m_entryList->Fill(static_cast<size_t>(count), [this](SceneObject& a_row, int a_index) {
    if (auto* entry = a_row.Get<RankRewardsRankEntry>()) {
      entry->RefreshView(a_index + 1, this, !m_safeViews.contains(a_index + 1));
    }
  });
  FitWindow();
  m_entryList->CenterOn(OwnRow());
}

// --- Display ---

// If the player's own row was visible before a rotation, it remains completely visible.
void RankRewardsDetailsUI::OnDisplayChanged() {
  if (m_entryList) Start(FitToDisplayCR(m_entryList->Row(OwnRow()) != nullptr));
}
Routine RankRewardsDetailsUI::FitToDisplayCR(bool a_showsOwnRow) {
  co_await NextFrame();  // waits for the new layout
  FitWindow();
  if (a_showsOwnRow) m_entryList->ScrollTo(OwnRow());
}

// In portrait orientation, makes the window as high as its list, as far as the display allows.
void RankRewardsDetailsUI::FitWindow() {
  const ScrollView* list = m_entryList->Get<ScrollView>();
  if (!m_window || !list || !list->Content() || !Display::IsUpright()) return;
  constexpr float c_margins = 184;  // total space above and below the window, including its title
  const float needed = m_window->Height() - list->View().Height() + list->Content()->Height();
  m_window->SetSize(Axis::Vertical, std::min(needed, Owner().Rect()->Height() - c_margins));
}

}  // namespace qorv
