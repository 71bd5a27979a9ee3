// Part of InputManager: selecting and dragging buildings and walls in the town, and tapping objects of the world map.
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/PlacementManager.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/input/InputManager.h"
#include "client/start/ClientConstants.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "client/world/POINode.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/view/Rays.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadBuilder.h"
#include "simulation/town/grid/WallTileOccupant.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "ui/base/Screens.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/FightScreens.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

static constexpr float c_dragPush = 0.1f;  // speed of the camera while an object is dragged near the edge of the screen

static WallPlacementManager* Walls() {
  return WallPlacementManager::HasInstance() ? WallPlacementManager::Instance() : nullptr;
}
static bool MovesWallGroup() {
  return Walls() && Walls()->MovingWallGroup();
}

// --- Selected object ---

BuildingRenderBehavior* InputManager::GetSelectedObjectBuildingClientData() const {
  return m_selectedBuildingRenderBehavior.Get();
}

void InputManager::SetSelectedObject(SceneObject* a_obj) {
  if (m_selectedObject == a_obj) return;
  if (m_selectedBuildingRenderBehavior) m_selectedBuildingRenderBehavior->OnDeselectBuilding();
  m_selectedObject = a_obj;
  m_selectedBuildingRenderBehavior = a_obj ? a_obj->Get<BuildingRenderBehavior>() : nullptr;
}

BuildingInstance* InputManager::GetBuildingInstance(const SceneObject* a_obj) {
  const BuildingRenderBehavior* view = a_obj ? a_obj->Get<BuildingRenderBehavior>() : nullptr;
  return view ? view->Instance() : nullptr;
}

void InputManager::DeselectCurrentObject() {
  if (!m_selectedObject) return;
  if (m_selectedObject->Tag() == ClientConstants::TAG_BUILDING) {
    OnBuildingDeselected(m_selectedObject.Get());
  } else {
    SetSelectedObject(nullptr);
  }
}

void InputManager::OnBuildingSelected(SceneObject* a_obj, bool a_isNewBuilding) {
  if (m_selectedObject && m_selectedObject != a_obj) {
    if (a_isNewBuilding && a_obj) return HandleInterruptedBuildingPlacement(a_obj, a_obj->Position());
    OnBuildingDeselected(m_selectedObject.Get());
  }
  const GameInstance* game = Current::Game();
  const bool isOver = game && game->Combat && game->Combat->CurrentStage == CombatManager::Stage::PostCombat;
  BuildingInstance* building = GetBuildingInstance(a_obj);
  if (!building || isOver) return;
  if (InMoveMode && Current::Town()->DeploymentGrid) {
    Current::Town()->DeploymentGrid->RemoveDeploymentZoneForBuilding(*building);
  }
  RefreshDeploymentZones();
  SetSelectedObject(a_obj);
  m_selectedBuildingRenderBehavior->OnSelectBuilding();
  BuildingSelected.Raise();
}

void InputManager::OnBuildingDeselected(SceneObject* a_obj) {
  if (MovesWallGroup()) Walls()->DeselectWalls();
  BuildingRenderBehavior* view = a_obj ? a_obj->Get<BuildingRenderBehavior>() : nullptr;
  if (!m_selectedObject || !view) return;
  // Null if RoadBuilder has replaced it with a gate, which has its own view.
  BuildingInstance* building = view->Instance();
  if (building && view->IsBeingMoved()) return;
  if (building && InMoveMode && Current::Town()->DeploymentGrid) {
    Current::Town()->DeploymentGrid->AddDeploymentZoneForBuilding(*building);
  }
  RefreshDeploymentZones();
  if (BuildingPanels* panels = Screens::Buildings()) {
    panels->HideBuildingSelectedPanel();
    panels->HideBuildingOverheadName(true);
  }
  if (building && building->Data->StarBuilding()) view->ShowHealthbar();
  SetSelectedObject(nullptr);
}

void InputManager::RefreshDeploymentZones() {
  TownRenderer* renderer = TownClientManager::HasInstance() ? TownClientManager::Instance()->Renderer() : nullptr;
  if (!renderer || !renderer->DeploymentZonesVisible()) return;
  renderer->HideDeploymentZones(false);
  renderer->ShowDeploymentZones();
}

