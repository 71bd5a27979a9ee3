// Part of WorldRegionTownNameHUDUI: the name plates of town and maps, and the player's rank.
#include <algorithm>
#include <utility>

#include "client/town/TownClientManager.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMapTitle.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Sprite.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/RegionTemplate.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/StartProgress.h"
#include "ui/hud/OverlayResourceBars.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/DailyArtifactsPanel.h"
#include "ui/missions/QuestPanel.h"
#include "ui/offers/DMOfferUI.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

constexpr int32_t c_artifactsTutorial = 103;  // until it is completed, the map displays no artifacts
constexpr int c_orderAbove = 16;
constexpr int c_order = 10;
constexpr float c_fadeSeconds = 0.25f;

WORLDMAP_STATE WorldRegionTownNameHUDUI::MapState() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  return map ? map->WorldMapState() : WORLDMAP_STATE::CLOSED;
}
TownMode WorldRegionTownNameHUDUI::ShownTown() {
  const TownClientManager* town = TownClientManager::Instance();
  return town ? town->TownMode() : TownMode::Home;
}

// --- Name plates ---

// True while the shop, an offer or a citizen's quest is open. The plates would be visible behind their titles.
static bool ArePlatesCovered() {
  return QorvShopUI::Instance() || DMOfferUI::InstanceOpen() || QuestPanel::IsOpen();
}

void WorldRegionTownNameHUDUI::EvaluateNameplateState() {
  if (m_hiddenForCombat) {
    ShowTownName(false, true);
    return;
  }
  switch (MapState()) {
    case WORLDMAP_STATE::OPEN_REGION:
      ShowRegionMapNameplate(true);
      RefreshPvPELO();
      break;
    case WORLDMAP_STATE::OPEN_WORLD:
      ShowWorldMapNameplate(true);
      RefreshPvPELO();
      break;
    case WORLDMAP_STATE::CLOSED:
      ShowTownName(true, true);
      break;
  }
}

void WorldRegionTownNameHUDUI::ShowTownName(bool a_show, bool a_updateRankAndElo) {
  if (m_TownNameplate) {
    SceneObject& plate = m_TownNameplate->Owner();
    if (!a_show || plate.Active()) {
      plate.SetActive(a_show);
    } else if (!m_hiddenForCombat) {
      plate.SetActive(!ArePlatesCovered());
      if (ShownTown() == TownMode::Home) m_TownNameplate->CheckXPAndLevel();
    }
  }
  if (a_show) ShowWorldMapNameplate(false);
  if (a_show || m_hiddenForCombat) ShowRegionMapNameplate(false);
  if (a_updateRankAndElo) UpdateRankAndEloPosition(false);
}

void WorldRegionTownNameHUDUI::ShowWorldMapNameplate(bool a_show) {
  UIUtils::SetActive(m_worldNameplate, a_show && !ArePlatesCovered());
  UpdateRankAndEloPosition(false);
  if (!a_show) return;
  ShowTownName(false, true);
  ShowRegionMapNameplate(false);
  DailyArtifactsPanel* artifacts = ArtifactsPanel();
  if (!artifacts) return;
  const bool isKnown =
      TutorialManager::HasInstance() && TutorialManager::Instance()->IsTutorialComplete(c_artifactsTutorial);
  artifacts->Owner().SetActive(isKnown && LoadingScreen::IsHidden());
  if (isKnown && !LoadingScreen::IsHidden()) Runnable::Run(RevealArtifactPanelCR(this), "RevealArtifactPanelCR");
}

// Displays the artifacts as soon as their tutorial has been completed.
void WorldRegionTownNameHUDUI::OnTutorialComplete(int32_t a_id) {
  if (a_id == c_artifactsTutorial && MapState() == WORLDMAP_STATE::OPEN_WORLD) ShowWorldMapNameplate(true);
}

DailyArtifactsPanel* WorldRegionTownNameHUDUI::ArtifactsPanel() const {
  return m_worldNameplate ? m_worldNameplate->GetInChildren<DailyArtifactsPanel>(true) : nullptr;
}

Routine WorldRegionTownNameHUDUI::RevealArtifactPanelCR(Ref<WorldRegionTownNameHUDUI> a_self) {
  co_await While([] { return !LoadingScreen::IsHidden(); });
  if (!a_self) co_return;
  if (DailyArtifactsPanel* artifacts = a_self->ArtifactsPanel()) artifacts->Owner().SetActive(true);
}

