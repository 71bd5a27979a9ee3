#include "client/town/TownClientManager.h"

#include <optional>

#include <fmt/format.h>

#include "analytics/notices/QorvPushNotificationManager.h"
#include "assets/AssetCacher.h"
#include "client/buildings/BuildingViews.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/input/InputManager.h"
#include "client/ports/TownScreensPort.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownRenderer.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/scene/Scenes.h"
#include "engine/sound/SoundComponents.h"
#include "engine/view/Color32.h"
#include "engine/view/Light.h"
#include "foundation/Busy.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "platform/timers/TimedCounter.h"
#include "services/chat/QorvChat.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/reports/AttackLedgerManager.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/land/EnvironmentInstance.h"
#include "simulation/town/land/EnvironmentTemplate.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitGridTracker.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/events/QorvEventData.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/chat/ChatHUDView.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(TownClientManager) {
  QORV_FIELDS(m_minimumLevelForPvP, m_maxLevelForDefeatTips, m_maxNumPvPRetries, m_costForPvPRetry,
              m_suspendTimeoutSeconds, m_preCombatRetreatTimeoutSeconds, m_postCombatCelebrateDelay, m_battleWonPause,
              m_battleLostPause, m_powerAvailableSound, m_unitAvailableSound, m_selectedUnitAvailableSound,
              TileRangeMarkerColor, AdditionalCrystalStatColor, m_gunTowerSlewCurve, m_tutorialDZHighlightCurve,
              m_Skybox, GhostWallShader, m_townVisitFailTitle, m_townVisitFailMessage, DefenseTimePeriod,
              m_groundMarkerPrefabTID, m_rangeMarkerPrefabTID, m_autoReleaseGroundMarkerPrefabTID, m_sceneLight,
              m_minRangeTID, m_maxRangeTID, m_powerAreaTID, m_buildingIsObjectiveIndicatorTID, m_buildingShieldsTID,
              m_buildingPlacementTID, m_buildingMoveArrowTID, m_destroyedSiteTID, m_towerHitEffectsTID,
              m_starBuildingHitEffectsTID, m_fodderBuildingHitEffectsTID);
}

LogSubSystem& TownClientManager::SubSys = LogSubSystem::Create("TownClientManager", LogLevel::All);

Ref<SceneObject> TownClientManager::BuildingContainer;
Ref<SceneObject> TownClientManager::EffectContainer;
Ref<SceneObject> TownClientManager::UnitContainer;
Ref<SceneObject> TownClientManager::WorldMapTileContainer;
Ref<SceneObject> TownClientManager::WorldMapRegionContainer;

Event<> TownClientManager::OnBuildingMoveHandler;
Event<BuildingData&> TownClientManager::del_ConstructionComplete;
Event<BuildingRenderBehavior&> TownClientManager::del_AbilityComplete;
Event<UnitTemplate&> TownClientManager::del_ResearchComplete;
Event<int32_t> TownClientManager::del_TownLevelChanged;

TownClientManager::TownClientManager() = default;
TownClientManager::~TownClientManager() = default;

// Gives the simulation access to the town's view.
class TownClientManager::Port final : public TownViewPort {
 public:
  Town Mode() const override { return Manager().TownMode(); }
  void SetMode(Town a_mode) override { Manager().SetTownMode(a_mode); }
  void HideTown() override {
    Manager().m_loadingTown = true;
    Manager().UnloadCurrentTown(true);
  }
  void ShowTown(TownInstance& a_town) override { Manager().ShowNewTown(&a_town); }
  bool IsLoadingTown() const override { return Manager().IsLoadingTown(); }
  void DeselectObject() override { Screens::DeselectObject(); }
  bool InMoveMode() const override { return InputManager::HasInstance() && InputManager::Instance()->InMoveMode; }
  bool ForcesNonCitizens() const override {
    return TutorialManager::HasInstance() && TutorialManager::Instance()->ForceNonCitizensInTown;
  }
  bool PlacesPOIUnits() const override { return s_enablePOIUnits; }
  void UpdatedBuilding(BuildingInstance& a_building) override { Manager().UpdatedBuilding(a_building); }
  bool IsSelectedWall(const BuildingInstance* a_building) const override {
    return WallPlacementManager::HasInstance() && WallPlacementManager::Instance()->IsSelectedWall(a_building);
  }
  void PlayDustFXForBuilding(int32_t a_buildingSize, Vector3 a_position) override {
    Manager().PlayDustFXForBuilding(a_buildingSize, a_position);
  }

