#include "ui/hud/WorldRegionTownNameHUDUI.h"

#include <algorithm>
#include <ranges>
#include <type_traits>
#include <utility>

#include "analytics/events/QorvAnalytics.h"
#include "analytics/marketing/MarketingManager.h"
#include "assets/AssetCacher.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/start/LoadTimer.h"
#include "client/start/QorvMatchmaker.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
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
#include "net/TimeUtility.h"
#include "platform/pools/PrefillHelper.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/QorvFriendManager.h"
#include "services/login/LoginInterfaces.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/MissionTemplate.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/TutorialPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/POITemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/RegionTemplate.h"
#include "store/catalog/CatalogManager.h"
#include "tutorial/TutorialManager.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/ImageSwapper.h"
#include "ui/base/LoadingScreen.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvPlatformMessageBox.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/flow/FlowServices.h"
#include "ui/flow/OpenScreen.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/guild/GuildChatView.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/ResourceShower.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/missions/AchievementsPanel.h"
#include "ui/missions/DailyArtifactsPanel.h"
#include "ui/missions/DailyMissionsPanel.h"
#include "ui/missions/QuestPanel.h"
#include "ui/offers/DMOfferUI.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/ranks/RankRewardsDetailsUI.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(WorldRegionTownNameHUDUI::PrefillData) {
  type.In<WorldRegionTownNameHUDUI>();
  QORV_FIELDS(m_tid, m_amount);
}
QORV_DESCRIBE(WorldRegionTownNameHUDUI) {
  QORV_FIELDS(m_canvasGroup, m_precacheUIPrefabs, m_prefillData, m_TownNameplate, m_worldNameplate, m_regionNameplate,
              m_rankAndEloRect, m_rankAndEloButton, m_townLevelButton, m_hudRankIcon, m_ConnectivityStatusIcon);
  QORV_METHODS(HomeButtonClicked, OpenRewards);
}

Event<bool> WorldRegionTownNameHUDUI::OnShowTownButtons;
Event<> WorldRegionTownNameHUDUI::del_SAFEChanged;

namespace {

using TownMode = TownClientManager::Town;
using RARITY = Enums::RARITY;
using RTYPE = Enums::RTYPE;

constexpr int32_t c_artifactsTutorial = 103;  // before its end the map shows no artifacts
constexpr int c_orderAbove = 16;
constexpr int c_order = 10;
constexpr float c_fadeSeconds = 0.25f;

QorvUICentralizer* Flow() {
  return QorvUICentralizer::HasInstance() ? QorvUICentralizer::Instance() : nullptr;
}
ResourceHUD* Bars() {
  return ResourceHUD::HasInstance() ? ResourceHUD::Instance() : nullptr;
}
ProgressNotificationManager* Notices() {
  return ProgressNotificationManager::HasInstance() ? ProgressNotificationManager::Instance() : nullptr;
}
bool IsTutorialActive() {
  return TutorialManager::HasInstance() && TutorialManager::Instance()->ActiveTutorial();
}
WORLDMAP_STATE MapState() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  return map ? map->WorldMapState() : WORLDMAP_STATE::CLOSED;
}
TownMode ShownTown() {
  const TownClientManager* town = TownClientManager::Instance();
  return town ? town->TownMode() : TownMode::Home;
}
bool IsVisiting() {
  return ShownTown() == TownMode::Friend || ShownTown() == TownMode::GuildMate;
}
void LeaveTarget() {
  if (CombatManager* combat = FlowServices::Combat()) combat->ClearPOI();
  if (QorvUICentralizer* flow = Flow()) flow->ClearPvPTown();
}
void HideLoadingScreen() {
  if (QorvUICentralizer* flow = Flow()) flow->HideLoadingScreenAfterTownLoads();
}
void CloseMap() {
  if (WorldMapClientManager* map = WorldMapClientManager::Instance()) map->CloseMap();
}
void LeaveMap() {
  WorldMapClientManager& map = *WorldMapClientManager::Instance();
  map.CloseMap();
  map.ClearCurrentRegion();
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!camera) return;
  camera->ResetCameraToDefaults();
  camera->ZoomInToDefaultLocation();
}
void ZoomInToTown() {
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInToCurrentLocation();
}
void RefreshPeriodicPoints() {
  if (QorvSimClient* client = QorvSimClient::Instance()) client->UpdatePeriodicPOIState(nullptr);
}
void CacheAll(std::vector<int32_t> a_tids) {
  if (AssetCacher* cacher = AssetCacher::Instance()) cacher->CacheAssetsAsync(std::move(a_tids));
}
}  // namespace