// --- Moving a building ---

void InputManager::OnBuildingMoving(SceneObject* /*a_obj*/) {
  if (!m_selectedBuildingRenderBehavior) return;
  if (MovesWallGroup()) return Walls()->BeginMoveWallGroup();  // move the whole selected row
  m_selectedBuildingRenderBehavior->OnMoveBuilding();
  if (BuildingPanels* panels = Screens::Buildings()) panels->HideBuildingSelectedPanel();
  BuildingMoving.Raise();
  m_movingBuilding = true;
}

void InputManager::OnBuildingMovingSwap(BuildingRenderBehavior* a_brb) {
  SetSelectedObject(&a_brb->Owner());
  OnBuildingMoving(&a_brb->Owner());
}

void InputManager::OnBuildingInitialPlacement() {
  m_movingBuilding = true;
  ResetDragging();
  ResetMouseDownPos();
}

void InputManager::OnBuildingMoveCancel(SceneObject* /*a_obj*/) {
  m_movingBuilding = false;
  if (m_selectedObject) BuildingPlaced.Raise();
}

void InputManager::CountMovedBuilding(const BuildingRenderBehavior& a_building) {
  const GameInstance* game = Current::Game();
  if (!a_building.Instance() || !game || !game->Player || !game->Player->Data->Analytics) return;
  AnalyticsData& counts = *game->Player->Data->Analytics;
  const BuildingData& data = *a_building.Instance()->Data;
  if (data.IsFodder() || a_building.Template()->m_WallType != WallType::NotAWall) {
    ++counts.m_fodderChanges;
  } else if (data.Type().Is(BuildingDataDefenseTower::StaticType())) {
    ++counts.m_towerChanges;
  }
}

void InputManager::BuildingRemoved() {
  if (m_selectedBuildingRenderBehavior) CountMovedBuilding(*m_selectedBuildingRenderBehavior);
}

void InputManager::OnBuildingPlaced() {
  m_movingBuilding = false;
  Ref<BuildingRenderBehavior> placed = m_selectedBuildingRenderBehavior;
  if (!placed) return;
  CountMovedBuilding(*placed);
  DeselectCurrentObject();
  BuildingPlaced.Raise();
  const BuildingInstance* building = placed->Instance();
  if (!MovesWallGroup() && building && building->Tile) {
    const IntVector2 tile = building->Tile->GridPos;
    const bool isWall = building->IsWall();
    if (isWall) {
      placed->RemoveMovementObjects();
      placed->OnDeselectBuilding();
    }
    TownInstance& town = *Current::PlayerTown();
    RoadBuilder(town).Build();
    // RoadBuilder may have replaced the wall with another piece or a gate.
    const auto* occupant = isWall ? dynamic_cast<BuildingTileOccupant*>(town.Data->Grid->GetOccupant(tile)) : nullptr;
    if (occupant && occupant->BuildingInstance()) placed = BuildingRenderBehavior::Of(occupant->BuildingInstance());
  }
  if (placed) placed->OnPlaceBuilding();
}

bool InputManager::IsInDragMode(const SceneObject* a_go) const {
  if (!m_selectedBuildingRenderBehavior || !a_go) return false;
  const bool isSelected = m_selectedObject == a_go || (Walls() && Walls()->IsPartOfWallGroup(a_go));
  return isSelected && m_selectedBuildingRenderBehavior->IsBeingMoved();
}

bool InputManager::BuildingDragged(Vector3 a_pos) {
  if (!m_selectedBuildingRenderBehavior || !m_selectedBuildingRenderBehavior->IsBeingMoved()) return false;
  m_selectedBuildingRenderBehavior->MoveBuilding(a_pos);
  if (BuildingPanels* panels = Screens::Buildings())
    panels->MoveBuildingMovePanel(a_pos, m_selectedBuildingRenderBehavior.Get());
  return true;
}

