// The part of BuildingRenderBehavior for selecting, moving and placing a building.
#include "client/buildings/BuildingClientMeshData.h"
#include "client/buildings/BuildingDataRenderController.h"
#include "client/buildings/BuildingDeploymentRenderer.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/ReleaseOrDestroy.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/camera/QorvSimCamera.h"
#include "client/combat/TintCurveBehaviour.h"
#include "client/input/InputManager.h"
#include "client/sound/AudioManager.h"
#include "client/start/ClientConstants.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/view/Drawn.h"
#include "engine/view/RayBox.h"
#include "engine/view/Rays.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/targets/TargetSelectCombatResultData.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/land/EnvironmentInstance.h"
#include "simulation/town/land/EnvironmentTemplate.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/TowerDataTemplate.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/flow/BuildingPanels.h"

namespace qorv {

static constexpr const char* c_selectClip = "ENV_BLD_Base_Select";
// Colours for valid and invalid places. They also differ in brightness, for players who cannot tell red from green.
static constexpr Color c_valid{0.32f, 0.85f, 0.2f, 1};
static constexpr Color c_invalid{0.5f, 0.03f, 0.07f, 1};

// Half the size of the footprint, in world units.
static Vector2 HalfSize(const BuildingTemplate& a_template) {
  const FixedVector2 offset = a_template.TileOffset() * TownClientManager::TILE_SIZE;
  return {offset.x.ToFloat(), offset.y.ToFloat()};
}
static void Mark(const Ref<Drawn>& a_renderer, bool a_isValid) {
  if (!a_renderer) return;
  Overrides look = a_renderer->GetOverrides();
  look.SetColor("_tintColor", a_isValid ? c_valid : c_invalid);
  look.SetNumber("_tintAmount", 1);
  a_renderer->SetOverrides(std::move(look));
}

// --- Selection ---

void BuildingRenderBehavior::OnSelectBuilding() {
  if (m_meshAnim) m_meshAnim->Play(c_selectClip);
  if (BuildingPanels* panels = Screens::Buildings(); panels && !m_isBeingMoved) {
    panels->ShowBuildingSelectedPanel();
    if (m_template) panels->ShowBuildingOverheadName(this, m_infoParentNode.Get());
  }
  SetRenderControllerSelected();
}
void BuildingRenderBehavior::OnDeselectBuilding() {
  SetRenderControllerUnselected();
  WallPlacementManager& walls = WallPlacementManager::Get();
  if (walls.Placing()) walls.ClearPreviewWalls();
}
void BuildingRenderBehavior::SetRenderControllerSelected() {
  if (BuildingDataRenderController) BuildingDataRenderController->OnBuildingSelected();
}
void BuildingRenderBehavior::SetRenderControllerUnselected() {
  if (BuildingDataRenderController) BuildingDataRenderController->OnBuildingUnselected();
}
void BuildingRenderBehavior::RenderControllerRefreshRangeIndicators() {
  if (BuildingDataRenderController) BuildingDataRenderController->RefreshAllRangeIndicators();
}

// --- Movement ---

void BuildingRenderBehavior::SelectForMoving(bool a_canMoveCamera) {
  if (InputManager* input = InputManager::Instance()) input->OnBuildingSelected(&Owner(), true);
  OnCreateBuilding(!a_canMoveCamera);
}
void BuildingRenderBehavior::OnCreateBuilding(bool a_blockCameraMove) {
  InitialPlacement = true;
  OnMoveBuilding();
  if (InputManager* input = InputManager::Instance()) input->OnBuildingInitialPlacement();
  if (QorvSimCamera* camera = QorvSimCamera::Instance(); camera && !a_blockCameraMove) {
    camera->MoveGameCameraToPosition(&Owner(), camera->FinalDistance(), 0.5f);
  }
}

void BuildingRenderBehavior::OnMoveBuilding() {
  if (m_instance->IsWall()) WallPlacementManager::Get().SetupPreviewWalls(Owner().Position(), true);
  m_tileCollider->SetEnabled(true);
  m_instance->CreateBiggerColliderObject();
  PrepareToMove();
  TownClientManager::RaiseBuildingMoveEvent();
  UIUtils::SetActive(m_groundTile, false);
  if (BuildingPanels* panels = Screens::Buildings()) {
    panels->ShowBuildingMovePanel(Owner().Position(), this, true);
    panels->ShowBuildingOverheadName(this, m_infoParentNode.Get());
  }
  if (m_meshAnim) m_meshAnim->Play(c_selectClip);
  if (AudioManager* audio = AudioManager::Instance()) audio->Play(this, "BLDG_Lift");
}

void BuildingRenderBehavior::PrepareToMove() {
  const CombatManager* combat = Current::Combat();
  if (combat && combat->InCombat()) return;
  if (TownInstance* town = Current::Town()) town->StopAllUnits();
  if (InputManager* input = InputManager::Instance()) input->ResetDragging();
  if (TownClientManager* town = TownClientManager::Instance()) town->LoadTownModificationPrefabs();
  AddMovementObjects();
  MoveBuilding(Owner().Position());
}

SceneObject* BuildingRenderBehavior::AddArrow() {
  const TownClientManager* town = TownClientManager::Instance();
  if (!town || !town->m_buildingMoveArrow) return nullptr;
  SceneObject* arrow = SceneObject::Clone(*town->m_buildingMoveArrow, &Owner());
  m_moveArrows.push_back(arrow);
  return arrow;
}

void BuildingRenderBehavior::AddMovementObjects() {
  m_isBeingMoved = true;
  InitializeMovementVisualState(c_valid);
  const WallPlacementManager& walls = WallPlacementManager::Get();
  if (m_moveArrows.empty() && !walls.MovingWallGroup() && !walls.Placing()) {
    static constexpr Vector2 c_offsets[]{{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
    const Vector2 half =
        HalfSize(*m_template) + Vector2(TownClientManager::c_halfTileSize, TownClientManager::c_halfTileSize);
    for (int i = 0; i < 4; ++i) {
      SceneObject* arrow = AddArrow();
      if (!arrow) continue;
      arrow->SetLocalPosition({half.x * c_offsets[i].x, m_instance->IsWall() ? -4.5f : 1.0f, half.y * c_offsets[i].y});
      arrow->SetLocalAngles({0, static_cast<float>(i) * 90 + 180, 0});
    }
  }
  SetRenderControllerSelected();
}
void BuildingRenderBehavior::RemoveMovementObjects() {
  ResetMovementVisualState();
  for (const Ref<SceneObject>& arrow : std::exchange(m_moveArrows, {})) Destroy(arrow);
  SetRenderControllerUnselected();
}

void BuildingRenderBehavior::InitializeMovementVisualState(Color a_color) {
  const bool isWall = m_instance->IsWall();
  if (m_meshRoot && !isWall) m_meshRoot->SetLocalPosition({0, c_moveRaiseHeight, 0});
  SetShadowVisibility(false);
  TownClientManager* town = TownClientManager::Instance();
  const EnvironmentInstance* land = town && town->Renderer() ? town->Renderer()->Environment() : nullptr;
  if (!land || !land->Template()) return;
  const int32_t width = m_template->Dimension.X;
  const auto take = [&](Ref<SceneObject>& a_piece, int32_t a_tid) {
    ReleaseOrDestroy(a_piece);
    a_piece = GameObjectPool::GetFromPool(a_tid);
    if (a_piece) a_piece->SetActive(true);
    return a_piece != nullptr;
  };
  const bool wasPlaced = m_instance->Data->m_isPlaced && !InitialPlacement;
  if (wasPlaced && take(m_plotHole, land->GetRandomPlotHoleTID(width))) {
    m_plotHole->SetPosition(Owner().Position());  // the hole stays at the old position
  }
  if (!isWall && m_meshRoot && take(m_plotShadow, land->GetRandomPlotShadowTID(width))) {
    m_plotShadow->SetParent(m_meshRoot.Get(), Keep::World);
    m_plotShadow->SetLocalPosition({0, -7.9f, 0});
  }
  int32_t ground = land->GetRandomPlotLandTID(width);
  if (dynamic_cast<const BuildingDataDefenseTower*>(m_instance->Data.Get())) {
    ground = land->Template()->PlotLandTowerTID;
    if (ground == 0 && land->Template()->PlotLandTIDs.size() > 1) ground = land->Template()->PlotLandTIDs[1];
  }
  if (m_meshRoot && take(m_plotGround, ground)) {
    m_plotGround->SetParent(m_meshRoot.Get(), Keep::World);
    m_plotGround->SetLocalPosition({});
  }
  if (!m_groundMarker) {
    m_groundMarker = town->CreateGroundMarker(Owner().Position() + GROUND_MARKER_OFFSET, HalfSize(*m_template) * 2,
                                              a_color, m_groundMarkerRenderer);
  }
  m_deploymentRenderer->InitializeZoneMarker(*m_template, Owner().Position());
}
void BuildingRenderBehavior::ResetMovementVisualState() {
  if (m_meshRoot) m_meshRoot->SetLocalPosition({0, 0.1f, 0});
  SetShadowVisibility(true);
  ReleaseOrDestroy(m_plotHole);
  ReleaseOrDestroy(m_plotGround);
  ReleaseOrDestroy(m_plotShadow);
  UIUtils::SetActive(m_groundTile, true);
  ReleaseOrDestroy(m_groundMarker);
  m_groundMarkerRenderer = nullptr;
  m_deploymentRenderer->CleanUpZoneMarker();
}
void BuildingRenderBehavior::SetShadowVisibility(bool a_visible) {
  if (m_baseMesh) m_baseMesh->SetShadowVisibility(a_visible);
}

// --- Position on the grid ---

Vector3 BuildingRenderBehavior::ClampOriginToGrid(Vector3 a_originPos) const {
  const GridData* grid = Current::Grid();
  if (!grid || !m_template) return a_originPos;
  const auto clamp = [](float a_value, FixedValue a_origin, FixedValue a_half) {
    const float reach = ((a_origin - a_half) * TownClientManager::TILE_SIZE).ToFloat();
    return std::max(-reach, std::min(a_value, reach));
  };
  const FixedVector2 half = m_template->TileOffset();
  return {clamp(a_originPos.x, FixedValue(grid->Origin().X), half.x), a_originPos.y,
          clamp(a_originPos.z, FixedValue(grid->Origin().Y), half.y)};
}

// Leaves a_record unchanged if there is no ground below the building.
void BuildingRenderBehavior::EvaluatePosition(BuildingPlacementEventData& a_record) const {
  const Vector2 half = HalfSize(*m_template);
  const Vector3 at = Owner().Position();
  const Ray down{{at.x - half.x, at.y + 1, at.z - half.y}, {0, -1, 0}};
  const GridData* grid = Current::Grid();
  if (!grid || !Rays::First(down, 1u << ClientConstants::LAYERMASK_TOWN, 100)) return;
  // The grid rounds down. Half a tile more results in the nearest tile.
  a_record.GridDetectionPosition = {down.origin.x + TownClientManager::c_halfTileSize, 0,
                                    down.origin.z + TownClientManager::c_halfTileSize};
  const Vector2 corner = grid->EvaluateNewBuildingPosition(a_record);
  a_record.GridDetectionPosition = {half.x + corner.x, a_record.NewPosition.y, half.y + corner.y};
}
BuildingPlacementEventData BuildingRenderBehavior::CheckPosition() {
  BuildingPlacementEventData record;
  record.Instance = m_instance;
  record.NewPosition = Owner().Position();
  EvaluatePosition(record);
  return record;
}

void BuildingRenderBehavior::MoveBuilding(Vector3 a_position) {
  BuildingPlacementEventData record;
  record.Instance = m_instance;
  record.NewPosition = ClampOriginToGrid({a_position.x, 0, a_position.z});
  Owner().SetPosition(record.NewPosition);
  EvaluatePosition(record);
  if (m_groundMarker) {
    if (record.IsHoveringAboveGrid) {
      m_groundMarker->SetPosition(record.GridDetectionPosition + GROUND_MARKER_OFFSET);
      Mark(m_groundMarkerRenderer, record.IsValidPosition);
      m_canStandHere = record.IsValidPosition;
    }
    UIUtils::SetActive(m_groundMarker, record.IsHoveringAboveGrid);
  }
  if (record.IsHoveringAboveGrid) m_deploymentRenderer->SetDeploymentPosition(record.GridDetectionPosition);
  m_deploymentRenderer->SetActive(record.IsHoveringAboveGrid);
  if (m_instance->IsWall()) {
    WallPlacementManager::Get().SetupPreviewWalls(record.GridDetectionPosition, record.IsValidPosition);
  }

  const auto* support = dynamic_cast<const BuildingDataTowerSupport*>(m_instance->Data.Get());
  BuildingInstance* main = support ? support->FindTower() : nullptr;
  if (!main || !dynamic_cast<const BuildingDataSatelliteTower*>(main->Data.Get())) return;
  DeselectShieldedBldgs(main);
  HighlightShieldedBldgs(m_instance.Get(),
                         GridData::WorldToGridCoordinatesFloorInt(record.NewPosition.x, record.NewPosition.z));
}
void BuildingRenderBehavior::MoveBuildingWithGroup(Vector3 a_position) {
  Owner().SetPosition(ClampOriginToGrid({a_position.x, 0, a_position.z}));
}
void BuildingRenderBehavior::SnapBuilding() {
  if (m_groundMarker) Owner().SetPosition(m_groundMarker->Position() - GROUND_MARKER_OFFSET);
}
void BuildingRenderBehavior::SetGroundMarker(bool a_isValid) {
  const Vector3 at = Owner().Position();
  const IntVector2 tile = GridData::WorldToGridCoordinatesFloorInt(at.x, at.z);
  const Vector3 middle = GridData::GridToWorldCoordinatesCentered(tile).ToVector();
  if (m_groundMarker) {
    m_groundMarker->SetActive(true);
    m_groundMarker->SetPosition(middle + GROUND_MARKER_OFFSET);
    Mark(m_groundMarkerRenderer, a_isValid);
    m_canStandHere = a_isValid;
  }
  m_deploymentRenderer->SetActive(true);
  m_deploymentRenderer->SetDeploymentPosition(middle);
}

// --- Walls ---

void BuildingRenderBehavior::AddGhostWallArrow(int32_t a_rot) {
  if (TownClientManager* town = TownClientManager::Instance()) town->LoadTownModificationPrefabs();
  m_moveArrows.clear();
  SceneObject* arrow = AddArrow();
  if (!arrow) return;
  const float side = a_rot % 2 != 0 ? 1.0f : -1.0f;
  arrow->SetLocalPosition({0, -4.5f, side * (HalfSize(*m_template).y + TownClientManager::c_halfTileSize)});
  arrow->SetLocalAngles({0, a_rot % 2 != 0 ? 180.0f : 0.0f, 0});
  arrow->Add<RayBox>();
  arrow->SetLayer(ClientConstants::LAYERMASK_BUILDING);
  arrow->SetTag(std::string(ClientConstants::TAG_BUILDING));
}
void BuildingRenderBehavior::FitGhostWallBox() {
  auto* box = m_moveArrows.empty() ? nullptr : m_moveArrows.front()->Get<RayBox>();
  if (!box) return;
  // The box covers the arrow and reaches back over the whole wall, so that a tap on either selects the wall. If there
  // is another building in the arrow's tile, the box covers only the wall. It is a little lower than the box of the
  // moved wall, which has priority where the two overlap.
  const Vector3 arrow = box->Owner().Position();
  const IntVector2 tile = GridData::WorldToGridCoordinatesFloorInt(arrow.x, arrow.z);
  const auto* other = As<BuildingTileOccupant>(Current::Grid()->GetOccupant(tile));
  const bool isFree = !other || other->BuildingInstance()->View().IsBeingMoved();
  const float front = isFree ? 7.5f : -TownClientManager::c_halfTileSize;
  const float back = HalfSize(*m_template).y * 2 + TownClientManager::c_halfTileSize;
  box->SetCenter({0, 6.4f, (back - front) / 2});
  box->SetSize({15, 7.8f, back + front});
}
void BuildingRenderBehavior::AddMovementArrowWallGroup(Vector2 a_dir, int32_t a_rot, bool a_centered) {
  SceneObject* arrow = AddArrow();
  if (!arrow) return;
  Vector2 shift;
  if (!a_centered) (a_rot % 2 != 0 ? shift.y : shift.x) = -TownClientManager::c_halfTileSize;
  const Vector2 reach =
      HalfSize(*m_template) + Vector2(TownClientManager::c_halfTileSize, TownClientManager::c_halfTileSize);
  arrow->SetPosition(arrow->Position() + Vector3(reach.x * a_dir.x + shift.x, -4.5f, reach.y * a_dir.y + shift.y));
  arrow->SetAngles({0, static_cast<float>(a_rot) * 90, 0});
}
void BuildingRenderBehavior::OnCreateGhostWall() {
  UIUtils::SetActive(m_groundTile, false);
  UIUtils::SetEnabled(m_buildingCollider, false);
  UIUtils::SetEnabled(m_tileCollider, false);
  const TownClientManager* town = TownClientManager::Instance();
  auto* drawn = Owner().GetInChildren<Drawn>();
  if (town && !town->GhostWallShader.empty() && drawn && drawn->OwnMaterial()) {
    drawn->OwnMaterial()->SetShader(town->GhostWallShader);
  }
  Start(BlinkCR());
}
Routine BuildingRenderBehavior::BlinkCR() {
  co_await EndOfFrame();
  StartTintCurve(PreviewTintCurve, -1);
}

// --- Placement ---

void BuildingRenderBehavior::OnPlaceBuilding() {
  InputManager* input = InputManager::Instance();
  try {
    RemoveMovementObjects();
    m_tileCollider->SetEnabled(false);
    if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->PlayAnim(QorvSimCamera::CamAnim::Shake);
    m_instance->HideBiggerColliderObject();
    UIUtils::SetActive(m_groundTile, true);
    ShowPlacementEffect();
    m_isBeingMoved = InitialPlacement = false;
    if (input) input->m_buildingMultipleTemplate = nullptr;
    WallPlacementManager& walls = WallPlacementManager::Get();
    if (m_instance->IsWall()) {
      if (m_instance->Tile) walls.WallPlaced(m_instance->Tile->GridPos);
    } else {
      walls.ClearWallQueue();
    }
  } catch (const std::exception& error) {
    // Deselect the building even after an error. Otherwise no other building could be selected.
    log::Final(SubSys.Error() + "Placing a building failed halfway: " + LogText(error));
  }
  if (input) input->DeselectCurrentObject();
  UIUtils::SetActive(m_groundTile, m_tileIsVisible);

  const GameInstance* game = Current::Game();
  if (!qorv::BuildingDataRenderController::AlwaysShowRanges || !game || !game->PlayerTown) return;
  const TownData& town = *game->PlayerTown->Data;
  for (const int32_t tower : *town.m_towerSlots) {
    if (tower < 1) continue;
    for (const Ref<BuildingTileOccupant>& copy : town.Grid->FindTowerCopies(tower)) {
      if (copy->BuildingInstance() != m_instance.Get()) HighlightShieldedBldgs(copy->BuildingInstance(), std::nullopt);
    }
  }
}
void BuildingRenderBehavior::ShowPlacementEffect() {
  Destroy(m_dustFX);
  const TownClientManager* town = TownClientManager::Instance();
  m_dustFX = town ? CreateInstanceFromPrefabArray(town->m_buildingPlacement, m_template->Dimension.X) : nullptr;
  if (!m_dustFX) return;
  m_dustFX->SetParent(&Owner(), Keep::World);
  m_dustFX->SetLocalPosition({});
  ChooseSound(*m_dustFX, "BLDG_Wall");
  Destroy(m_dustFX.Get(), 5);
}
void BuildingRenderBehavior::ConcludeMoveCanceled() {
  if (InputManager* input = InputManager::Instance()) input->m_buildingMultipleTemplate = nullptr;
  RemoveMovementObjects();
}

// --- Buildings covered by the shield of a satellite tower ---

void BuildingRenderBehavior::HighlightShieldedBldgs(BuildingInstance* a_building, std::optional<IntVector2> a_newPos) {
  const GridData* grid = Current::Grid();
  if (!a_building || !grid) return;
  BuildingData* data = a_building->Data.Get();
  if (const auto* support = dynamic_cast<const BuildingDataTowerSupport*>(data)) {
    const BuildingInstance* main = support->FindTower();
    data = main ? main->Data.Get() : nullptr;
  }
  auto* satellite = dynamic_cast<BuildingDataSatelliteTower*>(data);
  if (!satellite || !satellite->DataTemplate()) return;

  TargetSelectCombatResultData::TargetList satellites;
  std::vector<IntVector2> tiles;
  for (const Ref<BuildingInstance>& node : satellite->GetSatelliteTowers()) {
    satellites.push_back(node);
    const bool isMoved = a_newPos && node->Data->m_buildingId == a_building->Data->m_buildingId;
    tiles.push_back(isMoved ? *a_newPos : node->Tile ? node->Tile->GridPos : node->Data->GridPos());
  }
  for (const Ref<CombatEffectLevelData>& effect : satellite->DataTemplate()->ScoutingEffectData) {
    const Ref<CombatEffectLevelResults> results = effect ? effect->GetResults(1) : nullptr;
    const TargetSelectCombatResultData* select = results ? results->TargetSelectResults().Get() : nullptr;
    if (!select) continue;
    if (select->SelectType() != CombatTargetSelectType::SatelliteRadiusGrid) break;
    TargetSelectCombatResultData::TargetList targets;
    for (const Ref<BuildingTileOccupant>& building : grid->GetBuildings(false)) {
      targets.push_back(building->BuildingInstance());
    }
    select->RemoveUncovered(tiles, satellites, targets);
    for (const Ref<TargetableInstance>& target : targets) {
      if (BuildingRenderBehavior* view = Of(As<BuildingInstance>(target.Get()))) view->OnShieldApplied();
    }
  }
}
void BuildingRenderBehavior::DeselectShieldedBldgs(BuildingInstance* a_building) {
  const GridData* grid = Current::Grid();
  if (!a_building || !grid) return;
  for (const Ref<BuildingTileOccupant>& building : grid->GetBuildings(false)) {
    if (BuildingRenderBehavior* view = Of(building->BuildingInstance())) view->OnShieldRemoved();
  }
}

}  // namespace qorv