  Enums::ENVITYPE EnvironmentType() const override {
    return Environment() ? Environment()->EnvType() : Enums::ENVITYPE::UNKNOWN;
  }
  void CreateShapeMeshes() override {
    if (!m_isMerging) Manager().Start(MergeCR());
  }
  int32_t CreateRoadShape(int32_t a_shape, Vector3 a_position, float a_degrees) override {
    if (!Renderer()) return -1;
    return Renderer()->GetShape(static_cast<RoadTileOccupant::Shape>(a_shape), a_position, Turned(a_degrees));
  }
  int32_t CreateRoadVariant(int32_t a_index, Vector3 a_position, float a_degrees) override {
    if (!Environment()) return -1;
    return Renderer()->GetVariant(Environment()->GetRoadVariantTID(a_index), a_position, Turned(a_degrees));
  }
  void RemoveShapeOrVariant(int32_t a_handle) override {
    if (Renderer()) Renderer()->RemoveShapeOrVariant(a_handle);
  }

  void ShowDeploymentZones() override {
    if (Renderer()) Renderer()->ShowDeploymentZones();
  }
  void HideDeploymentZones(bool a_fadeOut) override {
    if (Renderer()) Renderer()->HideDeploymentZones(a_fadeOut);
  }
  void SetTileGridActive(bool a_active, bool a_fade) override {
    if (Renderer()) Renderer()->SetTileGridActive(a_active, a_fade);
  }
  void UnloadCombatObjects() override { Manager().UnloadCombatPrefabs(); }
  void ClearAssetCache() override { AssetCacher::Get().ClearCache(true); }

  float SuspendTimeout() const override { return Manager().m_suspendTimeoutSeconds; }
  float PreCombatRetreatTimeout() const override { return Manager().m_preCombatRetreatTimeoutSeconds; }
  float PostCombatCelebrateDelay() const override { return Manager().m_postCombatCelebrateDelay; }
  float BattleWonPause() const override { return Manager().m_battleWonPause; }
  float BattleLostPause() const override { return Manager().m_battleLostPause; }

 private:
  static TownClientManager& Manager() { return *s_instance; }
  static TownRenderer* Renderer() { return Manager().Renderer(); }
  static EnvironmentInstance* Environment() { return Renderer() ? Renderer()->Environment() : nullptr; }
  static Quaternion Turned(float a_degrees) { return Quaternion::FromEuler({0, a_degrees, 0}); }

  // CreateShapeMeshes is called for each changed tile. This coroutine merges the meshes only once per frame, because
  // loading a town changes hundreds of tiles.
  Routine MergeCR() {
    const Busy busy(m_isMerging);
    co_await EndOfFrame();
    if (Renderer()) Renderer()->CreateShapeMeshes();
  }
  bool m_isMerging = false;
};

// --- Start and end ---

static std::optional<TownViewPort::Installation> s_townView;
static std::optional<BuildingViewPort::Installation> s_buildingViews;

void TownClientManager::OnCreated() {
  s_instance = this;
  static Port s_port;
  s_townView.emplace(s_port);
  static BuildingViews s_buildings;
  s_buildingViews.emplace(s_buildings);
}

void TownClientManager::OnStarted() {
  QorvSimClient::CallWhenStartupComplete([self = Ref(this)] {
    if (self) self->InitializeManager();
  });
  if (const SceneObject* bed = Scenes::Find("Sound_Ambient_Bed")) {
    for (SoundSource* source : bed->GetAllInChildren<SoundSource>()) m_ambientSounds.emplace_back(source);
  }
  for (size_t i = 0; i < m_ambientSounds.size() && i < 2; ++i) m_ambientSounds[i]->Stop();
  BuildingContainer = SceneObject::New("Building Container");
  EffectContainer = SceneObject::New("Effect Container");
  WorldMapTileContainer = SceneObject::New("World Map Tile Container");
  WorldMapRegionContainer = SceneObject::New("World Map Region Container");
  UnitContainer = SceneObject::New("Unit Container");
  WorldMapTileContainer->SetActive(false);
  WorldMapRegionContainer->SetActive(false);
}

