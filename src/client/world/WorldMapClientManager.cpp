#include "client/world/WorldMapClientManager.h"

#include <optional>

#include "assets/AssetCacher.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/ports/TownScreensPort.h"
#include "client/sound/AudioManager.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "client/world/Meteors.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Display.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/Account.h"
#include "net/Reachability.h"
#include "net/ServerActionManager.h"
#include "platform/tasks/Runnable.h"
#include "platform/timers/TimedCounter.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/WorldMapPort.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/events/QorvEventMapComponentInstance.h"
#include "ui/analytics/ImprovementSurvey.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(WorldMapClientManager) {
  QORV_FIELDS(m_mapLightObject, m_unlockPopUpOn, m_meteorOffsetTime, m_POINameTID, m_POILevelRequirementTID,
              m_newPOIUnlockedFXTID);
}

LogSubSystem& WorldMapClientManager::SubSys = LogSubSystem::Create("WorldMapClientManager", LogLevel::All);

WorldMapClientManager::WorldMapClientManager() = default;
WorldMapClientManager::~WorldMapClientManager() = default;

// Gives the simulation access to the map.
class WorldMapClientManager::Port final : public WorldMapPort {
 public:
  bool IsOpen() const override { return s_instance->MapIsOpen(); }
  void Close() override {
    s_instance->CloseMap();
    TownScreensPort::Get().ExitMapToHUD();
  }
  MapPOIData* FindPOIInCurrentRegion(int32_t a_poiID) const override {
    const RegionInstance* region = s_instance->CurrentRegion();
    return region ? region->FindPOI(a_poiID) : nullptr;
  }
  bool ShouldIgnoreUnlockRequirements() const override {
    return WorldMapClientManager::ShouldIgnoreUnlockRequirements();
  }
  void HandlePOICompletion(int32_t a_stars, int64_t a_bestTime, int32_t a_poiID, bool a_victory) override {
    s_instance->HandlePOICompletion(a_stars, a_bestTime, a_poiID, a_victory);
  }
};

WorldMapClientManager::IgnoreUnlockRequirements::IgnoreUnlockRequirements() {
  ++s_ignoreUnlockRequirements;
}
void WorldMapClientManager::IgnoreUnlockRequirements::Dispose() {
  if (!std::exchange(m_disposed, true)) --s_ignoreUnlockRequirements;
}

// --- Start and end ---

static std::optional<WorldMapPort::Installation> s_installed;

void WorldMapClientManager::OnCreated() {
  s_instance = this;
  static Port s_port;
  s_installed.emplace(s_port);
}

// Returns false during fights, because the meteor that is being attacked could be replaced, and while a town or map is
// loading, which requests the meteors itself. On an open map, the meteors fall at once, so no window may cover it.
// Without a connection, an error would interrupt the player.
static bool CanReceiveMeteors() {
  const CombatManager* combat = Current::Combat();
  const InputManager* input = InputManager::Instance();
  return combat && combat->CurrentStage == CombatManager::Stage::OutOfCombat && !Screens::IsLoadingTownOrMap() &&
         IsFullConnection(Reachability::CurrentStatus()) &&
         (!Screens::IsMapOpen() || (input && input->IsInTownWorldOrRegionMapAndClear()));
}
// Requests new meteors once when their time has run out.
static Routine RequestDueMeteorsCR() {
  bool wasDue = false;
  while (true) {
    co_await RealSeconds(1);
    const bool isDue = Meteors::AreDue() && CanReceiveMeteors();
    if (!std::exchange(wasDue, isDue) && isDue) QorvSimClient::Get().UpdatePeriodicPOIState(nullptr);
  }
}

void WorldMapClientManager::OnStarted() {
  Display::OnChanged.Add(this, &WorldMapClientManager::FitDisplay);
  // The markers of a region's map cannot change back from won or open to closed.
  Account::OnChanged.Add(this, &WorldMapClientManager::ClearCurrentRegion);
  UIUtils::SetActive(m_mapLightObject, false);
  if (const GameDataContainer* settings = GameDataContainer::Instance()) settings->CachePOIInfoListTemplate();
  Start(PoolWorldMap());
  Start(RequestDueMeteorsCR());
}