void WorldRegionTownNameHUDUI::ShowRegionMapNameplate(bool a_show, bool a_force) {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const RegionInstance* region = map ? map->CurrentRegion() : nullptr;
  if (!region && a_show && !a_force) return;
  UIUtils::SetActive(m_regionNameplate, a_show && !ArePlatesCovered());
  UpdateRankAndEloPosition(false);
  if (!a_show) return;
  const RegionTemplate* type = region ? region->Data()->Template() : nullptr;
  RegionMapTitle* title = m_regionNameplate ? m_regionNameplate->GetInChildren<RegionMapTitle>(true) : nullptr;
  if (type && title) title->Init(type->m_regionName, type->m_faction);
  ShowTownName(false, true);
  ShowWorldMapNameplate(false);
}

void WorldRegionTownNameHUDUI::DisplayTownName(const std::string& a_name) {
  if (m_TownNameplate) m_TownNameplate->DisplayTownName(a_name);
}

void WorldRegionTownNameHUDUI::RefreshPlayerTownNameDisplay() {
  if (!m_TownNameplate || ShownTown() != TownMode::Home || MapState() != WORLDMAP_STATE::CLOSED) return;
  m_TownNameplate->SyncDisplayToPlayerTownName();
}

void WorldRegionTownNameHUDUI::SetupTownNameplateForFriend(int32_t a_pvpRank, int32_t a_level, int32_t a_elo) {
  if (m_TownNameplate) {
    m_TownNameplate->SetXPBarActive(false);
    m_TownNameplate->SetRank(a_pvpRank);
    m_TownNameplate->SetLevel(a_level);
    m_TownNameplate->SetElo(PvPData::GetDisplayELO(a_elo, a_pvpRank));
    m_TownNameplate->TurnOffLevelUpButton();
  }
  EnableRankAndTownButtons(false);
}

void WorldRegionTownNameHUDUI::ResetTownNameplateForPlayer() {
  if (!m_TownNameplate) return;
  m_TownNameplate->SetXPBarActive(true);
  m_TownNameplate->SetRankToLocalPlayer();
  if (TutorialManager::IsTrained()) {  // the first tutorials hide both, and may belong to a previous account
    m_TownNameplate->SetRankPanelActive(true);
    m_TownNameplate->SetELOPanelActive(true);
  }
  Start(SetLevelNumberCR());
}

// Waits for the end of the loading screen, so that the player sees the level change.
Routine WorldRegionTownNameHUDUI::SetLevelNumberCR() {
  co_await While([] { return !LoadingScreen::IsHidden(); });
  // While the map is open, the current town may still be the one that was left.
  MapState() == WORLDMAP_STATE::CLOSED ? m_TownNameplate->SetLevelNumber() : m_TownNameplate->SetPlayerLevelNumber();
}

void WorldRegionTownNameHUDUI::EnableRankAndTownButtons(bool a_enable) {
  m_hidesForVisit = !a_enable;  // only visits disable them
  UIUtils::SetInteractive(m_rankAndEloButton, a_enable);
  UIUtils::SetInteractive(m_townLevelButton, a_enable);
}

void WorldRegionTownNameHUDUI::OnDMOfferOpened(bool a_opened, bool /*a_purchased*/) {
  if (DMOfferUI::NumInstancesOpen() > 1) return;  // another offer is still open
  CoverPlates(a_opened || QorvShopUI::Instance());
}

void WorldRegionTownNameHUDUI::CoverPlates(bool a_isCovered) {
  if (!WorldMapClientManager::HasInstance()) return;
  const bool isVisible = !a_isCovered && !m_hiddenForCombat && !QuestPanel::IsOpen();
  UIUtils::SetActive(m_TownNameplate, isVisible && MapState() == WORLDMAP_STATE::CLOSED);
  UIUtils::SetActive(m_worldNameplate, isVisible && MapState() == WORLDMAP_STATE::OPEN_WORLD);
  UIUtils::SetActive(m_regionNameplate, isVisible && MapState() == WORLDMAP_STATE::OPEN_REGION);
  a_isCovered ? ShowRankAndElo(false) : UpdateRankAndEloPosition(false);
  const MainUICanvas* canvas = a_isCovered ? nullptr : MainUICanvas::Instance();
  if (canvas && canvas->Owner().GetInChildren<OverlayResources>()) ShowNameplateAboveScreen();
}