void InputManager::BuildingDragStopped() {
  if (!m_selectedBuildingRenderBehavior || !m_selectedBuildingRenderBehavior->IsBeingMoved()) return;
  if (MovesWallGroup()) {
    Walls()->ResetWallGroupDrag();
  } else {
    m_selectedBuildingRenderBehavior->SnapBuilding();
  }
}

// Returns how far the finger has moved on the ground since the drag started.
Vector3 InputManager::GroundMoved(Vector2 a_pos) {
  const Vector3 ground = MousePositionToGroundPosition(a_pos);
  if (!m_MouseDragPos) m_MouseDragPos = ground;
  return ground - *m_MouseDragPos;
}

void InputManager::DragBuilding(Vector2 a_pos) {
  const Vector3 moved = GroundMoved(a_pos);
  if (!m_buildingPrevPos) m_buildingPrevPos = DraggedObject->Position();
  const Vector3 target = *m_buildingPrevPos + moved;
  if (MovesWallGroup()) {
    Walls()->WallGroupDragged(moved);
  } else {
    BuildingDragged(target);
  }
  PushCamera(a_pos, target, c_dragPush);
  m_hasBeenDragging = true;
}

void InputManager::DragGhostWall(Vector2 a_pos) {
  const Vector3 moved = GroundMoved(a_pos);
  if (!m_buildingPrevPos) m_buildingPrevPos = DraggedObject->Position();
  WallPlacementManager::Get().UpdateWallDrag(*m_buildingPrevPos + moved);
  m_hasBeenDragging = true;
}

void InputManager::DragWallLine(Vector2 a_pos) {
  const Vector3 moved = GroundMoved(a_pos);
  if (!m_buildingPrevPos) m_buildingPrevPos = MousePositionToGroundPosition(a_pos);
  const Vector3 target = *m_buildingPrevPos + moved;
  WallPlacementManager::Get().UpdateWallDrag(target);
  PushCamera(a_pos, target, c_dragPush);
  m_hasBeenDragging = true;
}

void InputManager::HandleInterruptedBuildingPlacement(SceneObject* a_obj, Vector3 a_pos) {
  BuildingInstance* building = GetBuildingInstance(a_obj);
  if (!building) return;
  const BuildingInstance* moved =
      m_selectedBuildingRenderBehavior ? m_selectedBuildingRenderBehavior->Instance() : nullptr;
  GridData& grid = *Current::Town()->Data->Grid;
  if (building == moved) {
    // The tap hit the moved building itself, so use the building below it.
    const IntVector2 tile = GridData::WorldToGridCoordinatesFloorInt(a_pos.x, a_pos.z);
    const auto* occupant = dynamic_cast<BuildingTileOccupant*>(grid.GetOccupant(tile));
    building = occupant ? occupant->BuildingInstance() : nullptr;
    if (!building || building == moved) return;
  }
  const Ref<BuildingInstance> wanted = building;
  if (!BuildingRenderBehavior::Of(wanted.Get()) || !wanted->Tile) return;
  const BuildingClass kind = wanted->Template()->BuildingClass();
  const IntVector2 tile = wanted->Tile->GridPos;
  PlacementManager::Get().HandleBuildingSwap();
  BuildingRenderBehavior* view = BuildingRenderBehavior::Of(wanted.Get());
  if (kind != BuildingClass::Building) {
    // Placing the moved building may have replaced adjacent walls.
    const auto* wall = dynamic_cast<WallTileOccupant*>(grid.GetOccupant(tile));
    view = wall && wall->BuildingInstance() ? BuildingRenderBehavior::Of(wall->BuildingInstance()) : nullptr;
  }
  if (!view) return;
  if (view->Template()->m_canBeMoved) {
    OnBuildingMovingSwap(view);
  } else {
    OnBuildingSelected(&view->Owner(), false);
  }
}

// --- Taps on the world ---