void WorldMapClientManager::OnDestroyed() {
  if (s_instance != this) return;
  s_installed.reset();
  s_instance = nullptr;
}

// Loads the world map in the background, so that it opens faster the first time.
Routine WorldMapClientManager::PoolWorldMap() {
  co_await While([] { return !TownClientManager::WorldMapTileContainer; });
  TownClientManager::WorldMapTileContainer->SetActive(false);
  co_await NextFrame();
  if (m_worldMapObject) co_return;
  co_await Done(Runnable::Run(AssetCacher::Get().CacheAssetAsync(WORLD_00_TID), "CacheWorldMap"));
  if (!m_worldMapObject) MakeWorldMap();
}

void WorldMapClientManager::MakeWorldMap() {
  m_worldMapObject =
      AssetCacher::Get().InstantiateComponent<WorldMap>(WORLD_00_TID, TownClientManager::WorldMapTileContainer.Get());
}

// --- Opening ---

void WorldMapClientManager::OpenMap(std::function<void()> a_callback) {
  LoadingMap = true;
  Start(OpenMapCR(std::move(a_callback)));
}
Routine WorldMapClientManager::OpenMapCR(std::function<void()> a_callback) {
  if (!m_counter) GetWeeklyCounter();
  // The region may no longer exist, because its event has ended or the player was reloaded. In this case, the world map
  // is opened unless the player is at home.
  const GameInstance& game = *Current::Game();
  const bool isAway = game.CurrentTown != game.PlayerTown;
  if (m_lastOpenState == WORLDMAP_STATE::OPEN_REGION && (m_currentRegion || !isAway)) {
    co_await Run(OpenOrReturnCR(ReturnToRegionMapCR(), WORLDMAP_STATE::OPEN_REGION));
    LoadingMap = false;
  } else {
    LoadingMap = true;
    co_await Run(OpenOrReturnCR(OpenWorldMapCR(true), WORLDMAP_STATE::OPEN_WORLD));
  }
  if (a_callback) a_callback();
}

RoutineHandle WorldMapClientManager::OpenWorldMap(bool a_refreshMeteors) {
  LoadingMap = true;
  return Start(OpenOrReturnCR(OpenWorldMapCR(a_refreshMeteors), WORLDMAP_STATE::OPEN_WORLD));
}

// If an error interrupts the opening before the map is shown, returns to the town, which may be hidden by then.
Routine WorldMapClientManager::OpenOrReturnCR(Routine a_opening, WORLDMAP_STATE a_wanted) {
  const int32_t closings = m_closings;
  try {
    co_await Through(std::move(a_opening));
    co_return;
  } catch (...) {
    ReportError(this, "opening the map");
  }
  co_await NextFrame();
  if (m_closings != closings) co_return;
  LoadingMap = false;
  if (m_bMapIsOpen && m_state == a_wanted) co_return;
  CloseMap();
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->BackToTown();
}