// --- Rank, level and resources ---

void WorldRegionTownNameHUDUI::UpdateRankAndEloPosition(bool a_forceShow) {
  const FightScreens* fight = Screens::Fight();
  const bool isScouting = fight && fight->IsScouting();
  const bool hasNameplate = (m_worldNameplate && m_worldNameplate->Active()) ||
                            (m_regionNameplate && m_regionNameplate->Active()) ||
                            (m_TownNameplate && m_TownNameplate->Owner().Active());
  ShowRankAndElo(a_forceShow || (!isScouting && hasNameplate));
}

void WorldRegionTownNameHUDUI::ShowRankAndElo(bool a_show) {
  UIUtils::SetActive(m_rankAndEloRect, a_show);
}

void WorldRegionTownNameHUDUI::RefreshPvPELO() {
  // In another player's town, the plate displays the rating of that player.
  if (ShownTown() != TownMode::Home && MapState() == WORLDMAP_STATE::CLOSED) return;
  const PlayerData* player = PlayerData::Current();
  if (player && player->PvP && m_TownNameplate) m_TownNameplate->SetElo(player->PvP->DisplayELO());
}

void WorldRegionTownNameHUDUI::UpdateElo(PvPData* /*a_oldData*/, PvPData* /*a_newData*/) {
  RefreshPvPELO();
}

void WorldRegionTownNameHUDUI::UpdateRankIcon() {
  if (m_hudRankIcon) m_hudRankIcon->InitAsLocalPlayer(true);
}

Ref<Sprite> WorldRegionTownNameHUDUI::GetTrophiesIcon() const {
  return m_TownNameplate ? m_TownNameplate->GetEloIcon() : nullptr;
}

// A level-up may grant more experience before all listeners have been called. a_sender always has the latest values.
void WorldRegionTownNameHUDUI::UpdateXPAndLevel(Experience& a_sender, const Experience::ChangedEventArgs& a_args) {
  if (m_TownNameplate) m_TownNameplate->UpdateXPAndLevel({a_args.OldXP, a_sender});
  if (TownHUDUI* town = Screens::TownHUD()) town->UpdateXPAndLevel(nullptr, a_args);
}

void WorldRegionTownNameHUDUI::UpdateLevelNumber(int32_t a_nLevel) {
  if (m_TownNameplate) m_TownNameplate->DirectUpdateLevelNumber(a_nLevel);
}

void WorldRegionTownNameHUDUI::UpdateXPBar(const Experience& a_exp) {
  if (m_TownNameplate) m_TownNameplate->DirectUpdateXPBar(a_exp, true);
}

void WorldRegionTownNameHUDUI::UpdateSAFEIndicators(bool /*a_maxStorageUpdate*/, bool a_lerpValues) {
  if (!Current::Player()) return;
  if (ResourceHUD* bars = Screens::Bars()) bars->UpdateSAFEIndicators(false, a_lerpValues);
  del_SAFEChanged.Raise();
}

void WorldRegionTownNameHUDUI::TutorialShowResources(bool a_show) {
  ResourceHUD* bars = Screens::Bars();
  if (!bars) return;
  bars->TutorialShowResources(a_show);
  if (!a_show) return;
  bars->OverlayAll(false, false, false);
  bars->RefreshLayout();
}

// --- Displaying the name plate above other screens ---

void WorldRegionTownNameHUDUI::OverlayTownNameplate(bool a_show, bool a_fade, bool overrideTutorial,
                                                    std::function<void()> a_onOverlayComplete, float m_delay) {
  if (m_delay > 0) {
    Start(OverlayLaterCR(a_show, a_fade, overrideTutorial, std::move(a_onOverlayComplete), m_delay));
    return;
  }
  if (a_show) Owner().SetActive(true);
  if (m_TownNameplate) m_TownNameplate->Overlay(a_show, a_fade, overrideTutorial, std::move(a_onOverlayComplete));
}

Routine WorldRegionTownNameHUDUI::OverlayLaterCR(bool a_show, bool a_fade, bool overrideTutorial,
                                                 std::function<void()> a_onOverlayComplete, float a_delay) {
  co_await Seconds(a_delay);
  OverlayTownNameplate(a_show, a_fade, overrideTutorial, std::move(a_onOverlayComplete));
}

