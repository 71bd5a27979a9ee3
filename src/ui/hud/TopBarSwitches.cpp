// Part of WorldRegionTownNameHUDUI: switching between town, maps, other towns and battles, and which parts of the HUD
// are visible there.
#include <utility>

#include "analytics/events/QorvAnalytics.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/start/LoadTimer.h"
#include "client/start/QorvMatchmaker.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/QorvFriendManager.h"
#include "services/guild/QorvGuildManager.h"
#include "services/login/LoginInterfaces.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/POITemplate.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/CommonLooks.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/OpenScreen.h"
#include "ui/flow/PowerButtons.h"
#include "ui/flow/ScoutingPhase.h"
#include "ui/flow/StartProgress.h"
#include "ui/guild/GuildChatView.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/QuestPanel.h"
#include "ui/offers/DMOfferUI.h"
#include "ui/ranks/RankRewardsDetailsUI.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

bool WorldRegionTownNameHUDUI::IsVisiting() {
  return ShownTown() == TownMode::Friend || ShownTown() == TownMode::GuildMate;
}
static void LeaveTarget() {
  if (CombatManager* combat = Current::Combat()) combat->ClearPOI();
  if (ScoutingPhase* scouting = Screens::Scouting()) scouting->ClearPvPTown();
}
static void HideLoadingScreen() {
  if (StartProgress* start = Screens::Startup()) start->HideLoadingScreenAfterTownLoads();
}
static void CloseMap() {
  if (WorldMapClientManager* map = WorldMapClientManager::Instance()) map->CloseMap();
}
static void LeaveMap() {
  WorldMapClientManager& map = *WorldMapClientManager::Instance();
  map.CloseMap();
  map.ClearCurrentRegion();
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!camera) return;
  camera->ResetCameraToDefaults();
  camera->ZoomInToDefaultLocation();
}
static void ZoomInToTown() {
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInToCurrentLocation();
}
static void RefreshPeriodicPoints() {
  QorvSimClient::Get().UpdatePeriodicPOIState(nullptr);
}

// --- World map and returning home ---

void WorldRegionTownNameHUDUI::EnterMap() {
  Runnable::Run(EnterMapCR(true), "EnterMapCR");
}

Routine WorldRegionTownNameHUDUI::EnterMapCR(bool a_refreshRegionNameplates) {
  co_await Through(TownHUDUI::OpenMapCR(a_refreshRegionNameplates, [this] { EnteringMapHUD(); }));
  RefreshPvPELO();
}

void WorldRegionTownNameHUDUI::EnteringMapHUD() {
  HideForCombat(false);
  if (TownHUDUI* town = Screens::TownHUD()) town->EnteringMapHUD();
}

void WorldRegionTownNameHUDUI::HomeButtonClicked() {
  if (!LoadingScreen::IsHidden()) return;
  if (IsVisiting()) {
    LoadingScreen::Show();
    Start(ReturnHomeFromFriendsTownCR(ShownTown()));
    return;
  }
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) {
    if (MapState() == WORLDMAP_STATE::OPEN_WORLD) {
      camera->ZoomInFromCurrentLocation();
    } else {
      camera->ZoomOutFromCurrentLocation();
    }
  }
  LoadingScreen::Show();
  QorvAnalytics::WorldMapExit("Close");
  Start(BackToTownCR());
}

Routine WorldRegionTownNameHUDUI::BackToTownCR() {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  BackToTown();
}

void WorldRegionTownNameHUDUI::BackToTown() {
  if (ArsenalUI* arsenal = ArsenalUI::Instance()) arsenal->CloseUI(false);
  if (TownClientManager* town = TownClientManager::Instance()) town->ReturnHome();
  LeaveTarget();
  if (TownHUDUI* town = Screens::TownHUD()) town->ExitMapToHUD();
  ZoomInToTown();
  HideLoadingScreen();
}

Routine WorldRegionTownNameHUDUI::ReturnHomeFromFriendsTownCR(TownMode a_townMode) {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (ResourceHUD* bars = Screens::Bars()) bars->OverlayAll(false, false, false);
  ReturnHomeFromFriendsTown(a_townMode);
}