Routine WorldMapClientManager::OpenWorldMapCR(bool a_refreshMeteors) {
  QorvSimClient& client = QorvSimClient::Get();
  const int32_t closings = m_closings;
  // Set to true when the response arrives, or when the request is destroyed without a response. In the latter case, the
  // points are not updated.
  const auto isUpToDate = std::make_shared<bool>(false);
  client.UpdatePeriodicPOIState(
      [end = std::shared_ptr<void>(nullptr, [isUpToDate](void*) { *isUpToDate = true; })]() mutable { end.reset(); });

  if (!m_worldMapObject) {
    AssetCacher& cacher = AssetCacher::Get();
    if (!cacher.IsAssetCached(WORLD_00_TID)) {
      co_await Done(Runnable::Run(cacher.CacheAssetAsync(WORLD_00_TID), "CacheWorldMap"));
    }
    if (!m_worldMapObject) MakeWorldMap();
  }
  co_await Run(CacheNameplatesCR());
  if (m_closings != closings) co_return;

  HideTown();
  TownClientManager::WorldMapTileContainer->SetActive(true);
  TownClientManager::BuildingContainer->SetActive(false);
  TownClientManager::WorldMapRegionContainer->SetActive(false);
  SetupWorldMapCamera();

  co_await While([&] { return !*isUpToDate && m_closings == closings; });
  if (m_closings != closings) co_return;
  if (m_worldMapObject && a_refreshMeteors) m_worldMapObject->UpdateRegions();
  m_state = m_lastOpenState = WORLDMAP_STATE::OPEN_WORLD;
  co_await NextFrame();
  if (m_closings != closings) co_return;
  MapOpened();
  co_await NextFrame();
  TownScreensPort::Get().DisplayAchievementNotifications();
  client.RateTheGame(1);
  LoadingMap = false;
}

Routine WorldMapClientManager::CacheNameplatesCR() {
  if (!m_worldMapObject) co_return;
  AssetCacher& cacher = AssetCacher::Get();
  std::vector<int32_t> missing = m_worldMapObject->GetRegionNameplateTIDs();
  std::erase_if(missing, [&](int32_t a_tid) { return cacher.IsAssetCached(a_tid); });
  if (missing.empty()) co_return;
  const auto isComplete = std::make_shared<bool>(false);
  cacher.CacheAssetsAsync(std::move(missing), 1, [isComplete] { *isComplete = true; });
  co_await While([&] { return !*isComplete; });
}

RoutineHandle WorldMapClientManager::SetupRegionMap(Ref<RegionData> a_region,
                                                    Ref<QorvEventMapComponentInstance> a_event) {
  LoadingMap = true;
  return Start(OpenOrReturnCR(SetupRegionMapCR(std::move(a_region), std::move(a_event)), WORLDMAP_STATE::OPEN_REGION));
}

Routine WorldMapClientManager::SetupRegionMapCR(Ref<RegionData> a_region, Ref<QorvEventMapComponentInstance> a_event) {
  TownClientManager::WorldMapTileContainer->SetActive(false);
  TownClientManager::WorldMapRegionContainer->SetActive(true);
  if (m_currentRegion && m_currentRegion->Data()->m_templateID != a_region->m_templateID) ClearCurrentRegion();
  if (m_currentRegion) {
    m_currentRegion->UpdateMap();
    if (a_event) m_currentRegion->EventComponent = a_event;
  } else {
    const int32_t closings = m_closings;
    m_currentRegion = New<RegionInstance>(a_region);
    m_currentRegion->EventComponent = a_event;
    co_await Done(Runnable::Run(m_currentRegion->InitMapCR(), "InitMapCR"));
    if (m_closings != closings) co_return;
  }
  HideTown();
  m_state = m_lastOpenState = WORLDMAP_STATE::OPEN_REGION;
  OnOpened();
  MapOpened();
  SetupRegionCamera();
  LoadingMap = false;
}

Routine WorldMapClientManager::ReturnToRegionMapCR() {
  ReturnToRegionMap();
  co_return;
}
void WorldMapClientManager::ReturnToRegionMap() {
  if (!m_currentRegion) return;
  SetupRegionCamera();
  m_state = WORLDMAP_STATE::OPEN_REGION;
  OnOpened();
  MapOpened();
  TownClientManager::WorldMapTileContainer->SetActive(false);
  TownClientManager::WorldMapRegionContainer->SetActive(true);
  m_currentRegion->UpdateMap();
  Start(CheckSurveyCR());
}

// Waits for screens that were opened together with the map, such as the tips after a defeat.
Routine WorldMapClientManager::CheckSurveyCR() {
  co_await While([this] {
    const InputManager* input = InputManager::Instance();
    const auto top = input ? input->UIWithFocus() : nullptr;
    return m_bMapIsOpen && top && top != this;
  });
  if (m_state == WORLDMAP_STATE::OPEN_REGION) ImprovementSurvey::CheckDisplaySurvey();
}