// --- Life ---

void WorldRegionTownNameHUDUI::OnStarted() {
  TownClientManager::del_TownLevelChanged.Add(this, &WorldRegionTownNameHUDUI::UpdateLevelNumber);
  DMOfferUI::OnOpened.Add(this, &WorldRegionTownNameHUDUI::OnDMOfferOpened);
  PlayerProfileDetailsUI::OnPvpRankUpdated.Add(this, &WorldRegionTownNameHUDUI::UpdateRankIcon);
  DefenseRewardsUI::OnPvpRankUpdated.Add(this, &WorldRegionTownNameHUDUI::UpdateRankIcon);
  DailyMissionsPanel::OnMissionRewardCollected.Add(this, &WorldRegionTownNameHUDUI::OnMissionRewardCollected);
  AchievementsPanel::OnMissionRewardCollected.Add(this, &WorldRegionTownNameHUDUI::OnMissionRewardCollected);
  // Whoever has just heard of the artifacts sees them at once.
  TutorialPort::OnTutorialMarkedComplete.Add(this, [this](int32_t a_id) {
    if (a_id == c_artifactsTutorial && MapState() == WORLDMAP_STATE::OPEN_WORLD) ShowWorldMapNameplate(true);
  });
  if (const QorvUISettings* screens = FlowServices::Screens()) {
    CacheAll({screens->GuildChatTID(), screens->CoinShowerTID(), screens->TPShowerTID(), screens->XPShowerTID(),
              screens->DustShowerTID()});
  }
}

void WorldRegionTownNameHUDUI::StartupHUD() {
  Start(WaitToDisplay());
}

Routine WorldRegionTownNameHUDUI::WaitToDisplay() {
  co_await While([] { return !QorvSimClient::Instance() || !QorvSimClient::Instance()->GameInitialized; });
  co_await While([] { return TownClientManager::Instance() && TownClientManager::Instance()->IsLoadingTown(); });
  InitIndicators(true);
  UpdateSAFEIndicators(false, false);
  m_HUDInitialized = true;
  UpdateRankAndEloPosition(true);
  if (ResourceHUD* bars = Bars()) bars->Init();
  if (const GameInstance* game = FlowServices::Game(); game && game->PlayerTown) {
    auto& changed = game->PlayerTown->Data->XP->Changed;
    changed.Remove(this, &WorldRegionTownNameHUDUI::UpdateXPAndLevel);  // after a reload it may be the same town
    changed.Add(this, &WorldRegionTownNameHUDUI::UpdateXPAndLevel);
  }

  co_await While([] { return !CatalogManager::HasInstance() || CatalogManager::Instance()->IsLoading(); });
  const PlayerInstance* player = FlowServices::Player();
  const CombatManager* combat = FlowServices::Combat();
  if (IsTutorialActive() || !player || !player->CompletedTutorialOnLogin()) co_return;
  if (combat && combat->CurrentStage != CombatManager::Stage::OutOfCombat) co_return;
  const std::optional<QorvTime> lastSeen = player->Data->Info->NewspaperLastSeen();
  const DateTime seenDay = lastSeen ? lastSeen->AsDateTime().Date() : DateTime();
  if (TimeUtility::Server().Date() > seenDay && FlowServices::TownHUD()) FlowServices::TownHUD()->OpenNewspaper(false);
}

void WorldRegionTownNameHUDUI::InitIndicators(bool a_showTransition) {
  const PlayerInstance* player = FlowServices::Player();
  if (!player) return;
  if (TownHUDUI* town = FlowServices::TownHUD()) town->InitIndicators(a_showTransition);
  PreloadAssets();
  if (m_TownNameplate) m_TownNameplate->SetLevelNumber();
  const int32_t lastTutorial = TutorialPort::Installed().FinalInitialTutorialID();
  if (player->Data->Challenges->HasCompletedTutorial(lastTutorial)) {
    HideLoadingScreen();
    Runnable::Run(PostLoadingScreenHiddenChecksCR(), "PostLoadingScreenHiddenChecksCR");
  }
  player->Data->OnPvPRankUpdated.Remove(this, &WorldRegionTownNameHUDUI::UpdateElo);
  player->Data->OnPvPRankUpdated.Add(this, &WorldRegionTownNameHUDUI::UpdateElo);
  if (ProgressNotificationManager* notices = Notices()) notices->StartShowingNotifications();
}

