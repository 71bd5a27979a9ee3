#include "ui/hud/TownHUDUI.h"

#include <algorithm>

#include "client/camera/QorvSimCamera.h"
#include "client/start/LoadTimer.h"
#include "client/start/QorvMatchmaker.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "foundation/types/Describe.h"
#include "net/Account.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/events/QorvEventData.h"
#include "tutorial/TutorialManager.h"
#include "ui/army/ArsenalAlertUI.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/defense/DefenseRewardsHUDButton.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/events/TieredSpenderEventTimer.h"
#include "ui/flow/OpenScreen.h"
#include "ui/flow/ScoutingPhase.h"
#include "ui/flow/StartProgress.h"
#include "ui/guild/GuildChatView.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/ResourceShower.h"
#include "ui/hud/SocialNotificationView.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/AchievementsPanel.h"
#include "ui/missions/DailyMissionsAlertableItem.h"
#include "ui/missions/DailyMissionsPanel.h"
#include "ui/missions/NewspaperUI.h"
#include "ui/offers/DMOfferNotif.h"
#include "ui/offers/DMOfferUISingle.h"
#include "ui/safes/LocksmithPanel.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/shop/ShopAlertUI.h"

namespace qorv {

QORV_DESCRIBE_ENUM(TownHUDUI::SocialTab) {
  QORV_MEMBERS(TownHUDUI::SocialTab, Friends, Mailbox, Guild);
}
QORV_DESCRIBE(TownHUDUI) {
  QORV_FIELDS(m_ShopButton, m_MapButton, m_HomeButton, m_FreeSafesButton, m_LibraryButton, m_moveModeButton,
              m_OptionsButton, m_socialButton, m_ChatButton, m_NewspaperButton, m_eventsButton, m_MeteorButton,
              m_meteorRevealAnimator, m_MissionSafesButton, m_battleButtonAnchor, m_battleButtonAnimator,
              m_battleButtonCanvasGroup, m_battleBtnGlowObj, m_arsenalBtnGlowObj, m_PlaceholderButtonsGO,
              m_ShopButtonPlaceholder, m_MapButtonPlaceholder, m_FreeSafesButtonPlaceholder, m_LibraryButtonPlaceholder,
              m_moveModeButtonPlaceholder, m_AchievementButtonPlaceholder, m_socialButtonPlaceholder,
              m_MissionSafesButtonPlaceholder, m_MapNewNotification, m_HomeNewNotification, m_DefenseLogNotification,
              m_MoveModeNotification, m_locksmithPanel, m_FreeSafesScript, m_dailyMissionAlert, m_shopAlertUI,
              m_arsenalAlertUI, m_socialNotification, m_dmOfferNotifcation, m_shopButtonEventTimer,
              m_secsToDelayNotification, m_shopActive);
  QORV_METHODS(MapButtonClicked, HomeButtonClicked, OnOpenShop, OpenOptions, OpenEvents, OpenCitizenManagement,
               OnMoveModeButtonClicked, MeteorButtonClicked, OpenDailyMissionsPanel, OpenDefenseRewards,
               OpenDefenseScreen, OpenNewspaper, TellLater);
  type.Method("OpenSocial", static_cast<void (Self::*)(bool)>(&Self::OpenSocial));
}

void TownHUDUI::OnStarted() {
  DailyMissionsPanel::OnMissionRewardCollected.Add(this, &TownHUDUI::OnMissionRewardCollected);
  AchievementsPanel::OnMissionRewardCollected.Add(this, &TownHUDUI::OnMissionRewardCollected);
  QorvEventData::OnSynced.Add(this, &TownHUDUI::OnEventsSynced);
  // The timers of offers and events are displayed at the same place.
  TieredSpenderEventTimer::OnShowTieredSpenderTimer.Add(this, [this](bool) { SetDMOfferNotif(); });
  Account::OnChanging.Add(this, [this] {
    NewspaperUI::CloseOpen();
    ShowMapNotifcation(false);  // RefreshMapNotification() does not hide it for towns at level 1
  });
}

void TownHUDUI::ShowConditionalButtons() {
  UIUtils::SetActive(m_MeteorButton, HasMeteors());
  RefreshEventButton();
  UIUtils::SetActive(m_moveModeButton, CanAccessMoveMode());
}

Routine TownHUDUI::OpenPvPBrochureAfterLoad() {
  co_await While([] { return !LoadingScreen::IsHidden(); });
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->PvPButtonClicked();
}

Animator* TownHUDUI::LibraryButtonAnimator() {
  if (!m_LibraryButtonAnimator && m_LibraryButton) m_LibraryButtonAnimator = m_LibraryButton->Get<Animator>();
  return m_LibraryButtonAnimator.Get();
}
SceneObject* TownHUDUI::LibraryButtonAttractionPoint() {
  if (!m_LibraryButtonAttractionPoint && m_LibraryButton) {
    m_LibraryButtonAttractionPoint = m_LibraryButton->Owner().FindChild("Library_btnAttractionPoint");
  }
  return m_LibraryButtonAttractionPoint.Get();
}
bool TownHUDUI::HasActiveShowers() const {
  return std::ranges::any_of(m_showers, [](const Ref<ResourceShower>& shower) { return shower && shower->Running(); });
}
void TownHUDUI::MapButtonClicked() {
  Screens::DeselectObject();
  if (m_locksmithPanel) m_locksmithPanel->ClickedClose();
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomOutFromCurrentLocation();
  LoadTimer::BeginTimingLoadEvent(LoadEvent::WorldMap);
  EnterMap();
}
void TownHUDUI::EnterMap() {
  Runnable::Run(EnterMapCR(true), "EnterMapCR");
}
Routine TownHUDUI::EnterMapCR(bool a_refreshRegionNameplates) {
  return OpenMapCR(a_refreshRegionNameplates, [this] { EnteringMapHUD(); });
}
Routine TownHUDUI::OpenMapCR(bool a_refreshRegionNameplates, std::function<void()> a_showHUD) {
  WorldMapClientManager& map = *WorldMapClientManager::Instance();
  map.LoadingMap = true;
  LoadingScreen::Show();
  co_await Through(LoadingScreen::WaitUntilShownCR());
  co_await Done(map.OpenWorldMap(a_refreshRegionNameplates));
  if (!map.MapIsOpen()) {  // the player was reloaded in the meantime and is at home
    if (StartProgress* start = Screens::Startup()) start->HideLoadingScreenAfterTownLoads();
    co_return;
  }
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomOutToCurrentLocation();
  a_showHUD();
  co_await NextFrame();
  LoadTimer::EndTimingLoadingEvent(LoadEvent::WorldMap);
  LoadingScreen::Hide();
}
void TownHUDUI::EnteringMapHUD() {
  m_hiddenForCombat = false;
  SetButtonVisibility(true);
  UIUtils::SetActive(m_battleButtonAnchor, false);
  ShowConditionalButtons();
  const PlayerData* player = PlayerData::Current();
  ShowHomeNotification(player && player->Town->XP->CanLevel());
  ShowMapNotifcation(false);
}
void TownHUDUI::ExitMapToHUD() {
  ShowConditionalButtons();
  RefreshNotifications();
}
void TownHUDUI::HomeButtonClicked() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (!map || map->WorldMapState() == WORLDMAP_STATE::CLOSED) RefreshNotifications();
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->HomeButtonClicked();
}
void TownHUDUI::ReturnHomeFromFriendsTown(TownMode a_townMode) {
  if (TownClientManager* town = TownClientManager::Instance()) town->ReturnHome();
  if (CombatManager* combat = Current::Combat()) combat->ClearPOI();
  if (ScoutingPhase* scouting = Screens::Scouting()) scouting->ClearPvPTown();
  if (WorldMapClientManager* map = WorldMapClientManager::Instance()) map->CloseMap();
  SetTownButtonsActive(true, true, true, false, true, true, true, true, true, true, true, true);
  ExitMapToHUD();
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInToCurrentLocation();
  if (StartProgress* start = Screens::Startup()) start->HideLoadingScreenAfterTownLoads();
  QorvSimClient::Get().UpdatePeriodicPOIState(nullptr);
  ShowLocksmith(true);
  if (a_townMode != TownMode::GuildMate) return;
  if (auto* guild = OpenScreen<GuildChatView>(&QorvUISettings::GuildChatTID)) guild->ShowGuildMembersView();
}
// After a reload of the player, open offers display old data and may wait for a response that will not arrive.
static void CloseOffers() {
  DMOfferUISingle::OnCollectItems.Raise();
}