// Removes the citizens but keeps the buildings, so that closing the map only has to show them.
void WorldMapClientManager::HideTown() {
  if (TownInstance* town = Current::Town()) town->RemoveActiveCitizens();
  if (TownClientManager* client = TownClientManager::Instance()) client->SetEnabled(false);
}

static void SetTownSurroundings(bool a_shown) {
  const TownClientManager* town = TownClientManager::Instance();
  if (town && town->Renderer()) town->Renderer()->SetOutskirtsActive(a_shown);
}
static void SetSky(bool a_shown) {
  if (const TownClientManager* town = TownClientManager::Instance()) UIUtils::SetActive(town->m_Skybox, a_shown);
}
static void PlayMusic(const char* a_list) {
  if (AudioManager::HasInstance()) AudioManager::Instance()->StartMusic(a_list, "PlaylistController_Idle", true);
}
static void UpdateMapButtons() {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->UpdateHUDMapButtons();
}

void WorldMapClientManager::MapOpened() {
  UIUtils::SetActive(m_mapLightObject, true);
  TownClientManager::UnitContainer->SetActive(false);
  TownClientManager::BuildingContainer->SetActive(false);
  SetTownSurroundings(false);
  SetSky(false);
  TownClientManager* town = TownClientManager::Instance();
  if (!std::exchange(m_bMapIsOpen, true) && town) town->PlayAmbience(1);
  PlayMusic("Explore_Map");
  UpdateMapButtons();
  InputManager* input = InputManager::Instance();
  if (!input || UIManager::Get().IsOpen(GameSettings::Screens().EventsUITID())) return;
  // If a screen was opened together with the map, such as the tips after a defeat, it keeps the focus.
  const auto above = input->UIWithFocus();
  input->GiveFocus(this);
  if (above) input->GiveFocus(above);
  input->SetSelectedObject(nullptr);
}

// --- Closing ---

void WorldMapClientManager::CloseMap() {
  ++m_closings;
  LoadingMap = false;
  const bool wasOpen = std::exchange(m_bMapIsOpen, false);
  if (TownClientManager* town = TownClientManager::Instance()) {
    if (wasOpen) town->PlayAmbience(0);
    town->SetEnabled(true);
  }
  TownClientManager::WorldMapRegionContainer->SetActive(false);
  TownClientManager::WorldMapTileContainer->SetActive(false);
  UIUtils::SetActive(m_mapLightObject, false);
  m_state = WORLDMAP_STATE::CLOSED;
  UpdateMapButtons();
  OnClosed();
  PlayMusic("Explore_Idle");
  SetSky(true);
  Start(WaitForTown());
  TownClientManager::UnitContainer->SetActive(true);
  TownClientManager::BuildingContainer->SetActive(true);
  ResetCamera();
  if (InputManager* input = InputManager::Instance()) {
    input->UIClosed(this);
    input->SetSelectedObject(nullptr);
  }
}

Routine WorldMapClientManager::WaitForTown() {
  co_await While([] { return TownClientManager::HasInstance() && TownClientManager::Instance()->IsLoadingTown(); });
  SetTownSurroundings(true);
  if (TownClientManager* town = TownClientManager::Instance()) town->PlayDelayedDustFx();
}

void WorldMapClientManager::CloseUI(bool /*a_force*/) {
  if (m_state == WORLDMAP_STATE::OPEN_REGION) {
    TownScreensPort::Get().MapButtonClicked();
  } else {
    TownScreensPort::Get().HomeButtonClicked();
  }
}

void WorldMapClientManager::ClearCurrentRegion() {
  if (m_currentRegion) m_currentRegion->Destroy();
  m_currentRegion = nullptr;
}

// --- Cameras ---

void WorldMapClientManager::UpdateOpenMap() {
  if (m_state == WORLDMAP_STATE::OPEN_WORLD && m_worldMapObject) m_worldMapObject->UpdateRegions();
  if (m_state == WORLDMAP_STATE::OPEN_REGION && m_currentRegion) m_currentRegion->UpdateMap();
}