Routine WorldRegionTownNameHUDUI::PostLoadingScreenHiddenChecksCR() {
  co_await While([] { return !LoadingScreen::IsHidden(); });
  const PlayerInstance* player = FlowServices::Player();
  const CombatManager* combat = FlowServices::Combat();
  if (IsTutorialActive() || !MarketingManager::HasInstance() || !player || !player->CompletedTutorialOnLogin()) {
    co_return;
  }
  if (combat && combat->CurrentStage != CombatManager::Stage::OutOfCombat) co_return;
  MarketingManager::Instance()->ShowDailyNews(false, nullptr);
  MarketingManager::Instance()->CheckForDMOffers();
}

void WorldRegionTownNameHUDUI::PreloadAssets() {
  Start(CacheUnitsCR());
  CacheAll(m_precacheUIPrefabs);
  for (const PrefillData& prefill : m_prefillData) {
    if (prefill.TID() != 0 && prefill.Amount() > 0) {
      PrefillHelper::CacheAndPrefill(prefill.TID(), prefill.Amount(), true);
    }
  }
}

Routine WorldRegionTownNameHUDUI::CacheUnitsCR() {
  co_await While([] { return !UnitManager::Instance(); });
  std::vector<int32_t> icons;
  for (const Ref<UnitTemplate>& unit : UnitManager::Instance()->Manifest->UnitTemplates) {
    if (unit->m_spriteTID != 0) icons.push_back(unit->m_spriteTID);
  }
  CacheAll(std::move(icons));
}

// --- What other screens say ---

void WorldRegionTownNameHUDUI::SetHiddenForCombat(bool a_hidden) {
  m_hiddenForCombat = a_hidden;
  if (ResourceHUD* bars = Bars()) bars->ShowResourcePlusBtn(!a_hidden);
}

void WorldRegionTownNameHUDUI::SetForceEntireHUDHidden(bool a_hidden) {
  m_forceHudHidden = a_hidden;
  if (!m_canvasGroup) return;
  m_canvasGroup->SetInteractive(!a_hidden);
  m_canvasGroup->SetBlocksHits(!a_hidden);
  m_canvasGroup->SetOpacity(a_hidden ? 0 : 1);
}

void WorldRegionTownNameHUDUI::SetConnectivityStatus(Connectivity::ConnectionStrength a_status) {
  using Strength = Connectivity::ConnectionStrength;
  if (!m_ConnectivityStatusIcon) return;
  if (a_status == Strength::None) m_ConnectivityStatusIcon->SetCurrentIndex(1);
  if (a_status == Strength::Weak) m_ConnectivityStatusIcon->SetCurrentIndex(0);
  UIUtils::SetActive(m_ConnectivityStatusIcon, a_status != Strength::Strong);
}

void WorldRegionTownNameHUDUI::HideNotifications() {
  if (ProgressNotificationManager* notices = Notices()) notices->HideNotifications();
}

void WorldRegionTownNameHUDUI::MakeLocksmithPanelLastSibling() {
  if (TownHUDUI* town = FlowServices::TownHUD()) town->Owner().MoveLast();
}

// --- The world map and the way home ---

void WorldRegionTownNameHUDUI::EnterMap() {
  Runnable::Run(EnterMapCR(true), "EnterMapCR");
}

Routine WorldRegionTownNameHUDUI::EnterMapCR(bool a_refreshRegionNameplates) {
  WorldMapClientManager& map = *WorldMapClientManager::Instance();
  map.LoadingMap = true;
  LoadingScreen::Show();
  co_await While([] { return !LoadingScreen::IsShown(); });
  co_await Done(map.OpenWorldMap(a_refreshRegionNameplates));
  if (!map.MapIsOpen()) {  // the player was loaded anew meanwhile, and is at home
    HideLoadingScreen();
    co_return;
  }
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomOutToCurrentLocation();
  EnteringMapHUD();
  co_await NextFrame();
  LoadTimer::EndTimingLoadingEvent(LoadEvent::WorldMap);
  LoadingScreen::Hide();
  RefreshPvPELO();
}

