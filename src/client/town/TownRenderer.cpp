#include "client/town/TownRenderer.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/camera/QorvSimCamera.h"
#include "client/start/QorvSimClient.h"
#include "client/town/AreaDrawerComponent.h"
#include "client/town/EnvironmentMesh.h"
#include "client/town/EnvironmentTileGridBehaviour.h"
#include "client/town/OwnersColors.h"
#include "client/town/TownClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/view/Drawn.h"
#include "engine/view/Mesh.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "platform/pools/GameObjectPool.h"
#include "platform/pools/PrefillHelper.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/combat/deployment/DeploymentZone.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/land/EnvironmentInstance.h"
#include "simulation/town/land/EnvironmentManager.h"
#include "simulation/town/land/EnvironmentTemplate.h"
#include "simulation/town/land/TowerDeploymentArea.h"
#include "simulation/units/UnitInstancePool.h"
#include "simulation/world/MapPOIData.h"
#include "tutorial/TutorialManager.h"
#include "ui/flow/StartProgress.h"

namespace qorv {

QORV_DESCRIBE(TownRenderer) {}

LogSubSystem& TownRenderer::SubSys = LogSubSystem::Create("TownRenderer", LogLevel::All);

static constexpr const char* c_spawnRoutine = "SpawnTownCR";

static TownMode Mode() {
  return TownClientManager::HasInstance() ? TownClientManager::Instance()->TownMode() : TownMode::Home;
}

TownRenderer::TownRenderer(Ref<TownInstance> a_town) {
  SetTown(std::move(a_town));
}
TownRenderer::~TownRenderer() = default;

EnvironmentInstance* TownRenderer::Environment() const {
  return m_environment.Get();
}
CameraLocation* TownRenderer::CameraLocation() const {
  return m_camLoc.Get();
}

// --- Town ---

static Ref<CameraLocation> NewLocation(std::string a_name) {
  QorvSimCamera* camera = QorvSimCamera::Instance();
  return camera ? camera->CreateNewCameraLocation(std::move(a_name), nullptr) : New<CameraLocation>();
}

static Vector3 MiddleOfStarBuildings(const TownInstance& a_town) {
  Vector3 sum;
  for (const Ref<BuildingInstance>& building : a_town.PlayerStarBuildings) {
    sum += building->Template()->GetBuildingPositionForTilePosition(building->Data->GridPos()).ToVector();
  }
  const size_t count = a_town.PlayerStarBuildings.size();
  return count > 0 ? sum * (1.0f / static_cast<float>(count)) : sum;
}

void TownRenderer::SetTown(Ref<TownInstance> a_town) {
  m_town = std::move(a_town);
  m_camLoc = NewLocation(Value(Mode()).ToText());
  const CameraSettings* settings = m_camLoc->m_settings.Get();
  if (!settings) return;
  if (Mode() == TownMode::SupplyRun) {
    const TownData& data = *m_town->Data;
    const bool hasOwn = data.CamStartingDist > 0;
    m_camLoc->m_dist = hasOwn ? data.CamStartingDist : settings->m_PVEInitialDistance;
    m_camLoc->m_focalGroundPoint =
        hasOwn ? data.CamStartingFocalPoint.ToVector() : settings->m_PVEInitialFocusGroundPoint;
  } else if (Mode() == TownMode::PvP) {
    m_camLoc->m_focalGroundPoint = MiddleOfStarBuildings(*m_town) + settings->m_PVPFocusPointOffset;
    m_camLoc->m_dist = settings->m_PVPInitialDistance;
  } else {
    return;
  }
  // The zoom into the town ends at the default distance of the settings, so use a copy with the distance of this town.
  const auto own = New<CameraSettings>(*settings);
  own->m_defaultDistance = own->m_iPhoneXDefaultDistance = own->m_uprightDefaultDistance = m_camLoc->m_dist;
  m_camLoc->m_settings = own;
}

void TownRenderer::ResetCameraToDefaults() {
  m_camLoc = NewLocation(m_camLoc->m_debugName);
}

// Returns true if the town belongs to a periodic point of interest. The landscape then shows the meteor that has hit
// it.
static bool NeedsMeteorOutskirts() {
  const GameInstance& game = *Current::Game();
  const MapPOIData* point = game.Combat ? game.Combat->LastMapPOIData() : nullptr;
  return point && point->Template() && Mode() == TownMode::SupplyRun && game.Player &&
         game.Player->IsActivePeriodicPOI(*point->Template());
}

// Resets the road tiles, because their pieces were destroyed.
static void ResetRoadShapes(const GridData& a_grid) {
  for (const Ref<RoadTileOccupant>& road : a_grid.GetRoads()) road->Destroy();
  for (const Ref<WallTileOccupant>& wall : a_grid.GetWalls()) {
    const auto* gate = As<GateTileOccupant>(wall.Get());
    if (gate && gate->RoadTile()) gate->RoadTile()->Destroy();
  }
}

void TownRenderer::SpawnTown(std::function<void()> a_complete) {
  const bool needsMeteor = NeedsMeteorOutskirts();
  if (m_environment && m_environment->EnvType() == m_town->Data->Environment) {
    PostEnvironmentLoadSpawnTown(needsMeteor, a_complete);
    return;
  }
  if (m_environment) {
    DespawnOutskirts();
    DestroyShapeRenderInfos();
    ResetRoadShapes(*m_town->Data->Grid);
  }
  Runnable::Run(SpawnTownCR(this, std::move(a_complete), needsMeteor), c_spawnRoutine);
}

Routine TownRenderer::SpawnTownCR(Ref<TownRenderer> a_self, std::function<void()> a_complete,
                                  bool a_needsMeteorOutskirts) {
  a_self->LoadEnvironmentAsync(a_self->m_town->Data->Environment, a_needsMeteorOutskirts);
  co_await While([&] { return a_self->m_environment && !a_self->m_environment->IsLoaded(); });
  a_self->PostEnvironmentLoadSpawnTown(a_needsMeteorOutskirts, a_complete);
}

void TownRenderer::LoadEnvironmentAsync(Enums::ENVITYPE a_type, bool a_needsMeteorOutskirts) {
  const Ref<EnvironmentTemplate> found = EnvironmentManager::Get().FindEnvironmentTemplate(a_type);
  if (!found) return;
  m_deploymentZoneTID = found->DeploymentZoneTID;
  m_townEditDeploymentZoneTID = found->TownEditDeploymentZoneTID;
  m_environment = New<EnvironmentInstance>(a_type, found, a_needsMeteorOutskirts);
  m_environment->CacheAssetsAsync();
}

static void ShowEnemyTownHalls(const TownInstance& a_town) {
  if (IsPlayersTown(a_town)) return;
  for (const Ref<BuildingInstance>& building : a_town.PlayerStarBuildings) {
    if (building) building->ChangeEnemyTownHall();
  }
}

void TownRenderer::PostEnvironmentLoadSpawnTown(bool a_needsMeteorOutskirts, const std::function<void()>& a_complete) {
  const GameInstance& game = *Current::Game();
  const TownData& data = *m_town->Data;
  m_visible = true;
  if (m_environment && a_needsMeteorOutskirts != m_environment->NeedsMeteorOutskirts()) {
    m_environment->ChangeOutskirts(data.Environment, a_needsMeteorOutskirts);
    GameObjectPool::ReleaseToPool(m_outskirts.Get());
    m_outskirts = nullptr;
  }
  SpawnOutskirts();

  if (!TownObject) TownObject = AssetCacher::Get().InstantiateSceneObject(GROUND_TID);
  const float shorter = static_cast<float>(std::min(data.Rows(), data.Columns())) / BASE_TOWN_WIDTH;
  if (TownObject) {
    TownObject->SetLocalScale({static_cast<float>(data.Rows()) / BASE_TOWN_HEIGHT, shorter,
                               static_cast<float>(data.Columns()) / BASE_TOWN_WIDTH});
  }
  m_camLoc->m_distanceScale = shorter;

  data.Grid->CreateMeshes();
  if (Mode() == TownMode::Home) m_town->RefreshActiveCitizens(false);
  m_town->ResetDeploymentZones();
  const bool isOwn = m_town == game.PlayerTown;
  if (!isOwn) ShowDeploymentZones();
  SetTileGridActive(!isOwn, false);
  ShowEnemyTownHalls(*m_town);

  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ResetLocation(m_camLoc);
  QorvSimClient& client = QorvSimClient::Get();
  client.ProcessAnyDeepLinks();
  if (TutorialManager::HasInstance() && !TutorialManager::Instance()->CompletedTutorials().empty()) {
    StartProgress::Clear(false);
  } else {
    client.ReadyToShow = true;
  }
  CreateShapeMeshes();
  if (a_complete) a_complete();
}

void TownRenderer::DespawnTown() {
  m_town->RemoveAllUnits();
  HideDeploymentZones(false);
  m_town->Data->Grid->DestroyMeshes();
  DestroyShapeRenderInfos();
  m_envMeshCache.clear();
  m_visible = false;
  UnitInstancePool::ResetAndClearPool();
}

void TownRenderer::DestroyAll() {
  Runnable::Cancel(c_spawnRoutine);
  DespawnOutskirts();
  DestroyShapeRenderInfos();
  HideBuildingPlacementGrid();
  HideDeploymentZones(false);
  HideTowerDeploymentZones(false);
}

void TownRenderer::SetVisible(bool a_visible) {
  m_visible = a_visible;
  if (!a_visible) HideBuildingPlacementGrid();
  if (TownClientManager::HasInstance() && TownClientManager::Instance()->IsLoadingTown()) return;
  SetOutskirtsActive(m_visible);
  if (m_deploymentZonesDrawer) m_deploymentZonesDrawer->Owner().SetActive(m_visible);
}

// --- Landscape ---

void TownRenderer::SpawnOutskirts() {
  if (!m_environment) return;
  if (!m_outskirts) {
    m_outskirts = GameObjectPool::GetFromPool(m_environment->OutskirtTID());
    SetOutskirtsActive(true);
  }
  if (!m_tileGrid) {
    m_tileGrid = AssetCacher::Get().InstantiateSceneObject(m_environment->Template()->TileGridTID);
    if (m_tileGrid) {
      m_tileGrid->SetActive(true);
      m_tileGridRenderer = m_tileGrid->Get<EnvironmentTileGridBehaviour>();
      m_tileGridScale = m_tileGrid->LocalScale();
    }
  }
  const auto rows = static_cast<float>(m_town->Data->Rows());
  const auto columns = static_cast<float>(m_town->Data->Columns());
  const Vector3 scale(columns / BASE_TOWN_WIDTH, std::max(rows, columns) / BASE_TOWN_WIDTH, rows / BASE_TOWN_HEIGHT);
  if (m_outskirts) m_outskirts->SetLocalScale(scale);
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->SetSkyboxScale(scale);
  if (m_tileGrid) m_tileGrid->SetLocalScale(Scale(m_tileGridScale, scale));
}

void TownRenderer::DespawnOutskirts() {
  Destroy(m_tileGrid);
  m_tileGrid = nullptr;
  m_tileGridRenderer = nullptr;
  GameObjectPool::ReleaseToPool(m_outskirts.Get());
  m_outskirts = nullptr;
}

void TownRenderer::SetOutskirtsActive(bool a_active) {
  if (m_outskirts) m_outskirts->SetActive(a_active);
  if (TownObject) TownObject->SetActive(a_active);
}
void TownRenderer::CSRToggleOutSkirtsRendering() {
  if (m_outskirts) m_outskirts->SetActive(!m_outskirts->Active());
}

void TownRenderer::SetTileGridActive(bool a_active, bool a_fade) {
  if (!m_tileGridRenderer) return;
  if (a_active) {
    a_fade ? m_tileGridRenderer->FadeIn(*m_town->Data) : m_tileGridRenderer->Show(*m_town->Data);
  } else {
    a_fade ? m_tileGridRenderer->FadeOut() : m_tileGridRenderer->Hide();
  }
}

// --- Grid for placing buildings ---

void TownRenderer::ShowBuildingPlacementGrid(bool a_excludeDeploymentZones) {
  if (!m_buildingPlacementGrid) {
    PrefillHelper::CacheAndPrefill(GRID_QUAD_TID, 1);
    m_buildingPlacementGrid = GameObjectPool::GetFromPool(GRID_QUAD_TID);
  }
  if (m_buildingPlacementGrid) m_buildingPlacementGrid->SetActive(true);
  const int32_t border = a_excludeDeploymentZones ? 2 * DeploymentZone::DefaultDepth : 0;
  ResizeBuildingPlacementGrid(m_town->Data->Columns() - border, m_town->Data->Rows() - border);
}

void TownRenderer::ResizeBuildingPlacementGrid(int32_t tileWidthCount, int32_t tileHeightCount) {
  if (!m_buildingPlacementGrid) return;
  const Vector2 tiles(static_cast<float>(tileWidthCount), static_cast<float>(tileHeightCount));
  m_buildingPlacementGrid->SetLocalScale(Vector3(tiles * TownClientManager::c_tileSize, 1));
  for (Drawn* drawn : m_buildingPlacementGrid->GetAllInChildren<Drawn>(true)) {
    if (const Ref<Material>& material = drawn->OwnMaterial()) {
      material->SetTextureScale(Material::c_mainTexture, tiles);
    }
  }
}

void TownRenderer::HideBuildingPlacementGrid() {
  GameObjectPool::ReleaseToPool(m_buildingPlacementGrid.Get());
  m_buildingPlacementGrid = nullptr;
}
bool TownRenderer::IsGridVisible() const {
  return m_buildingPlacementGrid && m_buildingPlacementGrid->Active();
}

// --- Deployment zones ---

static AreaDrawerComponent* NewDrawer(int32_t a_tid) {
  if (a_tid <= 0) return nullptr;
  const Ref<SceneObject> zones = AssetCacher::Get().CacheAsset(a_tid);
  return zones ? SceneObject::Clone(*zones)->Get<AreaDrawerComponent>() : nullptr;
}

// Sets a_drawer to null immediately, so that new zones can be shown while the old ones fade out.
static void HideDrawer(Ref<AreaDrawerComponent>& a_drawer, bool a_fadeOut) {
  const Ref<AreaDrawerComponent> drawer = std::exchange(a_drawer, nullptr);
  if (!drawer) return;
  const Ref<SceneObject> object = &drawer->Owner();
  if (a_fadeOut) {
    drawer->StartFadeArea([object] { Destroy(object); });
  } else {
    Destroy(object);
  }
}

static Rectangle OneTile(int32_t a_x, int32_t a_y) {
  return {IntVector2(a_x, a_y), IntVector2(a_x, a_y)};
}

void TownRenderer::ShowDeploymentZones() {
  if (m_deploymentZonesDrawer) return;
  m_deploymentZonesDrawer = NewDrawer(m_deploymentZoneTID);
  if (!m_deploymentZonesDrawer) return;
  const DeploymentGrid& grid = *m_town->DeploymentGrid;
  for (int32_t x = grid.GridMin().X; x <= grid.GridMax().X; ++x) {
    for (int32_t y = grid.GridMin().Y; y <= grid.GridMax().Y; ++y) {
      const DeploymentType type = grid.GetDeploymentType(x, y);
      if (type == DeploymentType::Invalid) continue;
      m_deploymentZonesDrawer->AddArea(OneTile(x, y),
                                       type == DeploymentType::Suppressible && m_town->DeploymentZonesSuppressed);
    }
  }
  m_deploymentZonesDrawer->Refresh();
}

void TownRenderer::ShowTowerDeploymentZones() {
  if (m_towerZoneDrawer) return;
  m_towerZoneDrawer = NewDrawer(TOWERDEPLOY_ZONE_TID);
  if (!m_towerZoneDrawer) return;
  const auto& areas = m_town->m_towerDeployAreas;
  for (auto area = areas.rbegin(); area != areas.rend(); ++area) {
    for (IntVector2 tile : (*area)->m_tiles) m_towerZoneDrawer->AddArea(OneTile(tile.X, tile.Y), false);
  }
  m_towerZoneDrawer->Refresh();
}

void TownRenderer::HideDeploymentZones(bool a_fadeOut) {
  HideDrawer(m_deploymentZonesDrawer, a_fadeOut);
}
void TownRenderer::HideTowerDeploymentZones(bool a_fadeOut) {
  HideDrawer(m_towerZoneDrawer, a_fadeOut);
}
bool TownRenderer::DeploymentZonesVisible() const {
  return m_deploymentZonesDrawer != nullptr;
}
void TownRenderer::PulseDeploymentZonesIfVisible(const Ref<AreaDrawerPulseData>& a_pulseData) {
  if (m_deploymentZonesDrawer) m_deploymentZonesDrawer->StartPulseArea(a_pulseData);
}
void TownRenderer::PulseTowerDeploymentAreas(const Ref<AreaDrawerPulseData>& a_pulseData) {
  if (m_towerZoneDrawer) m_towerZoneDrawer->StartPulseArea(a_pulseData);
}

SceneObject* TownRenderer::CreateTownEditDeploymentZoneObject(Ref<AreaDrawerComponent>& a_outAreaDrawer) {
  a_outAreaDrawer = NewDrawer(m_townEditDeploymentZoneTID);
  return a_outAreaDrawer ? &a_outAreaDrawer->Owner() : nullptr;
}

}  // namespace qorv