void WorldRegionTownNameHUDUI::ReturnHomeFromFriendsTown(TownMode a_townMode) {
  if (TownClientManager* town = TownClientManager::Instance()) town->ReturnHome();
  LeaveTarget();
  CloseMap();
  EndVisit();
  ZoomInToTown();
  HideLoadingScreen();
  RefreshPeriodicPoints();
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  // The player may have been removed from the guild during the visit.
  if (a_townMode != TownMode::GuildMate || !guilds || !guilds->LocalGuildInfo()) return;
  if (auto* guild = OpenScreen<GuildChatView>(&QorvUISettings::GuildChatTID)) guild->ShowGuildMembersView();
}

// --- Other towns ---

void WorldRegionTownNameHUDUI::VisitFriendTownClicked(IAuthUser* a_user, bool a_guildMate) {
  // Without a valid handle, or while another town is loading, no town would arrive and the loading screen would remain.
  const PlayerHandle* handle = a_user ? a_user->playerHandle() : nullptr;
  if (!handle || !handle->isValidHandle() || QorvMatchmaker::LoadingPVPTown) return;
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomOutFromCurrentLocation();
  LoadTimer::BeginTimingLoadEvent(LoadEvent::LoadFriendTown);
  LoadingScreen::Show();
  Start(VisitFriendTownCR(a_user, dynamic_cast<Object*>(a_user), a_guildMate));
}

Routine WorldRegionTownNameHUDUI::VisitFriendTownCR(IAuthUser* a_user, Ref<Object> /*a_keeper*/, bool a_guildMate) {
  const Ref<PlayerData> player(PlayerData::Current());
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (StartProgress::StayHomeIfReloaded(player)) co_return;
  if (const PlayerHandle* handle = a_user->playerHandle()) QorvAnalytics::FriendVisited(handle->id());
  if (ResourceHUD* bars = Screens::Bars()) bars->OverlayAll(false, false, true);
  QorvFriendManager::Get().GetFriendTown(a_user, a_guildMate);
}

void WorldRegionTownNameHUDUI::EndVisit() {
  if (TownHUDUI* town = Screens::TownHUD()) {
    town->SetTownButtonsActive(true, true, true, false, true, true, true, true, true, true, true, true);
    town->ShowLocksmith(true);
    if (!Screens::IsMapOpen()) town->TurnOnHomeButton(false);
  }
  if (ResourceHUD* bars = Screens::Bars()) bars->AdoptCurrentScreenOptions();
  ResetTownNameplateForPlayer();
  EnableRankAndTownButtons(true);
}

void WorldRegionTownNameHUDUI::PvPButtonClicked() {
  if (!QorvMatchmaker::LoadingPVPTown) OpenScreen(&QorvUISettings::ConfirmPVPBrochureTID);
}

void WorldRegionTownNameHUDUI::PvPConfirmed() {
  if (QorvMatchmaker::LoadingPVPTown) return;
  Screens::DeselectObject();
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInFromCurrentLocation();
  LoadTimer::BeginTimingLoadEvent(LoadEvent::LoadPvPTown);
  LoadingScreen::Show();
  QorvAnalytics::WorldMapExit("PVPIsle");
  if (TownHUDUI* town = Screens::TownHUD()) Start(town->BeginPvP());
  const TownInstance* town = Current::Town();
  if (town && !town->SafeSlotIsOpen()) QorvAnalytics::SafesFullWarning(1);
}

void WorldRegionTownNameHUDUI::AttackTutorialPOILoadingScreenShown(Ref<POITemplate> a_poiTemplate,
                                                                   Ref<TownData> a_supplyRunTown, Location a_loc) {
  Start(AttackTutorialPOICR(std::move(a_poiTemplate), std::move(a_supplyRunTown), std::move(a_loc)));
}

Routine WorldRegionTownNameHUDUI::AttackTutorialPOICR(Ref<POITemplate> a_poiTemplate, Ref<TownData> a_supplyRunTown,
                                                      Location a_loc) {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (Screens::IsMapOpen()) CloseMap();
  if (CombatManager* combat = Current::Combat()) {
    combat->AttackPOI(a_poiTemplate, a_supplyRunTown, a_loc, true, false, nullptr);
  }
}