void WorldRegionTownNameHUDUI::EnteringMapHUD() {
  HideForCombat(false);
  if (TownHUDUI* town = FlowServices::TownHUD()) town->EnteringMapHUD();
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
  co_await While([] { return !LoadingScreen::IsShown(); });
  BackToTown();
}

void WorldRegionTownNameHUDUI::BackToTown() {
  if (ArsenalUI* arsenal = ArsenalUI::Instance()) arsenal->CloseUI(false);
  if (TownClientManager* town = TownClientManager::Instance()) town->ReturnHome();
  LeaveTarget();
  if (TownHUDUI* town = FlowServices::TownHUD()) town->ExitMapToHUD();
  ZoomInToTown();
  HideLoadingScreen();
}

Routine WorldRegionTownNameHUDUI::ReturnHomeFromFriendsTownCR(TownMode a_townMode) {
  co_await While([] { return !LoadingScreen::IsShown(); });
  if (ResourceHUD* bars = Bars()) bars->OverlayAll(false, false, false);
  ReturnHomeFromFriendsTown(a_townMode);
}

void WorldRegionTownNameHUDUI::ReturnHomeFromFriendsTown(TownMode a_townMode) {
  if (TownHUDUI* town = FlowServices::TownHUD()) {
    town->SetTownButtonsActive(true, true, true, true, true, true, true, true, true, true, true, true);
    town->ShowLocksmith(true);
  }
  if (TownClientManager* town = TownClientManager::Instance()) town->ReturnHome();
  LeaveTarget();
  CloseMap();
  ZoomInToTown();
  ResetTownNameplateForPlayer();
  HideLoadingScreen();
  RefreshPeriodicPoints();
  EnableRankAndTownButtons(true);
  if (a_townMode != TownMode::GuildMate) return;
  if (auto* guild = OpenScreen<GuildChatView>(&QorvUISettings::GuildChatTID)) guild->ShowGuildMembersView();
}

// --- Other towns ---

void WorldRegionTownNameHUDUI::VisitFriendTownClicked(IAuthUser* a_user, bool a_guildMate) {
  // Without a name, or while another town is on its way, none would come, and the loading screen would stay.
  const PlayerHandle* handle = a_user ? a_user->playerHandle() : nullptr;
  if (!handle || !handle->isValidHandle() || QorvMatchmaker::LoadingPVPTown) return;
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomOutFromCurrentLocation();
  LoadTimer::BeginTimingLoadEvent(LoadEvent::LoadFriendTown);
  LoadingScreen::Show();
  Start(VisitFriendTownCR(a_user, dynamic_cast<Object*>(a_user), a_guildMate));
}

Routine WorldRegionTownNameHUDUI::VisitFriendTownCR(IAuthUser* a_user, Ref<Object> /*a_keeper*/, bool a_guildMate) {
  co_await While([] { return !LoadingScreen::IsShown(); });
  if (const PlayerHandle* handle = a_user->playerHandle()) QorvAnalytics::FriendVisited(handle->id());
  if (ResourceHUD* bars = Bars()) bars->OverlayAll(false, false, true);
  QorvFriendManager::Instance()->GetFriendTown(a_user, a_guildMate);
}

void WorldRegionTownNameHUDUI::PvPButtonClicked() {
  if (!QorvMatchmaker::LoadingPVPTown) OpenScreen(&QorvUISettings::ConfirmPVPBrochureTID);
}

void WorldRegionTownNameHUDUI::PvPConfirmed() {
  if (QorvMatchmaker::LoadingPVPTown) return;
  FlowServices::DeselectObject();
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInFromCurrentLocation();
  LoadTimer::BeginTimingLoadEvent(LoadEvent::LoadPvPTown);
  LoadingScreen::Show();
  QorvAnalytics::WorldMapExit("PVPIsle");
  if (TownHUDUI* town = FlowServices::TownHUD()) Start(town->BeginPvP());
  const TownInstance* town = FlowServices::Town();
  if (town && !town->SafeSlotIsOpen()) QorvAnalytics::SafesFullWarning(1);
}

void WorldRegionTownNameHUDUI::AttackTutorialPOILoadingScreenShown(Ref<POITemplate> a_poiTemplate,
                                                                   Ref<TownData> a_supplyRunTown, Location a_loc) {
  Start(AttackTutorialPOICR(std::move(a_poiTemplate), std::move(a_supplyRunTown), std::move(a_loc)));
}