void TownClientManager::InitializeManager() {
  Start(CreatePlayerInstanceCR());
  InputManager::BuildingMoving.Add(this, &Self::DeactivatePlacedBuildingsBoxComponent);
  InputManager::BuildingPlaced.Add(this, &Self::ReactivatePlacedBuildingsBoxComponent);
  if (!m_ambientSounds.empty()) m_ambientSounds.front()->Play();
}

void TownClientManager::PlayAmbience(size_t a_wanted) {
  for (size_t i = 0; i < m_ambientSounds.size(); ++i) {
    if (i == a_wanted) {
      m_ambientSounds[i]->Play();
    } else {
      m_ambientSounds[i]->Stop();
    }
  }
}

void TownClientManager::OnFrame() {
  if (ShowPathNodes) MarkPathNodes();
  if (!m_updateSAFEIndicators || !Current::Player()) return;
  m_updateSAFEIndicators = false;
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->UpdateSAFEIndicators(false, true);
}
void TownClientManager::OnPaused(bool a_paused) {
  if (!Current::Game()) return;
  GameLogicProcessManager& logic = *Current::Game()->Logic;
  a_paused ? logic.DevicePause() : logic.DeviceResume();
}
void TownClientManager::OnQuit() {
  m_isShuttingDown = true;
}

void TownClientManager::OnDestroyed() {
  if (s_instance != this) return;
  if (m_renderer) m_renderer->DestroyAll();
  s_townView.reset();
  s_buildingViews.reset();
  s_instance = nullptr;
}

// --- Creating the player ---

// Creates the player from the loaded data, but does not initialize it yet.
void TownClientManager::MakePlayer() {
  GameInstance& game = *Current::Game();
  m_townMode = Town::Home;
  game.Combat->ForceReturnToTown = false;  // a reload may have interrupted the fight
  game.Player = New<PlayerInstance>(QorvSimClient::Get().PlayerDataContainer, &game, "");
  game.CurrentTown = game.PlayerTown = game.Player->Town;
  game.PlayerTown->Data->DeploymentZones = nullptr;
  game.PlayerTown->OnGainedNewCitizen.Add(this, &Self::OnGainedNewCitizen);
  game.PlayerTown->OnGainedNewTower.Add(this, &Self::OnGainedNewTower);
  SetTown(game.PlayerTown);
}

// Used after start-up and after each reload.
void TownClientManager::SetUpPlayer() {
  const GameInstance& game = *Current::Game();
  game.Player->PostConstructInit();
  SpawnTown();
  // The new town has no attack records yet.
  if (AttackLedgerManager* ledger = AttackLedgerManager::Instance()) ledger->ForceBattleRecordUpdate();
  QorvSimClient::Get().UpdatePeriodicPOIState(nullptr);
  game.PlayerTown->Data->XP->Changed.Add(this, &Self::OnTownExperienceChanged);
}

Routine TownClientManager::CreatePlayerInstanceCR() {
  QorvSimClient& client = QorvSimClient::Get();
  m_loadingTown = true;
  LoadDefaultPrefabs();
  UnloadCurrentTown(false);
  co_await NextFrame();

  if (!client.PlayerDataContainer || !client.PlayerDataContainer->Town) {
    log::Final(SubSys.Error() + "Cannot create a town without player data");
    QorvPlatformMessageBox::QorvOK(client.CorruptPlayerDataMsg(), [] { QorvSimClient::Get().Quit(); });
    co_return;
  }
  MakePlayer();
  co_await NextFrame();

  // Only needed once, not when another account is loaded.
  QorvPushNotificationManager::Get().Register(false);
  m_renderer->LoadEnvironmentAsync(Enums::ENVITYPE::FOREST, false);
  co_await While([this] {
    const EnvironmentInstance* environment = m_renderer->Environment();
    return !Exchange::IsInitialized() || (environment && !environment->IsLoaded());
  });
  SetUpPlayer();

  client.ProcessPendingMissionEvents();  // events from the time before the player was created
  if (WorldMapClientManager::HasInstance()) WorldMapClientManager::Instance()->GetWeeklyCounter();
  const PlayerData& data = *client.PlayerDataContainer;
  if (data.IsNew) LedgerTowersOnGridFirstLogin();
  PlayerLoaded = true;
  const Event<> loaded = std::exchange(OnPlayerLoadedEvent, {});
  loaded.Raise();

  // The layout was created for an older version of the town, which had a different size.
  if (data.Challenges->MoveModeTutorialComplete() &&
      Current::PlayerTown()->Data->Version != TownDataManager::Get().CurrentTownVersion()) {
    TownScreensPort::Get().OpenTownEditor();
    QorvPlatformMessageBox::QorvOK(LocSettings::Current().MoveModeOnStartup());
  }
  m_loadingTown = false;
}