void WorldRegionTownNameHUDUI::OwnTownAttackButtonClicked() {
  // The defence log can also be opened on the map or in another player's town.
  if (Screens::IsMapOpen() || IsVisiting()) BackToTown();
  TownInstance* town = Current::Town();
  CombatManager* combat = Current::Combat();
  FightScreens* fight = Screens::Fight();
  if (!town || !combat || !fight) return;
  TownRenderer* view = TownClientManager::Instance() ? TownClientManager::Instance()->Renderer() : nullptr;
  town->ResetDeploymentZones();
  town->DespawnActiveCitizens();
  if (view) view->SetTileGridActive(true, false);
  fight->ShowTheCombatHUD(false);
  fight->SetCombatHUDVisible(true);
  fight->InitEnergyBar();

  const CombatRulesTemplate& rules = *CombatRulesManager::Get().GetGenericRules();
  LeaveTarget();
  Location location;
  location.Type = Location::LOCATIONTYPE::OWNTOWN;
  location.Name = town->Data->TownName;
  location.Tier = town->Data->XP->Level();
  location.InitialGoo = rules.m_startingEnergy;
  location.GooRechargeTime = rules.m_energyRenewalDuration.ToFloat();
  location.InitialCombatTime = rules.m_initialCombatDuration;
  location.Towers = town->Data->GetActiveTowers();
  location.MinVictoryStars = rules.m_minStarsForVictory;
  combat->SetLocation(location);
  Screens::Scouting()->SetupScoutingPhase(location);
  if (view) view->ShowDeploymentZones();
}

// --- Battles and the follow camera ---

void WorldRegionTownNameHUDUI::HideForCombat(bool a_InCombat) {
  if (a_InCombat) CancelAllShowers();
  SetHiddenForCombat(a_InCombat);
  SetButtonVisibility(!a_InCombat);
  InPvECombat(a_InCombat);
}

void WorldRegionTownNameHUDUI::InPvECombat(bool a_OK) {
  SetHiddenForCombat(a_OK);
  EvaluateNameplateState();
  if (a_OK) return;
  UpdateSAFEIndicators(false, false);
  UpdateRankAndEloPosition(true);
}

void WorldRegionTownNameHUDUI::SetButtonVisibility(bool a_isVisible) {
  if (CommonLooks* looks = Screens::Looks(); looks && looks->TownButtonsParentGO()) {
    looks->TownButtonsParentGO()->SetActive(a_isVisible);
  }
  OnShowTownButtons.Raise(a_isVisible);
  if (a_isVisible) {
    if (ResourceHUD* bars = Screens::Bars()) bars->AdoptCurrentScreenOptions();
    if (ProgressNotificationManager* notices = Screens::Notices()) {
      notices->QueueGuildSafeNotification();
      notices->QueueEventNotification();
    }
  }
  if (TownHUDUI* town = Screens::TownHUD()) town->SetButtonVisibility(a_isVisible);
}

void WorldRegionTownNameHUDUI::UpdateHUDMapButtons() {
  // Not every visit ends at home: notifications and missions may open a map, and a refused revenge also leads there.
  if (m_hidesForVisit && Screens::IsMapOpen()) EndVisit();
  if (TownHUDUI* town = Screens::TownHUD()) town->UpdateHUDMapButtons();
  EvaluateNameplateState();
}

void WorldRegionTownNameHUDUI::HideForFollowCam(bool a_hide) {
  if (TownHUDUI* town = Screens::TownHUD()) town->HideForFollowCam(a_hide);
  UIUtils::SetActive(m_TownNameplate, !a_hide);
  if (ResourceHUD* bars = Screens::Bars()) bars->HideForFollowCam(a_hide);
}

// --- Reloading the player ---