Routine WorldRegionTownNameHUDUI::AttackTutorialPOICR(Ref<POITemplate> a_poiTemplate, Ref<TownData> a_supplyRunTown,
                                                      Location a_loc) {
  co_await While([] { return !LoadingScreen::IsShown(); });
  if (FlowServices::IsMapOpen()) CloseMap();
  if (CombatManager* combat = FlowServices::Combat()) {
    combat->AttackPOI(a_poiTemplate, a_supplyRunTown, a_loc, true, false, nullptr);
  }
}

void WorldRegionTownNameHUDUI::OwnTownAttackButtonClicked() {
  TownInstance* town = FlowServices::Town();
  CombatManager* combat = FlowServices::Combat();
  QorvUICentralizer* flow = Flow();
  if (!town || !combat || !flow) return;
  TownRenderer* view = TownClientManager::Instance() ? TownClientManager::Instance()->Renderer() : nullptr;
  town->ResetDeploymentZones();
  town->DespawnActiveCitizens();
  if (view) view->SetTileGridActive(true, false);
  flow->ShowTheCombatHUD(false);
  flow->SetCombatHUDVisible(true);
  flow->InitEnergyBar();

  const CombatRulesTemplate& rules = *CombatRulesManager::Instance()->GetGenericRules();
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
  flow->SetupScoutingPhase(location);
  if (view) view->ShowDeploymentZones();
}

// --- Battles and the follow camera ---

void WorldRegionTownNameHUDUI::HideForCombat(bool a_InCombat) {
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
  if (QorvUICentralizer* flow = Flow(); flow && flow->TownButtonsParentGO()) {
    flow->TownButtonsParentGO()->SetActive(a_isVisible);
  }
  OnShowTownButtons.Raise(a_isVisible);
  if (a_isVisible) {
    if (ResourceHUD* bars = Bars()) bars->AdoptCurrentScreenOptions();
    if (ProgressNotificationManager* notices = Notices()) {
      notices->QueueGuildSafeNotification();
      notices->QueueEventNotification();
    }
  }
  if (TownHUDUI* town = FlowServices::TownHUD()) town->SetButtonVisibility(a_isVisible);
}

void WorldRegionTownNameHUDUI::UpdateHUDMapButtons() {
  if (TownHUDUI* town = FlowServices::TownHUD()) town->UpdateHUDMapButtons();
  EvaluateNameplateState();
}

void WorldRegionTownNameHUDUI::HideForFollowCam(bool a_hide) {
  if (TownHUDUI* town = FlowServices::TownHUD()) town->HideForFollowCam(a_hide);
  UIUtils::SetActive(m_TownNameplate, !a_hide);
  if (ResourceHUD* bars = Bars()) bars->HideForFollowCam(a_hide);
}

// --- The player was loaded again ---

void WorldRegionTownNameHUDUI::ResetUIAfterResync() {
  if (TownHUDUI* town = FlowServices::TownHUD()) town->ResetUIAfterResync();
  if (ResourceHUD* bars = Bars()) bars->SetResourcesInteractable(true);
  QorvUICentralizer* flow = Flow();
  CombatManager* combat = FlowServices::Combat();
  if (combat) combat->SkipCurrentCinematic();
  if (flow) {
    if (combat && combat->InCombat()) flow->DeactivatePowerButtons();
    flow->ExitWhileInScouting();
  }
  if (WorldMapClientManager::HasInstance()) LeaveMap();
  // A fight at a point has ended with the map's buttons.
  if (TownHUDUI* town = FlowServices::TownHUD()) town->ExitMapToHUD();
  InputManager* input = InputManager::Instance();
  if (input) input->CloseFocusStack();
  SetButtonVisibility(true);
  InPvECombat(false);
  LeaveTarget();
  if (flow) flow->CloseShopMenu();
  if (ResourceHUD* bars = Bars()) bars->ResetAfterResync();
  ZoomInToTown();
  RefreshPeriodicPoints();
  if (input) {
    input->ResetFocusAfterResync();
    input->GiveFocus(UIManager::Instance()->GetUI<QorvPlatformMessageBox>());  // one that waits for its answer
  }
  ResetTownNameplateForPlayer();
  EnableRankAndTownButtons(true);  // a visit may have ended in it
  UpdateRankAndEloPosition(false);
  UpdateSAFEIndicators(false, false);
  if (IsVisiting()) ReturnHomeFromFriendsTown(TownMode::Friend);  // without the members of the guild
}