void TownClientManager::ReloadPlayerTown() {
  const Busy loading(m_loadingTown);
  LeaveCurrentTown(false);
  const GameInstance& game = *Current::Game();
  const Ref<WorldMapInstance> before = game.Player ? game.Player->Map : nullptr;
  MakePlayer();
  SetUpPlayer();
  // The weekly faction is the same for all accounts, so it is not requested again.
  if (before && game.Player->Map) game.Player->Map->SetWeeklyFaction(before->WeeklyFactionCounter());
  // At start-up, the top bar waits for the town itself.
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    bar->DisplayTownName(game.PlayerTown->Data->TownName);
    bar->InitIndicators(false);
    if (ResourceHUD::HasInstance()) ResourceHUD::Instance()->ReleaseBars();
    bar->UpdateSAFEIndicators(false, true);
  }
  OnPlayerReloadedEvent.Raise();
  QorvEventData::OnSynced.Raise();
}

void TownClientManager::RegisterOnPlayerLoadedEvent(std::function<void()> a_event) {
  if (!a_event) return;
  if (PlayerLoaded) {
    a_event();
  } else {
    OnPlayerLoadedEvent.Add(this, std::move(a_event));
  }
}

// --- Changing the town ---

TownRenderer* TownClientManager::Renderer() const {
  return m_renderer.Get();
}

void TownClientManager::SetTown(Ref<TownInstance> a_town) {
  if (m_renderer) {
    m_renderer->SetTown(std::move(a_town));
  } else {
    m_renderer = New<TownRenderer>(std::move(a_town));
  }
}

void TownClientManager::SpawnTown() {
  m_waitingForEnvLoad = true;
  m_renderer->SpawnTown([self = Ref(this)] {
    if (!self) return;
    self->m_waitingForEnvLoad = false;
    if (!TownViewPort::Get().InMoveMode()) UnitContainer->SetActive(true);
    BuildingContainer->SetActive(true);
  });
}

void TownClientManager::UnloadCurrentTown(bool a_gcCollect) {
  if (a_gcCollect) Start(QorvSimClient::Get().GCCollect(1));
  if (!m_renderer) return;
  m_renderer->DespawnTown();
  AssetCacher::Get().ClearCache(false);
  Current::Game()->CurrentTown = nullptr;
}

void TownClientManager::LeaveCurrentTown(bool a_gcCollect) {
  if (Current::Town()) Current::Town()->Leave();
  UnloadCurrentTown(a_gcCollect);
}

void TownClientManager::PreviewTown(Ref<TownData> a_otherPlayerTown) {
  Screens::DeselectObject();
  m_townMode = Town::PvP;
  a_otherPlayerTown->Grid->CreateGrid(*a_otherPlayerTown);
  LoadNewTown(std::move(a_otherPlayerTown));
}

// TownInstance calls HideTown and ShowTown of the port.
void TownClientManager::LoadNewTown(Ref<TownData> a_data) {
  TownInstance::LoadNewTown(*Current::Game(), std::move(a_data));
}

void TownClientManager::ShowNewTown(Ref<TownInstance> a_town) {
  UnitContainer->SetActive(true);
  BuildingContainer->SetActive(true);
  const std::string name = a_town->Data->TownName;
  SetTown(std::move(a_town));
  SpawnTown();
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->DisplayTownName(name);
  m_loadingTown = false;
}