void WorldMapClientManager::SetupWorldMapCamera() {
  m_worldCamLoc.clear();
  ShowWorldMapLocation();
}
void WorldMapClientManager::ShowWorldMapLocation() {
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!camera) return;
  Ref<CameraLocation>& place = m_worldCamLoc[Display::IsUpright()];
  if (!place) {
    place = camera->CreateNewCameraLocation("worldMap", camera->WorldMapSettings());
    place->m_focalGroundPoint = Display::IsUpright() ? place->m_settings->m_uprightDefaultLocation : Vector3::Zero;
  }
  camera->ResetLocation(place);
}

void WorldMapClientManager::SetupRegionCamera() {
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!camera || !m_currentRegion) return;
  const int32_t region = m_currentRegion->Data()->m_templateID;
  Ref<CameraLocation>& place = m_regionCamLoc[region];
  if (!place) {
    place = camera->CreateNewCameraLocation("regionmap" + std::to_string(region), camera->RegionMapSettings());
  }
  if (const SceneObject* map = m_currentRegion->MapObject()) place->m_focalGroundPoint = map->Position();
  // In portrait orientation, move the map down. Otherwise, buttons at the side would cover the points at the top.
  if (Display::IsUpright()) place->m_focalGroundPoint += place->m_settings->m_uprightDefaultLocation;
  camera->ResetLocation(place);
}

void WorldMapClientManager::FitDisplay() {
  // The end of a guided move overwrites the region's camera location, so end it before the location changes.
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (m_state == WORLDMAP_STATE::OPEN_REGION && camera && camera->Mode() == CamMode::NormalGuided) {
    camera->ConcludeNormalGuided();
  }
  for (const auto& [region, place] : m_regionCamLoc) place->m_dist = place->m_settings->DefaultDistance();
  if (m_state == WORLDMAP_STATE::OPEN_WORLD) ShowWorldMapLocation();
  if (m_state == WORLDMAP_STATE::OPEN_REGION) SetupRegionCamera();
}

void WorldMapClientManager::ResetCamera() {
  const TownClientManager* town = TownClientManager::Instance();
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (camera && town && town->Renderer()) camera->ResetLocation(town->Renderer()->CameraLocation());
}

// --- State, battle results and weekly counter ---

RegionInstance* WorldMapClientManager::CurrentRegion() const {
  return m_currentRegion.Get();
}
WorldMap* WorldMapClientManager::WorldMapObject() const {
  return m_worldMapObject.Get();
}
TimedCounter* WorldMapClientManager::Counter() const {
  return m_counter.Get();
}

void WorldMapClientManager::HandlePOICompletion(int32_t a_starsAwarded, int64_t a_bestTime, int32_t a_poiID,
                                                bool a_victory) {
  if (m_currentRegion) m_currentRegion->HandlePOICompletion(a_starsAwarded, a_bestTime, a_poiID, a_victory);
}

void WorldMapClientManager::GetWeeklyCounter() {
  if (m_isRequestingCounter) return;
  m_isRequestingCounter = true;
  ServerActionManager::Options options;
  options.waitForActions = false;
  options.onFail = [self = Ref<Self>(this)] {
    if (self) self->m_isRequestingCounter = false;
  };
  ServerActionManager::SendVTSRequest(
      "WeeklyCounterLog/GetWeeklyCounter", {},
      [self = Ref<Self>(this)](const ServerActionManager::Response* a_response) {
        if (!self) return;
        self->m_isRequestingCounter = false;
        const auto counter = a_response ? a_response->Get<Ref<TimedCounter>>() : nullptr;
        if (!counter) return;
        self->m_counter = counter;
        const PlayerInstance* player = Current::Player();
        if (player && player->Map) player->Map->SetWeeklyFaction(counter);
      },
      std::move(options));
}

bool Screens::IsMapOpen() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  return map && map->MapIsOpen();
}

}  // namespace qorv