void WorldRegionTownNameHUDUI::OverlayCanvas(Canvas* a_canvas, FadeGroup* a_canvasGroup, bool a_show, bool a_fade,
                                             std::function<void()> a_onComplete) {
  if (Screens::Startup() && Screens::Startup()->IsLoading()) return;
  const auto complete = [&] {
    if (a_onComplete) a_onComplete();
  };
  if (!a_canvas) return complete();
  if (a_show) {
    a_canvas->SetOwnOrder(true);
    a_canvas->SetOrder(c_orderAbove);
  }
  if (!a_canvasGroup) {
    a_canvas->SetOwnOrder(a_show);
    a_canvas->SetOrder(a_show ? c_orderAbove : c_order);
    return complete();
  }
  const std::string name = "FadeCanvas_" + std::to_string(a_canvas->Id());
  if (currentOverlayAnimations.erase(name) > 0) Runnable::Cancel(name);
  if (a_fade) {
    a_canvasGroup->SetOpacity(a_show ? 0 : 1);
    currentOverlayAnimations.insert(name);
    Runnable::Run(FadeCanvas(a_canvas, a_canvasGroup, a_show ? 1 : 0, c_fadeSeconds, std::move(a_onComplete)), name);
    return;
  }
  a_canvasGroup->SetOpacity(1);
  a_canvas->SetOwnOrder(a_show);
  complete();
}

Routine WorldRegionTownNameHUDUI::FadeCanvas(Ref<Canvas> a_canvas, Ref<FadeGroup> a_group, float a_endValue,
                                             float a_duration, std::function<void()> a_onComplete) {
  const double start = Clock::Game();
  const float startValue = a_group->Opacity();
  float progress = 0;
  while (progress < 1) {
    progress = a_duration <= 0 ? 1 : std::min(1.0f, static_cast<float>(Clock::Game() - start) / a_duration);
    a_group->SetOpacity(startValue + (a_endValue - startValue) * progress);
    co_await NextFrame();
    if (!a_canvas || !a_group) co_return;
  }
  if (a_endValue == 0) {
    a_canvas->SetOwnOrder(false);
    a_canvas->SetOrder(c_order);
    a_group->SetOpacity(1);
  }
  if (a_onComplete) a_onComplete();
}

// Displays the player's own name plate above a screen.
void WorldRegionTownNameHUDUI::ShowNameplateAboveScreen() {
  if (m_hiddenForCombat) AllowResourcesInCombat = true;
  if (ArePlatesCovered()) return;  // it would cover the title of the shop or offer
  if (m_TownNameplate && !m_TownNameplate->Owner().Shown()) {
    m_TownNameplate->SyncDisplayToPlayerTownName();
    ResetTownNameplateForPlayer();
    m_TownNameplate->SetPlayerLevelNumber();
    m_TownNameplate->Owner().SetActive(true);
  }
  if (m_canvasGroup) m_canvasGroup->SetOpacity(1);  // the town editor hides the whole top bar
  OverlayTownNameplate(true, true, true);
}

// Returns true if the name plate is only visible because a screen has borrowed it: on the map, during a fight, or in
// another player's town.
bool WorldRegionTownNameHUDUI::IsNameplateOnlyAboveScreen() {
  const FightScreens* fight = Screens::Fight();
  return ShownTown() != TownMode::Home || Screens::IsMapOpen() || (fight && fight->HUDActive());
}

void WorldRegionTownNameHUDUI::HideNameplateAboveScreen() {
  if (m_hiddenForCombat) AllowResourcesInCombat = false;
  if (m_canvasGroup && m_forceHudHidden) m_canvasGroup->SetOpacity(0);
  if (!IsNameplateOnlyAboveScreen()) {
    OverlayTownNameplate(false, true, true);
    return;
  }
  OverlayTownNameplate(false, true, true, [] {
    WorldRegionTownNameHUDUI* bar = Screens::TopBar();
    if (!bar || !IsNameplateOnlyAboveScreen()) return;  // the player has returned home during the fade
    UIUtils::SetActive(bar->m_TownNameplate, false);
    const TownInstance* town = Current::Town();
    if (ShownTown() == TownMode::Home || Screens::IsMapOpen() || !town) return;
    bar->DisplayTownName(town->DisplayName());
    bar->ShowTownName(true, true);
  });
}

}  // namespace qorv