void TownClientManager::ReturnHome() {
  GameInstance& game = *Current::Game();
  game.Combat->ForceReturnToTown = false;
  const Busy loading(m_loadingTown);
  if (m_townMode != Town::Home) {
    m_townMode = Town::Home;
    LeaveCurrentTown(true);
    game.CurrentTown = game.PlayerTown;
    game.UnitGrid->InitUnitGrid(*game.PlayerTown->Data);
    SetTown(game.CurrentTown);
    SpawnTown();
  } else {
    game.PlayerTown->RefreshActiveCitizens(false);
  }
  if (Screens::IsMapOpen()) WorldMapClientManager::Instance()->CloseMap();
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    bar->InitIndicators(false);
    bar->DisplayTownName(game.CurrentTown->Data->TownName);
    if (bar->HidesForVisit()) bar->EndVisit();
  }
  TownScreensPort::Get().DisplayAchievementNotifications();
  QorvSimClient::Get().UpdatePeriodicPOIState(nullptr);
  game.CurrentTown->Data->RemoveTemporaryCitizens();
  if (QorvChat::ShouldCheckForChatAvailability() && ChatHUDView::HasInstance()) ChatHUDView::Instance()->InitChat();
}

void TownClientManager::ReturnToMap(bool a_hideLoadingScreen) {
  m_renderer->HideDeploymentZones(false);
  TownData& town = *Current::Town()->Data;
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->DisplayTownName(town.TownName);
  town.RemoveTemporaryCitizens();
  if (Screens::IsMapOpen()) {
    if (a_hideLoadingScreen) LoadingScreen::Hide();
    return;
  }
  WorldMapClientManager::Instance()->OpenMap([a_hideLoadingScreen] {
    if (a_hideLoadingScreen) LoadingScreen::Hide();
  });
}

void TownClientManager::ReturnToMapWithLoadingScreen() {
  Start(ReturnToMapCR());
}
Routine TownClientManager::ReturnToMapCR() {
  LoadingScreen::Show();
  co_await Through(LoadingScreen::WaitUntilShownCR());
  ReturnToMap(true);
}

// --- Visibility ---

bool TownClientManager::TownVisible() const {
  return m_renderer && m_renderer->Visible();
}
void TownClientManager::SetTownVisible(bool a_visible) {
  if (!m_renderer || m_isShuttingDown) return;
  m_renderer->SetVisible(a_visible);
  if (IsLoadingTown() && a_visible) {
    m_dustCloudList.clear();
    return;
  }
  UnitContainer->SetActive(a_visible && !TownViewPort::Get().InMoveMode());
  BuildingContainer->SetActive(a_visible);
  if (a_visible) PlayDelayedDustFx();
}

bool TownClientManager::WorldMapVisible() const {
  return WorldMapTileContainer && WorldMapTileContainer->Shown();
}
void TownClientManager::SetWorldMapVisible(bool a_visible) {
  if (m_isShuttingDown) return;
  WorldMapTileContainer->SetActive(a_visible);
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->ShowWorldMapNameplate(a_visible);
}
bool TownClientManager::RegionMapVisible() const {
  return WorldMapRegionContainer && WorldMapRegionContainer->Shown();
}
void TownClientManager::SetRegionMapVisible(bool a_visible) {
  if (m_isShuttingDown) return;
  WorldMapRegionContainer->SetActive(a_visible);
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->ShowRegionMapNameplate(a_visible);
}

// --- Events in the town ---

void TownClientManager::RaiseBuildingMoveEvent() {
  OnBuildingMoveHandler.Raise();
}
void TownClientManager::UnsubscribeAllMoveHandlers() {
  OnBuildingMoveHandler.Clear();
}
void TownClientManager::UpdatedBuilding(BuildingInstance& a_BI) {
  del_BuildingUpdated.Raise(a_BI);
}

Light* TownClientManager::SceneLight() const {
  return m_sceneLight.Get();
}
std::string TownClientManager::AdditionalCrystalStatColorString() const {
  if (m_additionalStatColorString.empty()) {
    const Color32 color(AdditionalCrystalStatColor);
    m_additionalStatColorString = fmt::format("{:02X}{:02X}{:02X}{:02X}", color.r, color.g, color.b, color.a);
  }
  return m_additionalStatColorString;
}

bool TownClientManager::LoadingMap() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  return map && map->LoadingMap;
}

bool Screens::IsLoadingTownOrMap() {
  const TownClientManager* town = TownClientManager::Instance();
  return (town && town->IsLoadingTown()) || TownClientManager::LoadingMap();
}

}  // namespace qorv