void WorldRegionTownNameHUDUI::RefreshUIOnReload(bool a_isNewTown) {
  if (TownHUDUI* town = FlowServices::TownHUD()) town->RefreshUIOnReload(false);
  SetButtonVisibility(true);
  if (ResourceHUD* bars = Bars()) bars->SetResourcesInteractable(true);
  InPvECombat(false);
  if (FlowServices::IsMapOpen()) LeaveMap();
  ZoomInToTown();
  if (!a_isNewTown) RefreshPeriodicPoints();
  ResetTownNameplateForPlayer();
  EnableRankAndTownButtons(true);
  StartupHUD();
  if (ResourceHUD* bars = Bars()) bars->ResetAfterResync();
}

// --- Nameplates ---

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
      plate.SetActive(true);
      if (ShownTown() == TownMode::Home) m_TownNameplate->CheckXPAndLevel();
    }
  }
  if (a_show) ShowWorldMapNameplate(false);
  if (a_show || m_hiddenForCombat) ShowRegionMapNameplate(false);
  if (a_updateRankAndElo) UpdateRankAndEloPosition(false);
}

void WorldRegionTownNameHUDUI::ShowWorldMapNameplate(bool a_show) {
  UIUtils::SetActive(m_worldNameplate, a_show);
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
  if (!region && !a_force) return;
  UIUtils::SetActive(m_regionNameplate, a_show);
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
  Start(SetLevelNumberCR());
}

// A change of the level is not to be missed behind the loading screen.
Routine WorldRegionTownNameHUDUI::SetLevelNumberCR() {
  co_await While([] { return !LoadingScreen::IsHidden(); });
  m_TownNameplate->SetLevelNumber();
}

void WorldRegionTownNameHUDUI::EnableRankAndTownButtons(bool a_enable) {
  UIUtils::SetInteractive(m_rankAndEloButton, a_enable);
  UIUtils::SetInteractive(m_townLevelButton, a_enable);
}

void WorldRegionTownNameHUDUI::OnDMOfferOpened(bool a_opened, bool /*a_purchased*/) {
  if (!WorldMapClientManager::HasInstance()) return;
  UIUtils::SetActive(m_TownNameplate, !a_opened && MapState() == WORLDMAP_STATE::CLOSED);
  ShowRankAndElo(!a_opened);
}

// --- Rank, level, resources ---

void WorldRegionTownNameHUDUI::UpdateRankAndEloPosition(bool a_forceShow) {
  const QorvUICentralizer* flow = Flow();
  const bool isScouting = flow && flow->IsScouting();
  const bool hasNameplate = (m_worldNameplate && m_worldNameplate->Active()) ||
                            (m_regionNameplate && m_regionNameplate->Active()) ||
                            (m_TownNameplate && m_TownNameplate->Owner().Active());
  ShowRankAndElo(a_forceShow || (!isScouting && hasNameplate));
}

void WorldRegionTownNameHUDUI::ShowRankAndElo(bool a_show) {
  UIUtils::SetActive(m_rankAndEloRect, a_show);
}