void WorldRegionTownNameHUDUI::ResetUIAfterResync() {
  if (TownHUDUI* town = Screens::TownHUD()) town->ResetUIAfterResync();
  if (ResourceHUD* bars = Screens::Bars()) bars->SetResourcesInteractable(true);
  CombatManager* combat = Current::Combat();
  if (combat) combat->SkipCurrentCinematic();
  if (PowerButtons* powers = combat && combat->InCombat() ? Screens::Powers() : nullptr)
    powers->DeactivatePowerButtons();
  if (ScoutingPhase* scouting = Screens::Scouting()) scouting->ExitWhileInScouting();
  if (WorldMapClientManager::HasInstance()) LeaveMap();
  // The buttons of the map may be visible after a fight at a point of interest.
  if (TownHUDUI* town = Screens::TownHUD()) town->ExitMapToHUD();
  InputManager* input = InputManager::Instance();
  if (input) input->CloseFocusStack();
  SetButtonVisibility(true);
  InPvECombat(false);
  LeaveTarget();
  if (BuildingPanels* panels = Screens::Buildings()) panels->CloseShopMenu();
  if (ResourceHUD* bars = Screens::Bars()) bars->ResetAfterResync();
  ZoomInToTown();
  RefreshPeriodicPoints();
  if (input) {
    input->ResetFocusAfterResync();
    // A box may still be waiting for an answer.
    input->GiveFocus(UIManager::Get().GetUI<QorvPlatformMessageBox>());
  }
  ResetTownNameplateForPlayer();
  if (m_TownNameplate) m_TownNameplate->OnPlayerReloaded();
  EnableRankAndTownButtons(true);  // disabled if the player was visiting another town
  UpdateRankAndEloPosition(false);
  UpdateSAFEIndicators(false, false);
  if (IsVisiting()) ReturnHomeFromFriendsTown(TownMode::Friend);  // Friend: does not open the list of guild members
}

void WorldRegionTownNameHUDUI::RefreshUIOnReload(bool a_isNewTown) {
  if (TownHUDUI* town = Screens::TownHUD()) town->RefreshUIOnReload(false);
  SetButtonVisibility(!QuestPanel::IsOpen());
  if (ResourceHUD* bars = Screens::Bars()) bars->SetResourcesInteractable(true);
  if (CombatManager* combat = Current::Combat()) combat->SkipCurrentCinematic();
  if (FightScreens* fight = Screens::Fight()) fight->HideCombatHUD();  // the combat HUD hides the resource bars
  InPvECombat(false);
  if (Screens::IsMapOpen()) LeaveMap();
  ZoomInToTown();
  if (!a_isNewTown) RefreshPeriodicPoints();
  ResetTownNameplateForPlayer();
  if (m_TownNameplate) m_TownNameplate->OnPlayerReloaded();
  EnableRankAndTownButtons(true);
  StartupHUD();
  // The shop, offers and a citizen's quest remain open.
  if (QorvShopUI::Instance() || DMOfferUI::InstanceOpen() || QuestPanel::IsOpen()) CoverPlates(true);
  if (ResourceHUD* bars = Screens::Bars()) bars->ResetAfterResync();
}

// --- Opening other screens ---

void WorldRegionTownNameHUDUI::HideNotifications() {
  if (ProgressNotificationManager* notices = Screens::Notices()) notices->HideNotifications();
}
void WorldRegionTownNameHUDUI::MakeLocksmithPanelLastSibling() {
  if (TownHUDUI* town = Screens::TownHUD()) town->Owner().MoveLast();
}
void WorldRegionTownNameHUDUI::OpenDefenseLog() {
  auto* defense = OpenScreen<DefenseRewardsUI>(&QorvUISettings::DefenseRewardsTID);
  if (defense) defense->Init(false);
}
void WorldRegionTownNameHUDUI::OpenDefenseScreen(bool a_openDefenseRewards) {
  if (TownHUDUI* town = Screens::TownHUD()) town->OpenDefenseScreen(a_openDefenseRewards);
}
void WorldRegionTownNameHUDUI::OpenLeaderboards() {
  if (!m_leaderboardGO) m_leaderboardGO = OpenScreen(&QorvUISettings::LeaderboardsViewTID);
}
void WorldRegionTownNameHUDUI::OpenRewards() {
  OpenScreen(&QorvUISettings::RankRewardsDetailsUITID);
}
void WorldRegionTownNameHUDUI::OpenMeteorRewards() {
  auto* rewards = OpenScreen<RankRewardsDetailsUI>(&QorvUISettings::RankRewardsDetailsUITID);
  if (rewards) rewards->SwitchTabs(RankRewardsDetailsUI::TabType::Meteor, true);
}
QuestPanel* WorldRegionTownNameHUDUI::ShowQuestPanel() {
  return OpenScreen<QuestPanel>(&QorvUISettings::QuestPanelTID);
}

}  // namespace qorv