void InputManager::SelectByLongHold(Vector2 a_pos) {
  using C = ClientConstants;
  const RayHit hit = Rays::First(RayThrough(a_pos), C::Mask(C::LAYERMASK_BUILDING, C::LAYERMASK_TOWN,
                                                            C::LAYERMASK_CREATURE, C::LAYERMASK_CITIZEN));
  if (!hit || !m_bCanSelectBuildings || hit.object->Tag() != C::TAG_BUILDING || m_movingBuilding) return;
  const bool isOtherwiseBusy =
      Screens::Fight() && (Screens::Fight()->HUDActive() || Screens::Buildings()->TurnOffSelectedPanel);
  const bool isHome = !TownClientManager::HasInstance() || !TownClientManager::Instance()->ViewingRemoteTown();
  if (isOtherwiseBusy || !isHome || !TownHUDUI::Get().CanAccessMoveMode()) return;
  SelectTapped(hit.object->Parent(), true);
}

void InputManager::SelectTapped(SceneObject* a_building, bool a_move) {
  OnBuildingSelected(a_building, false);
  const BuildingRenderBehavior* view = a_building ? a_building->Get<BuildingRenderBehavior>() : nullptr;
  if (a_move && view && view->Template() && view->Template()->m_canBeMoved) OnBuildingMoving(a_building);
}

void InputManager::HandleTownTouchEvent(const Ray& a_ray, Vector2 a_pos) {
  if (KillTarget || ReserveAllDamage || SpawnUnitID > 0) return;
  const RayHit hit =
      m_movingBuilding ? FirstVisible(a_ray, DEPLOYMENT_LAYERMASK) : Rays::First(a_ray, DEPLOYMENT_LAYERMASK);
  if (!hit) return;
  const GameInstance* game = Current::Game();
  const CombatManager* combat = game ? game->Combat.Get() : nullptr;
  const bool isInCombat = combat && combat->InCombat();
  Vector3 ground = MousePositionToGroundPosition(a_pos);
  bool isSuppressed = true;
  bool isRequested = false;
  CombatHUDUI* hud = Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr;
  if (hud && SelectedUnit() && !m_blockUnitDeployment && IsValidDeploymentPosition(hit, ground, isSuppressed) &&
      !IsDragging() && isInCombat) {
    hud->PlayerRequestedAnArmyPlacement(FixedVector3(ground.x, ground.y, ground.z));
    isRequested = true;
  }

  const std::string& tag = hit.object->Tag();
  if (tag == ClientConstants::TAG_BUILDING) {
    if (IsDragging()) return;
    if (!isInCombat) {
      if (!m_bCanSelectBuildings) return;
      if (!m_movingBuilding) {
        SelectTapped(hit.object->Parent(), InMoveMode);
      } else if (!MovesWallGroup()) {
        HandleInterruptedBuildingPlacement(hit.object->Parent(), ground);
      }
      return;
    }
  } else if (tag == ClientConstants::TAG_TOWN || tag == ClientConstants::TAG_UNTAGGED) {
    if (IsDragging()) return;
    if (!m_movingBuilding) OnBuildingSelected(nullptr, false);
  } else {
    return;
  }
  if (!isRequested && isInCombat && !combat->IsReplay() && combat->Updating()) {
    HandleIncorrectUnitPlacement(hit.point, isSuppressed);
  }
}

void InputManager::HandleWorldMapObjectClicked(SceneObject* a_obj, bool a_touchDown) {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  if ((map && map->UnlockPopUpOn()) || IsUIBlockingWorldInteraction()) return;
  if (a_obj->Tag() == ClientConstants::TAG_BUILDING) {
    SetSelectedObject(a_obj);
    POINode* point = a_obj->GetInParents<POINode>();
    if (!point || !point->Enabled()) return;
    point->m_popupLocation = &point->Owner();
    point->OnClickedLocation(true, true, a_touchDown);
  } else if (a_obj->Tag() == ClientConstants::TAG_TILE) {
    WorldMap_RegionObject* region = a_obj->GetInParents<WorldMap_RegionObject>();
    if (!region || !region->Enabled()) return;
    // A region opens only if the finger is released on the object where the touch started.
    if (a_touchDown) {
      region->PlayRegionTap();
      m_selectedObject = a_obj;
    } else {
      const bool isSame = m_selectedObject == a_obj;
      m_selectedObject = nullptr;
      if (isSame) region->OnRegionClicked();
    }
  }
}

}  // namespace qorv