void WorldRegionTownNameHUDUI::RefreshPvPELO() {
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

void WorldRegionTownNameHUDUI::UpdateXPAndLevel(Experience& /*a_sender*/, const Experience::ChangedEventArgs& a_args) {
  if (m_TownNameplate) m_TownNameplate->UpdateXPAndLevel(a_args);
  if (TownHUDUI* town = FlowServices::TownHUD()) town->UpdateXPAndLevel(nullptr, a_args);
}

void WorldRegionTownNameHUDUI::UpdateLevelNumber(int32_t a_nLevel) {
  if (m_TownNameplate) m_TownNameplate->DirectUpdateLevelNumber(a_nLevel);
}

void WorldRegionTownNameHUDUI::UpdateXPBar(const Experience& a_exp) {
  if (m_TownNameplate) m_TownNameplate->DirectUpdateXPBar(a_exp, true);
}

void WorldRegionTownNameHUDUI::UpdateSAFEIndicators(bool /*a_maxStorageUpdate*/, bool a_lerpValues) {
  if (!FlowServices::Player()) return;
  if (ResourceHUD* bars = Bars()) bars->UpdateSAFEIndicators(false, a_lerpValues);
  del_SAFEChanged.Raise();
}

void WorldRegionTownNameHUDUI::TutorialShowResources(bool a_show) {
  ResourceHUD* bars = Bars();
  if (!bars) return;
  bars->TutorialShowResources(a_show);
  if (!a_show) return;
  bars->OverlayAll(false, false, false);
  bars->RefreshLayout();
}

// --- Seen notices ---

bool WorldRegionTownNameHUDUI::NotificationSeen(int32_t a_id) const {
  const PlayerData* player = PlayerData::Current();
  return player && std::ranges::count(player->Info->ViewedAchievements, a_id) > 0;
}

void WorldRegionTownNameHUDUI::SetNotificationSeen(int32_t a_id) {
  if (const PlayerData* player = PlayerData::Current()) player->Info->AddViewedAchievement(a_id);
}

void WorldRegionTownNameHUDUI::OnMissionRewardCollected(MissionInstance* a_mission) {
  const PlayerData* player = PlayerData::Current();
  if (player && a_mission) player->Info->RemoveViewedAchievement(a_mission->Template()->TemplateID());
}

// --- Screens that it opens ---

void WorldRegionTownNameHUDUI::OpenDefenseLog() {
  auto* defense = OpenScreen<DefenseRewardsUI>(&QorvUISettings::DefenseRewardsTID);
  if (defense) defense->Init(false);
}
void WorldRegionTownNameHUDUI::OpenDefenseScreen(bool a_openDefenseRewards) {
  if (TownHUDUI* town = FlowServices::TownHUD()) town->OpenDefenseScreen(a_openDefenseRewards);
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

// --- Above other screens ---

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
  if (Flow() && Flow()->IsLoading()) return;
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
  const float start = Clock::Game();
  const float startValue = a_group->Opacity();
  float progress = 0;
  while (progress < 1) {
    progress = a_duration <= 0 ? 1 : std::min(1.0f, (Clock::Game() - start) / a_duration);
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

// --- Showers ---

ResourceShower* WorldRegionTownNameHUDUI::NewShower(int32_t a_tid, Vector3 a_startPosition) {
  AssetCacher* cacher = AssetCacher::Instance();
  const Ref<SceneObject> look = cacher && a_tid != 0 ? cacher->CacheAsset(a_tid) : nullptr;
  if (!look) return nullptr;
  SceneObject* object = SceneObject::Clone(*look, Owner().Parent());
  object->SetPosition(a_startPosition);
  auto* shower = object->Get<ResourceShower>();
  if (shower) {
    m_showers.emplace_back(shower);
  } else {
    Destroy(object);
  }
  return shower;
}

void WorldRegionTownNameHUDUI::GenerateResourceShower(Vector3 a_startPosition, Enums::RTYPE a_resourceType,
                                                      int32_t a_amount, int32_t a_finalAmount,
                                                      ResourceShowerSettings* a_showerSettings,
                                                      ResourceBarPanel* overrideResBar, bool a_isTownXP,
                                                      Enums::RARITY a_tokenRarity) {
  const QorvUISettings* screens = FlowServices::Screens();
  if (a_amount < 1 || !screens) return;
  if (a_resourceType == RTYPE::NONE && !a_isTownXP && a_tokenRarity == RARITY::NONE) return;
  const PlayerData* player = PlayerData::Current();
  if (a_resourceType != RTYPE::NONE && a_finalAmount < 0 && player) {
    a_finalAmount = player->Info->GetResourceBalance(a_resourceType);
  }
  ResourceShower* shower = NewShower(screens->GetShowerTID(a_resourceType, a_isTownXP, a_tokenRarity), a_startPosition);
  if (!shower) return;
  if (a_isTownXP) {
    SceneObject* target = m_TownNameplate ? m_TownNameplate->GetAttractionPoint() : nullptr;
    shower->Init(target, a_resourceType, a_amount, -1, a_showerSettings, overrideResBar, true, a_tokenRarity, nullptr);
  } else if (a_tokenRarity != RARITY::NONE) {
    SceneObject* target = FlowServices::TownHUD() ? FlowServices::TownHUD()->LibraryButtonAttractionPoint() : nullptr;
    shower->Init(target, a_resourceType, a_amount, -1, a_showerSettings, overrideResBar, false, a_tokenRarity, nullptr);
  } else {
    shower->Init(a_resourceType, a_amount, a_finalAmount, a_showerSettings, overrideResBar, false, RARITY::NONE,
                 nullptr);
  }
}

void WorldRegionTownNameHUDUI::GenerateResourceShowerForMissingResources(Vector3 a_startPosition,
                                                                         ResourceShowerSettings* a_showerSettings,
                                                                         ResourceBarPanel* overrideResBar) {
  const PlayerData* player = PlayerData::Current();
  if (!player) return;
  for (const RTYPE type : {RTYPE::GOLD, RTYPE::DUST, RTYPE::TP}) {
    ResourceBarPanel* bar = Bars() ? Bars()->GetResourceBar(type) : nullptr;
    if (!bar) continue;
    const int32_t balance = player->Info->GetResourceBalance(type);
    const int32_t shown = bar->CurrentTextValue();
    if (shown < balance) {
      GenerateResourceShower(a_startPosition, type, balance - shown, balance, a_showerSettings, overrideResBar);
    } else if (shown > balance) {
      bar->LockChanges(false);
      bar->UpdateToBeCurrent(true);
    }
  }
  if (m_TownNameplate && m_TownNameplate->CurrentTextValue() < player->Town->XP->Points()) {
    GenerateResourceShower(a_startPosition, RTYPE::NONE, 1, -1, a_showerSettings, nullptr, true);
  }
}

void WorldRegionTownNameHUDUI::GenerateEventResourceShower(Vector3 a_startPosition, int32_t a_tid, int32_t a_amount,
                                                           ResourceShowerSettings* a_showerSettings,
                                                           std::function<void()> a_onComplete) {
  const QorvUISettings* screens = FlowServices::Screens();
  const auto* events = UIManager::HasInstance() ? UIManager::Instance()->GetUI<ActiveEventsUI>() : nullptr;
  if (a_amount <= 0 || !screens || !events) return;
  ResourceShower* shower = NewShower(screens->EventCurrencyShowerTID(), a_startPosition);
  if (!shower) return;
  const ResourceBarPanel* bar = events->EventResourceBar();
  shower->Init(bar ? bar->AttractionPoint() : nullptr, a_tid, a_amount, a_showerSettings, std::move(a_onComplete),
               nullptr, nullptr);
}

void WorldRegionTownNameHUDUI::CacheAndPrefillResourceShowerObject(Enums::RTYPE a_resourceType, bool a_isTownXP,
                                                                   Enums::RARITY a_tokenRarity) {
  const QorvUISettings* screens = FlowServices::Screens();
  const int32_t tid = screens ? screens->GetShowerTID(a_resourceType, a_isTownXP, a_tokenRarity) : 0;
  if (tid != 0) PrefillHelper::CacheAndPrefill(tid, 1, true);
}

void WorldRegionTownNameHUDUI::CancelAllShowers() {
  const std::vector<Ref<ResourceShower>> showers = std::exchange(m_showers, {});
  for (const Ref<ResourceShower>& shower : std::views::reverse(showers)) {
    if (shower) shower->Clear();
  }
}

void WorldRegionTownNameHUDUI::CancelAllShowersOfType(Enums::RTYPE a_resourceType, ResourceShower* a_exception) {
  if (a_resourceType == Enums::RTYPE::NONE) {
    CancelAllShowers();
    return;
  }
  for (size_t i = m_showers.size(); i-- > 0;) {
    const Ref<ResourceShower> shower = m_showers[i];
    const bool isCancelled = shower && shower.Get() != a_exception && shower->ResourceType() == a_resourceType;
    if (shower && !isCancelled) continue;
    m_showers.erase(m_showers.begin() + static_cast<std::ptrdiff_t>(i));
    if (isCancelled) shower->Clear();
  }
}

bool WorldRegionTownNameHUDUI::HasActiveResourceShowers() const {
  return std::ranges::any_of(m_showers, [](const Ref<ResourceShower>& shower) { return static_cast<bool>(shower); });
}

void WorldRegionTownNameHUDUI::UpdateResourceBarToBeCurrent(Enums::RTYPE a_resType, bool a_lerp) {
  if (a_resType == Enums::RTYPE::DUST && !CanShowDustResourceBar()) return;
  ResourceBarPanel* bar = Bars() ? Bars()->GetResourceBar(a_resType) : nullptr;
  if (bar) bar->UpdateToBeCurrent(a_lerp);
}

bool WorldRegionTownNameHUDUI::CanShowDustResourceBar() const {
  const PlayerData* player = PlayerData::Current();
  return player && player->Challenges && player->Challenges->CrystalAccessGranted();
}

}  // namespace qorv