// Until the first tutorials are completed, they unlock the missing buttons one by one.
void TownHUDUI::ShowButtonsAfterReload() {
  const bool isTrained = TutorialManager::IsTrained();
  SetTownButtonsActive(isTrained, false, isTrained, false, isTrained, true, isTrained, isTrained, isTrained, isTrained,
                       isTrained, isTrained);
}

void TownHUDUI::ResetUIAfterResync() {
  if (m_locksmithPanel) {
    m_locksmithPanel->ForceCloseSafeOpeningScreen();
    m_locksmithPanel->ResyncResetLocksmith();
  }
  ShowLocksmith(true);
  ShowButtonsAfterReload();
  SetButtonVisibility(true);
  m_hiddenForCombat = false;
  if (WorldMapClientManager::HasInstance()) ExitMapToHUD();
  CloseOffers();
  if (m_shopUI) m_shopUI->ForceCloseUI();
  // Friend: does not open the list of guild members.
  if (WorldRegionTownNameHUDUI::IsVisiting()) ReturnHomeFromFriendsTown(TownMode::Friend);
}
void TownHUDUI::RefreshUIOnReload(bool /*a_isNewTown*/) {
  CloseOffers();
  if (m_shopUI) m_shopUI->ReloadCategories();
  ShowLocksmith(true);
  ShowButtonsAfterReload();
  SetButtonVisibility(true);
  m_hiddenForCombat = false;
  if (Screens::IsMapOpen()) {
    ExitMapToHUD();
  } else {
    TurnOnHomeButton(false);  // a visit ends with the reload
  }
}
void TownHUDUI::HideForCombat(bool a_InCombat) {
  m_hiddenForCombat = a_InCombat;
  SetButtonVisibility(!a_InCombat);
}
void TownHUDUI::InPvECombat(bool a_OK) {
  m_hiddenForCombat = a_OK;
}
void TownHUDUI::HideForFollowCam(bool a_hide) {
  if (!TutorialManager::IsTrained()) return;  // the tutorials control which buttons are visible
  const bool isShown = !a_hide;
  UIUtils::SetActive(m_moveModeButton, isShown && CanAccessMoveMode());
  for (const Ref<Button>& button :
       {m_socialButton, m_FreeSafesButton, m_OptionsButton, m_ShopButton, m_LibraryButton, m_ChatButton}) {
    UIUtils::SetActive(button, isShown);
  }
  UIUtils::SetActive(m_battleButtonAnchor, isShown);
  UIUtils::SetActive(m_MeteorButton, isShown && HasMeteors());
  UIUtils::SetActive(m_eventsButton, isShown && ReadyForEvents());
  ShowLocksmith(isShown);
}
void TownHUDUI::SetButtonVisibility(bool a_isVisible) {
  if (a_isVisible) {
    CheckForAndShowLogNotification();
    if (ResourceHUD::HasInstance()) ResourceHUD::Instance()->AdoptCurrentScreenOptions();
    if (ProgressNotificationManager::HasInstance()) {
      ProgressNotificationManager& notices = *ProgressNotificationManager::Instance();
      notices.QueueGuildSafeNotification();
      notices.QueueEventNotification();
      notices.QueueEventStartingNotification();
    }
  }
  if (m_shopActive) UIUtils::SetActive(m_ShopButton, a_isVisible && TutorialManager::IsTrained());
}
void TownHUDUI::SetTownButtonsActive(bool a_showShop, bool /*a_showPvP*/, bool a_showLog, bool a_showMap,
                                     bool a_showBattle, bool a_showOptions, bool a_showSocial, bool a_showLibrary,
                                     bool a_showChat, bool a_showMissions, bool a_showMove, bool a_showNewspaper) {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const bool isMapOpen = map && map->MapIsOpen();  // the map has its own button at the place of the battle button
  UIUtils::SetActive(m_ShopButton, a_showShop);
  UIUtils::SetActive(m_OptionsButton, a_showOptions);
  if (!isMapOpen) UIUtils::SetActive(m_MapButton, a_showMap);
  UIUtils::SetActive(m_LibraryButton, a_showLibrary);
  UIUtils::SetActive(m_socialButton, a_showSocial);
  UIUtils::SetActive(m_ChatButton, a_showChat);
  UIUtils::SetActive(m_MissionSafesButton, a_showMissions);
  m_offersBattle = a_showBattle;
  UIUtils::SetActive(m_battleButtonAnchor, a_showBattle && !isMapOpen);
  UIUtils::SetActive(m_NewspaperButton, a_showNewspaper);
  UIUtils::SetActive(m_FreeSafesButton, a_showLog);
  ShowConditionalButtons();
  UIUtils::SetActive(m_moveModeButton, a_showMove && CanAccessMoveMode());
  if (m_PlaceholderButtonsGO) {
    SetTownButtonPlaceholderActive(!a_showShop, false, !a_showLog, !(a_showMap || a_showBattle), false, !a_showSocial,
                                   !a_showLibrary, false, !a_showMissions, !a_showMove);
  }
}
void TownHUDUI::SetTownButtonsActive(bool a_show) {
  SetTownButtonsActive(a_show, a_show, a_show, a_show, a_show, a_show, a_show, a_show, a_show, a_show, a_show, a_show);
  UIUtils::SetActive(m_MeteorButton, a_show && HasMeteors());
  UIUtils::SetActive(m_eventsButton, a_show && ReadyForEvents());
}
void TownHUDUI::UpdateHUDMapButtons() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const bool isMapOpen = map && map->MapIsOpen();
  const bool isRegion = isMapOpen && map->WorldMapState() == WORLDMAP_STATE::OPEN_REGION;
  const bool isTrained = TutorialManager::IsTrained();
  UIUtils::SetActive(m_MapButton, isRegion);
  UIUtils::SetActive(m_ShopButton, isTrained);
  UIUtils::SetActive(m_HomeButton, isMapOpen && !isRegion);
  UIUtils::SetActive(m_ChatButton, isTrained);
  RefreshEventButton();
  UpdatePvPButtons();
}
void TownHUDUI::TurnOnHomeButton(bool a_turnOn) {
  UIUtils::SetActive(m_HomeButton, a_turnOn);
}
Routine TownHUDUI::BeginPvP() {
  const Ref<PlayerData> player(PlayerData::Current());
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (StartProgress::StayHomeIfReloaded(player)) co_return;
  if (TownClientManager* town = TownClientManager::Instance()) town->SetTownMode(TownMode::PvP);
  if (WorldMapClientManager* map = WorldMapClientManager::Instance()) map->CloseMap();
  QorvMatchmaker::GetPvPTargetTown();
}
void TownHUDUI::ShowWorldMap() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (!map || map->WorldMapState() != WORLDMAP_STATE::OPEN_WORLD) MapButtonClicked();
}
void TownHUDUI::OpenPvPBrochureOnLoadComplete() {
  Start(OpenPvPBrochureAfterLoad());
}

CheckedPointer<TownHUDUI> Screens::TownHUD() {
  return TownHUDUI::HasInstance() ? TownHUDUI::Instance() : nullptr;
}

}  // namespace qorv
