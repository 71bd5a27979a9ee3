/*
 * Puts new buildings into the town, moves them between tiles, and returns or removes them. New
 * buildings come from CreateAllBuildingDataAndInstances as a group, which TryPositionBuildingGroup
 * adds to the town before it creates their views. A later move goes through
 * ChangeBuildingLocation, which checks the target, takes the building off its old tile and lets
 * Place add it to the new one. The tile stored in the view as ParentPos links these steps: it is
 * the tile that a move frees and to which ReplaceBuilding returns the building. Changes to the
 * grid must be followed by updates of adjacent walls, roads and path data, depending on the kind
 * of building.
 */
#include "client/buildings/PlacementManager.h"

#include <stdexcept>

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/ports/TownScreensPort.h"
#include "client/start/ClientConstants.h"
#include "engine/view/Camera.h"
#include "engine/view/Rays.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadBuilder.h"
#include "simulation/town/land/TowerDeploymentArea.h"
#include "simulation/units/BuildingDataDefenseTower.h"

namespace qorv {

QORV_DESCRIBE(PlacementManager) {}

LogSubSystem& PlacementManager::SubSys = LogSubSystem::Create("PlacementManager", LogLevel::All);

static BuildingRenderBehavior* ViewOf(const SceneObject* a_object) {
  return a_object ? a_object->Get<BuildingRenderBehavior>() : nullptr;
}
static SceneObject* Selected() {
  return InputManager::HasInstance() ? InputManager::Instance()->SelectedObject() : nullptr;
}
static Ref<BuildingAppearanceTemplate> RandomLook(const BuildingTemplate& a_kind) {
  return BuildingManager::Get().GetRandomAppearanceTemplate(a_kind.TemplateID, *Current::Game()->Random);
}

// --- Moving a building ---

// Moves one building from its previous tile to a new one.
struct PlacementManager::Move {
  GridData& grid;
  // ChangePiece replaces this view, so read it again after PlaceWall instead of keeping a copy.
  Ref<BuildingRenderBehavior> view;
  Ref<BuildingInstance> building;
  IntVector2 from;
  IntVector2 to;
  // Stays null if the building was not marked as placed, and then RestoreToGrid has nothing to put
  // back.
  Ref<BuildingTileOccupant> taken;     // occupant of the old tile
  // Null until AddToGrid succeeds. RestoreToGrid relies on this to tell whether the move got as
  // far as the new tile.
  Ref<BuildingTileOccupant> occupant;  // occupant of the new tile
  bool isNewPiece = false;

  void RemoveFromGrid();
  void AddToGrid(Ref<BuildingTileOccupant> a_occupant, bool a_addToPathGrid);
  void RestoreToGrid();
  void PlaceHouse();
  bool PlaceGate();
  void PlaceWall();
  void ChangePiece(BuildingTemplate& a_kind);
};

// Throws if the old tile holds no building occupant; ChangeBuildingLocation catches this. The
// adjacent walls are updated after the removal, so that they adapt to the gap. The occupant gets
// its new position only once it is off the grid, and PlaceHouse can then add the same occupant
// again.
void PlacementManager::Move::RemoveFromGrid() {
  building->OnBuildingRemoved();
  taken = As<BuildingTileOccupant>(grid.GetOccupant(from));
  if (!taken) throw std::runtime_error("No building at " + from.ToString());
  grid.RemoveOccupant(taken, false, false, true, true, false);
  grid.RemovePathNodeOccupant(*taken, true);
  if (building->IsWall()) grid.UpdateAdjacentWalls(from, view.Get());
  taken->GridPos = to;
}
// The member is set after the grid has accepted the occupant. If AddOccupant throws, it remains
// null and RestoreToGrid still puts the old occupant back.
void PlacementManager::Move::AddToGrid(Ref<BuildingTileOccupant> a_occupant, bool a_addToPathGrid) {
  grid.AddOccupant(a_occupant, a_addToPathGrid, a_addToPathGrid);
  occupant = std::move(a_occupant);
}
// Undoes RemoveFromGrid after a failed move. It does nothing if no occupant was taken or if the
// new one is already on the grid, since the building would otherwise stand on two tiles. GridPos
// must be reset first, because RemoveFromGrid has already pointed it at the new tile.
void PlacementManager::Move::RestoreToGrid() {
  if (!taken || occupant) return;
  taken->GridPos = from;
  taken->SetBuildingInstance(building);
  grid.AddOccupant(taken, true, true);
  taken->SyncPositionToTile();
  if (building->IsWall()) grid.UpdateAdjacentWalls(from, view.Get());
}

// Reuses the occupant of the old tile, which already carries the new position; only a building
// that was not placed before gets a new one. The path node is added by its own call, so AddToGrid
// is told to leave it out.
void PlacementManager::Move::PlaceHouse() {
  AddToGrid(taken ? taken : New<BuildingTileOccupant>(building, to), false);
  grid.AddPathNodeOccupant(*occupant, true);
}

// Needs a road on the tile that is not an empty plot. Otherwise it returns false before it touches
// the grid, and Place continues with PlaceWall. The new occupant receives the road occupant that
// it stands on.
bool PlacementManager::Move::PlaceGate() {
  view->RemoveMovementObjects();
  auto* road = As<RoadTileOccupant>(grid.GetOccupant(to));
  if (!road || road->IsEmptyPlot()) return false;
  AddToGrid(New<GateTileOccupant>(building, to, grid.GetGateRotation(to), road), true);
  view->SetTileVisible(false);
  return true;
}

// The tile decides which wall piece fits and how it is turned, so the building may change its
// template here. If no piece is found, the building keeps its template and its stored rotation,
// converted from degrees to quarter turns: 270 becomes 3.
void PlacementManager::Move::PlaceWall() {
  int32_t rotation = 0;
  BuildingTemplate* piece = grid.FindWallTemplateAndRotation(to, rotation, true);
  if (!piece) {
    rotation = building->Data->m_buildingRotation / 90;
  } else if (piece->TemplateID != building->Template()->TemplateID) {
    ChangePiece(*piece);
  }
  AddToGrid(New<WallTileOccupant>(building, to, rotation), true);
  WallPlacementManager::Get().WallPlaced();
}

// Exchanges the scene object, while the BuildingInstance and its data stay the same. The template
// and the appearance must be set before InitializeBuildingObject, which builds the new object from
// them. The selection is cleared because it may refer to the destroyed object. The new view gets
// its tile here, since Place stored it only in the old one.
void PlacementManager::Move::ChangePiece(BuildingTemplate& a_kind) {
  isNewPiece = true;
  view->RemoveMovementObjects();
  Destroy(&view->Owner());
  if (InputManager* input = InputManager::Instance()) input->SetSelectedObject(nullptr);
  building->Data->SetTemplate(&a_kind);
  building->Data->SetAppearanceTemplate(RandomLook(a_kind));
  building->InitializeBuildingObject(to, false, false);
  view = BuildingRenderBehavior::Of(building.Get());
  if (view) view->SetParentPos(to);
}

bool PlacementManager::ChangeBuildingLocation() {
  return ChangeBuildingLocation(Selected());
}
// Returns false without changing the grid if the view, the position or the stored tile does not
// allow the move. The position of the instance is already set before the grid is asked, so it can
// change even then. An exception during the move is logged, and the building goes back to its old
// tile where possible.
bool PlacementManager::ChangeBuildingLocation(SceneObject* obj) {
  const Ref<BuildingRenderBehavior> view = ViewOf(obj);
  if (!view || !view->Instance()) return false;
  const BuildingPlacementEventData place = view->CheckPosition();
  if (!place.IsValidPosition || !place.IsHoveringAboveGrid) return false;
  const Vector3 at = place.GridDetectionPosition;
  view->Instance()->SetPosition({at.x, at.y, at.z});
  GridData* grid = Current::Grid();
  if (!grid || !grid->IsValidBuildingPlacement(view->Instance(), place.GridPosition) || !view->ParentPos()) {
    return false;
  }

  Move move{*grid, view, view->Instance(), *view->ParentPos(), place.GridPosition, nullptr, nullptr};
  try {
    // A building that is not yet marked as placed has no old tile to free.
    if (move.building->Data->m_isPlaced) move.RemoveFromGrid();
    Place(move);
    return true;
  } catch (const std::exception& error) {
    log::Final(SubSys.Error() + "Cannot place a building: " + LogText(error));
    move.RestoreToGrid();
    return false;
  }
}

// Updates the building, the view and the grid for the new tile. ChangeBuildingLocation must have
// freed the old tile before. Exceptions are left to the caller, which restores the old state.
void PlacementManager::Place(Move& a_move) {
  GridData& grid = a_move.grid;
  BuildingInstance& building = *a_move.building;
  building.OnBuildingAdded();
  a_move.view->SetParentPos(a_move.to);
  const BuildingClass kind = building.Template()->BuildingClass();
  if (kind == BuildingClass::Building) {
    a_move.PlaceHouse();
    if (a_move.occupant->NeedCreateMesh()) {
      a_move.occupant->CreateMesh();
    } else {
      a_move.view->AssignTile();
    }
  } else {
    // A gate without a suitable road is treated like a wall, as is every other class except
    // Building.
    if (kind != BuildingClass::Gate || !a_move.PlaceGate()) a_move.PlaceWall();
    grid.UpdateAdjacentWalls(a_move.to, a_move.view.Get());
    grid.RebuildRoadTileList(false);
  }
  building.Data->m_isPlaced = true;
  if (InputManager* input = InputManager::Instance()) input->OnBuildingPlaced();
  if (!a_move.isNewPiece) return;
  // ChangePiece cleared the selection. For this reason, OnBuildingPlaced has neither raised the event nor rebuilt the
  // roads.
  InputManager::BuildingPlaced.Raise();
  // While a group of walls is moved, the roads are not rebuilt for each single piece.
  if (!WallPlacementManager::Get().MovingWallGroup()) RoadBuilder(*Current::PlayerTown()).Build();
}

// Makes the first two checks of ChangeBuildingLocation but does not ask the grid, so the move can
// still be refused after a true result.
bool PlacementManager::IsBuildingPlacementValid(SceneObject* a_GO) {
  BuildingRenderBehavior* view = ViewOf(a_GO);
  if (!view || !view->Instance()) return false;
  const BuildingPlacementEventData place = view->CheckPosition();
  return place.IsValidPosition && place.IsHoveringAboveGrid;
}

// Ends the move of the selected building: it stays at its current position if that is valid, and
// otherwise goes back or is removed.
void PlacementManager::HandleBuildingSwap() {
  SceneObject* selected = Selected();
  if (!selected) return;
  InputManager::Get().m_buildingMultipleTemplate = nullptr;
  if (IsBuildingPlacementValid(selected)) {
    ChangeBuildingLocation();
  } else {
    ReplaceBuilding();
  }
}

// --- Removing and returning buildings ---

void PlacementManager::RemoveBuilding() {
  if (SceneObject* selected = Selected()) RemoveBuilding(ViewOf(selected));
}
void PlacementManager::RemoveBuilding(BuildingRenderBehavior* a_buildingRenderBehavior) {
  RemoveBuilding(a_buildingRenderBehavior, false);
}
// The local references keep the view and the building alive, because both are still used after the
// town has dropped the building. The adjacent walls are updated after the removal, with no view to
// pass. Roads and path data come last, so that they are computed without the building.
void PlacementManager::RemoveBuilding(BuildingRenderBehavior* a_buildingRenderBehavior, bool a_sendDemolishAction) {
  const Ref<BuildingRenderBehavior> view = a_buildingRenderBehavior;
  if (!view || !view->Instance()) return;
  view->RemoveMovementObjects();
  const Ref<BuildingInstance> building = view->Instance();
  TownInstance& town = *Current::Town();
  const Ref<BuildingData> data = town.RemoveBuilding(*building, false, true);
  if (a_sendDemolishAction) {
    const auto action = New<DemolishBuildingAction>();
    action->m_buildingID = building->InstanceID();
    ServerActionManager::SendAction(action);
  }
  if (building->IsWall() && view->ParentPos()) town.Data->Grid->UpdateAdjacentWalls(*view->ParentPos(), nullptr);
  building->OnBuildingRemoved();
  TownScreensPort::Get().RefreshMoveModeCards(*data);
  RoadBuilder(town).Build();
  town.Data->Grid->RebuildPathData();
}

// A group of walls is returned as a whole by WallPlacementManager. A single building goes back to
// its stored tile; without one there is nowhere to return to, so it is removed.
void PlacementManager::ReplaceBuilding() {
  TownScreensPort::Get().HideBuildingMovePanel();
  WallPlacementManager& walls = WallPlacementManager::Get();
  if (walls.MovingWallGroup()) return walls.ReplaceWallGroup();
  BuildingRenderBehavior* view = ViewOf(Selected());
  if (!view) return;
  if (view->ParentPos()) {
    Current::Grid()->ReplaceBuildingLocation(view);
    InputManager::Get().OnBuildingPlaced();
  } else {
    view->ConcludeMoveCanceled();
    RemoveBuilding();
  }
}
// Works on the given object instead of the selection. It therefore notifies the view directly and
// not the InputManager.
void PlacementManager::ReplaceBuilding(SceneObject* a_object) {
  TownScreensPort::Get().HideBuildingMovePanel();
  BuildingRenderBehavior* view = ViewOf(a_object);
  if (!view) return;
  if (view->ParentPos()) {
    Current::Grid()->ReplaceBuildingLocation(view);
    view->OnPlaceBuilding();
  } else {
    view->ConcludeMoveCanceled();
    RemoveBuilding(view);
  }
}

// --- New buildings ---

PlacementManager::BuildingGroup PlacementManager::CreateAllBuildingDataAndInstances(
    BuildingTemplate* a_buildingTemplate) {
  // An empty group means failure. A building that is not a defense building forms a group of one;
  // a tower is linked to its support buildings. The main building is expected at index 0 by
  // TryPositionBuildingGroup.
  const Ref<BuildingInstance> main = a_buildingTemplate ? a_buildingTemplate->CreateInstance(Current::Game()) : nullptr;
  if (!main) return {};
  if (!a_buildingTemplate->IsDefenseBuilding()) return {main};
  auto* tower = As<BuildingDataDefenseTower>(main->Data.Get());
  if (!tower) return {};
  for (const Ref<DefenseTowerUnitData>& owned : Current::Town()->Data->AllDefenseTowers) {
    // The loop does not stop at a match, so the last of several entries with the same template
    // would win.
    if (owned->TowerDataTemplateID == a_buildingTemplate->TemplateID) tower->TowerData = owned;
  }
  return tower->CreateAndLinkSupportBuildingInstances(*main).value_or(BuildingGroup());
}

bool PlacementManager::TryPositionBuildingGroup(const BuildingGroup& a_buildingGroup, bool a_selectMainBuilding,
                                                bool a_moveCameraToBuilding) {
  // Keeps its default value if there is no camera or if the first object hit by the ray is not
  // tagged as town.
  Vector3 start;
  const QorvSimCamera* camera = QorvSimCamera::Instance();
  if (const Camera* eye = camera ? QorvSimCamera::MainCamera() : nullptr) {
    const Ray ahead{eye->Owner().Position(), eye->Owner().Forward()};
    const RayHit hit = Rays::First(ahead, ClientConstants::Mask(ClientConstants::LAYERMASK_TOWN));
    if (hit && hit.object->Tag() == ClientConstants::TAG_TOWN) start = hit.point;
  }
  return TryPositionBuildingGroup(a_buildingGroup, start, a_selectMainBuilding, a_moveCameraToBuilding);
}

// Gives a new wall a random appearance and the rotation that fits its tile. Unlike PlaceWall, it
// ignores the piece that the grid finds and keeps the template.
static Ref<BuildingTileOccupant> OccupantFor(GridData& a_grid, const Ref<BuildingInstance>& a_building,
                                             IntVector2 a_tile) {
  if (!a_building->IsWall()) return New<BuildingTileOccupant>(a_building, a_tile);
  const Ref<BuildingAppearanceTemplate> look = RandomLook(*a_building->Template());
  if (look) a_building->Data->SetAppearanceID(look->m_templateID);
  int32_t rotation = 0;
  a_grid.FindWallTemplateAndRotation(a_tile, rotation, true);
  return New<WallTileOccupant>(a_building, a_tile, rotation);
}

// ChooseGridTilePosition finds no tile for a tower that would use up the remaining energy of its area. Such a tower is
// placed on the first free tile.
static IntVector2 ChooseTile(const TownInstance& a_town, const BuildingInstance& a_building, IntVector2 a_start) {
  const GridData& grid = *a_town.Data->Grid;
  const IntVector2 chosen = a_building.ChooseGridTilePosition(a_start);
  if (grid.IsValidBuildingPlacement(&a_building, chosen)) return chosen;
  // The returned tile can still be invalid, here and at the end, so the caller must check it
  // again.
  if (!a_building.Template()->RequiresTowerDeploymentArea()) return chosen;
  for (const Ref<TowerDeploymentAreaInstance>& area : a_town.m_towerDeployAreas) {
    for (const IntVector2 tile : area->m_tiles) {
      if (grid.IsValidBuildingPlacement(&a_building, tile)) return tile;
    }
  }
  return chosen;
}

// Places the whole group or nothing. The first loop adds each building to the town before the next
// tile is chosen, so that later choices take the earlier buildings into account. Views are created
// only after every building has a tile.
bool PlacementManager::TryPositionBuildingGroup(const BuildingGroup& a_buildingGroup, Vector3 a_startPosition,
                                                bool a_selectMainBuilding, bool a_moveCameraToBuilding) {
  TownInstance& town = *Current::Town();
  GridData& grid = *town.Data->Grid;
  const IntVector2 start = GridData::WorldToGridCoordinatesFloorInt(a_startPosition.x, a_startPosition.z);
  std::vector<Ref<BuildingTileOccupant>> placed;
  for (const Ref<BuildingInstance>& building : a_buildingGroup) {
    const IntVector2 tile = ChooseTile(town, *building, start);
    if (!grid.IsValidBuildingPlacement(building.Get(), tile)) {
      // The building that failed is not in the list yet, so only the earlier ones are taken out
      // again.
      for (const Ref<BuildingTileOccupant>& occupant : placed) town.RemoveBuilding(*occupant, true, false);
      grid.RebuildPathData();
      return false;
    }
    placed.push_back(OccupantFor(grid, building, tile));
    town.AddBuilding(placed.back(), false);
    if (building->IsWall()) grid.UpdateAdjacentWalls(tile, nullptr);
  }
  // Runs backwards so that the main building comes last and is selected when the others have been
  // initialized. With three buildings, i is 2, 1 and 0; the test before the decrement keeps the
  // unsigned index from wrapping. Both lists have the same order, so one index serves for both.
  for (size_t i = placed.size(); i-- > 0;) {
    BuildingInstance& building = *a_buildingGroup[i];
    const IntVector2 tile = placed[i]->GridPos;
    const bool isSelected = i == 0 && a_selectMainBuilding;
    building.InitializeBuildingObject(tile, isSelected, isSelected && a_moveCameraToBuilding);
    BuildingRenderBehavior* view = BuildingRenderBehavior::Of(building);
    if (!view) continue;
    // Without this tile, ChangeBuildingLocation would refuse to move the building later.
    view->SetParentPos(tile);
    placed[i]->ReplaceObject(view);
  }
  grid.RebuildPathData();
  return true;
}

}  // namespace qorv
