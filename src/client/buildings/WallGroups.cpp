// The part of WallPlacementManager for rows of walls that are moved, rotated and removed together.
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/PlacementManager.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/input/InputManager.h"
#include "client/town/TownClientManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadBuilder.h"
#include "simulation/town/grid/WallTileOccupant.h"
#include "ui/base/Screens.h"
#include "ui/flow/BuildingPanels.h"

namespace qorv {

// Selects an uninterrupted row of walls and moves, rotates, places, puts back or removes it as one
// unit. SelectWalls fills m_selectedWalls in order from one end of the row to the other; the other
// methods read the direction and the bounds from its first and last wall, and turn the row about
// its middle wall. BeginMoveWallGroup has to run before a drag, because it sizes the list of start
// positions. During the move the grid still has the walls on their old tiles. PlaceWallGroup then
// moves them to the new tiles, or ReplaceWallGroup undoes the move.
static IntVector2 TileOf(const BuildingRenderBehavior& a_wall) {
  const Vector3 at = a_wall.Owner().Position();
  return GridData::WorldToGridCoordinatesFloorInt(at.x, at.z);
}
// Returns null if the tile holds something other than a wall, which is what ends a row in FindRow.
static BuildingRenderBehavior* WallAt(IntVector2 a_tile) {
  const auto* wall = As<WallTileOccupant>(Current::Grid()->GetOccupant(a_tile));
  return wall ? BuildingRenderBehavior::Of(wall->BuildingInstance()) : nullptr;
}

// --- Selection ---

using Row = std::vector<Ref<BuildingRenderBehavior>>;

// Returns the uninterrupted row of walls through a_tile in the direction a_step, including a_wall.
static Row FindRow(BuildingRenderBehavior& a_wall, IntVector2 a_tile, IntVector2 a_step) {
  // Walls before a_tile are collected from near to far and then reversed, so the row runs in the
  // direction of a_step. With walls at x = 3, 4 and 6 and a_wall at x = 5, the first pass gives 4,
  // 3, the reversal 3, 4, and the result is 3, 4, 5, 6.
  Row row;
  const auto collect = [&](IntVector2 a_towards) {
    for (IntVector2 tile = a_tile + a_towards;; tile = tile + a_towards) {
      BuildingRenderBehavior* wall = WallAt(tile);
      // While a_wall is being moved, the grid may still have it on its old tile. Stopping there
      // keeps it from entering the row twice.
      if (!wall || wall == &a_wall) return;
      row.emplace_back(wall);
    }
  };
  collect({-a_step.X, -a_step.Y});
  std::ranges::reverse(row);
  row.emplace_back(&a_wall);
  collect(a_step);
  return row;
}

void WallPlacementManager::HideNameplate() {
  if (BuildingPanels* panels = Screens::Buildings()) panels->HideBuildingOverheadName(true);
}

// Leaves the selection empty if a_wall is null or does not stand on the grid.
void WallPlacementManager::SelectWalls(BuildingRenderBehavior* a_wall) {
  m_selectedWalls.clear();
  m_originalRot.clear();
  const WallTileOccupant* wall = a_wall ? Current::Grid()->FindWall(a_wall->Instance()) : nullptr;
  if (wall) SelectWalls(a_wall, wall->GridPos);
}
void WallPlacementManager::SelectWalls(BuildingRenderBehavior* a_wall, IntVector2 a_gridPos) {
  m_originalRot.clear();
  const Row alongX = FindRow(*a_wall, a_gridPos, {1, 0});
  const Row alongY = FindRow(*a_wall, a_gridPos, {0, 1});
  HideNameplate();
  // The longer row wins, and a tie goes to the row along y. A wall without neighbors gives a row
  // of one, so the selection is not empty after this.
  m_selectedWalls = alongX.size() > alongY.size() ? alongX : alongY;
  for (const Ref<BuildingRenderBehavior>& wall : m_selectedWalls) {
    wall->SetRenderControllerSelected();
    // m_originalRot runs parallel to m_selectedWalls. ReplaceWallGroup restores the rotations from
    // it by index.
    m_originalRot.push_back(static_cast<float>(wall->Instance()->Data->m_buildingRotation));
  }
  m_wallGroupDeselected = false;
}

bool WallPlacementManager::HasSurroundingWalls(const BuildingRenderBehavior* a_wall) {
  if (!a_wall || !a_wall->Instance() || a_wall->Template()->BuildingClass() == BuildingClass::Building) return false;
  const WallTileOccupant* wall = Current::Grid()->FindWall(a_wall->Instance());
  return wall && HasSurroundingWalls(*a_wall, wall->GridPos);
}
// Only the four sides count. A wall that touches just at a corner does not form a row with a_wall.
bool WallPlacementManager::HasSurroundingWalls(const BuildingRenderBehavior& a_wall, IntVector2 a_gridPos) {
  constexpr std::array c_sides{IntVector2(0, -1), IntVector2(1, 0), IntVector2(0, 1), IntVector2(-1, 0)};
  return std::ranges::any_of(c_sides, [&](IntVector2 a_side) {
    const BuildingRenderBehavior* wall = WallAt(a_gridPos + a_side);
    return wall && wall != &a_wall;  // while a_wall is being moved, the grid still has it on its old tile
  });
}

void WallPlacementManager::DeselectWalls() {
  const BuildingRenderBehavior* selected = InputManager::Get().GetSelectedObjectBuildingClientData();
  for (const Ref<BuildingRenderBehavior>& wall : m_selectedWalls) {
    // The building that is selected in the input keeps its selected look, even if it is part of
    // the row.
    if (wall && wall != selected) wall->SetRenderControllerUnselected();
  }
  // PlaceWallGroup still reads the row after it has changed the selected object, so the list must
  // survive while m_placingWalls is set.
  if (!m_placingWalls) m_selectedWalls.clear();
}

// Returns false as soon as m_wallGroupDeselected is set, even though the wall may still be in
// m_selectedWalls. PlaceWallGroup relies on this while it places the walls one by one.
bool WallPlacementManager::IsSelectedWall(const BuildingInstance* a_bldg) const {
  const BuildingRenderBehavior* view = BuildingRenderBehavior::Of(a_bldg);
  return !m_wallGroupDeselected && view && IsPartOfWallGroup(&view->Owner());
}
bool WallPlacementManager::IsPartOfWallGroup(const SceneObject* a_go) const {
  return std::ranges::any_of(m_selectedWalls, [&](const auto& a_wall) { return a_wall && &a_wall->Owner() == a_go; });
}

// --- Movement ---

BuildingRenderBehavior& WallPlacementManager::MiddleWall() const {
  // The row must not be empty. With an even number of walls this is the one behind the center:
  // index 2 of 4, as well as index 2 of 5.
  return *m_selectedWalls[m_selectedWalls.size() / 2];
}

void WallPlacementManager::BeginMoveWallGroup() {
  if (m_selectedWalls.empty()) return;
  // One empty entry per wall. DragStart fills them on first use and indexes the list without a
  // check, so its size must match the row.
  m_prevWallPos.assign(m_selectedWalls.size(), std::nullopt);
  if (BuildingPanels* panels = Screens::Buildings()) panels->HideBuildingSelectedPanel();
  BuildingRenderBehavior& middle = MiddleWall();
  InputManager* input = InputManager::Instance();
  // The input knows only one selected object, so the middle wall stands for the row, and the move
  // panel follows it too.
  input->SetSelectedObject(&middle.Owner());
  for (const Ref<BuildingRenderBehavior>& wall : m_selectedWalls) wall->OnMoveBuilding();
  SetupArrows();
  if (BuildingPanels* panels = Screens::Buildings()) {
    panels->HideBuildingOverheadName(true);
    panels->ShowBuildingMovePanel(middle.Owner().Position(), &middle, true);
  }
  input->SetIsMovingBuilding(true);
}

// Puts one outward arrow on each end of the row and two arrows across the row on the middle wall.
// For a single wall, all three are the same wall, which gets one arrow in each of the four
// directions.
void WallPlacementManager::SetupArrows() {
  if (m_selectedWalls.empty()) return;
  struct Arrow {
    Vector2 direction;
    int32_t rotation;
  };
  static constexpr Arrow c_up{{0, 1}, 2}, c_down{{0, -1}, 0}, c_right{{1, 0}, 3}, c_left{{-1, 0}, 1};
  const auto add = [](BuildingRenderBehavior& a_wall, const Arrow& a_arrow, bool a_centered) {
    a_wall.AddMovementArrowWallGroup(a_arrow.direction, a_arrow.rotation, a_centered);
  };
  BuildingRenderBehavior& first = *m_selectedWalls.front();
  BuildingRenderBehavior& last = *m_selectedWalls.back();
  const IntVector2 from = TileOf(first);
  const IntVector2 to = TileOf(last);
  const bool isAlongY = from.X == to.X;
  // The row can run towards lower coordinates, because CenterRotate turns a row along x so that
  // its first wall gets the highest y. Without this check, the arrows at the ends would then point
  // inwards.
  const bool isRising = isAlongY ? from.Y < to.Y : from.X < to.X;
  const Arrow& forwards = isAlongY ? c_up : c_right;
  const Arrow& backwards = isAlongY ? c_down : c_left;
  add(first, isRising ? backwards : forwards, true);
  add(last, isRising ? forwards : backwards, true);
  // In an even row, the center lies between two walls, half a tile from MiddleWall, so the arrows
  // across the row are not centered on that wall.
  const bool hasMiddle = m_selectedWalls.size() % 2 != 0;
  add(MiddleWall(), isAlongY ? c_right : c_up, hasMiddle);
  add(MiddleWall(), isAlongY ? c_left : c_down, hasMiddle);
}

// Records where the wall stood when the drag began. The first call after a reset must come before
// the wall moves, or the moved position would count as the start.
Vector3 WallPlacementManager::DragStart(size_t a_idx) {
  std::optional<Vector3>& start = m_prevWallPos[a_idx];
  if (!start) start = m_selectedWalls[a_idx]->Owner().Position();
  return *start;
}

// Shortens a_delta so that the wall a_idx stays on the grid. If the wall may move by 3 in x and
// a_delta.x is 5, it becomes 3; with -2 allowed and -5 wanted, it becomes -2. The x and z parts
// are limited separately, so the row can still slide along an edge of the grid.
void WallPlacementManager::GetValidDelta(Vector3& a_delta, int32_t a_idx) {
  const auto idx = static_cast<size_t>(a_idx);
  const Vector3 start = DragStart(idx);
  const Vector3 allowed = m_selectedWalls[idx]->ClampOriginToGrid(start + a_delta) - start;
  const auto limit = [](float& a_value, float a_allowed) {
    if (a_value > 0 ? a_value > a_allowed : a_value < a_allowed) a_value = a_allowed;
  };
  limit(a_delta.x, allowed.x);
  limit(a_delta.z, allowed.z);
}

void WallPlacementManager::WallGroupDragged(Vector3 a_delta) {
  if (m_selectedWalls.empty()) return;
  // Checking both ends is enough, because the other walls lie on a straight line between them. The
  // second call works on the delta that the first has already limited, so the result suits both
  // ends.
  GetValidDelta(a_delta, 0);
  GetValidDelta(a_delta, static_cast<int32_t>(m_selectedWalls.size()) - 1);
  for (size_t i = 0; i < m_selectedWalls.size(); ++i) {
    // Each position is computed from the start of the drag and not from the last position, so
    // repeated calls do not add up.
    m_selectedWalls[i]->MoveBuildingWithGroup(DragStart(i) + a_delta);
  }
  if (BuildingPanels* panels = Screens::Buildings())
    panels->MoveBuildingMovePanel(MiddleWall().Owner().Position(), &MiddleWall());
  MarkGround();
}
void WallPlacementManager::MarkGround() const {
  const bool isValid = WallGroupPositionValid();
  for (const Ref<BuildingRenderBehavior>& wall : m_selectedWalls) wall->SetGroundMarker(isValid);
}

// Checks the row as one rectangle. The smaller coordinate is its corner, since the row may run
// either way: walls from (6, 7) to (3, 7) are checked as 4 by 1 tiles from (3, 7). A single wall
// takes the first branch as 1 by 1.
bool WallPlacementManager::WallGroupPositionValid() const {
  const IntVector2 from = TileOf(*m_selectedWalls.front());
  const IntVector2 to = TileOf(*m_selectedWalls.back());
  const auto count = static_cast<int32_t>(m_selectedWalls.size());
  return from.X == to.X ? Current::Grid()->CanPlaceWallGroup({from.X, std::min(from.Y, to.Y)}, 1, count)
                        : Current::Grid()->CanPlaceWallGroup({std::min(from.X, to.X), from.Y}, count, 1);
}

void WallPlacementManager::ResetWallGroupDrag() {
  // Snap first and forget the starts afterwards, so that the next drag is measured from the
  // snapped positions.
  for (const Ref<BuildingRenderBehavior>& wall : m_selectedWalls) wall->SnapBuilding();
  m_prevWallPos.assign(m_selectedWalls.size(), std::nullopt);
}

// --- Rotation ---

void WallPlacementManager::RotateWallGroup() {
  if (m_selectedWalls.empty()) return;
  const IntVector2 middle = TileOf(MiddleWall());
  // A row whose first and middle wall share x lies along y now, and so will lie along x. A single
  // wall also counts as lying along y.
  const bool willLieAlongX = TileOf(*m_selectedWalls.front()).X == middle.X;
  // Include one tile beyond each end of the rotated row.
  const int32_t reach = static_cast<int32_t>(m_selectedWalls.size()) / 2 + 1;
  const IntVector2 offset = willLieAlongX ? IntVector2(reach, 0) : IntVector2(0, reach);
  const IntVector2 low = middle - offset;
  const IntVector2 high = middle + offset;
  if (!Current::Grid()->WithinGridBounds(low) || !Current::Grid()->WithinGridBounds(high)) {
    // Returns how far the row must move for the rotated row to fit, given tiles from -a_origin to
    // a_origin. With an origin of 20, a low end at -22 gives 2 tiles forwards, and a high end at
    // 22 gives 2 tiles back.
    const auto shift = [](int32_t a_low, int32_t a_high, int32_t a_origin) {
      const int32_t tiles = a_low < -a_origin ? -a_origin - a_low : a_origin - a_high;
      return static_cast<float>(tiles) * TownClientManager::c_tileSize;
    };
    const IntVector2 origin = Current::Grid()->Origin();
    WallGroupDragged(willLieAlongX ? Vector3(shift(low.X, high.X, origin.X), 0, 0)
                                   : Vector3(0, 0, shift(low.Y, high.Y, origin.Y)));
    // CenterRotate reads the tiles from the positions of the walls, so the shifted row must be
    // snapped before it turns.
    ResetWallGroupDrag();
  }
  CenterRotate();
}

void WallPlacementManager::CenterRotate() {
  // Read once before the loop, because the loop also moves the middle wall, and all offsets must
  // refer to the same pivot.
  const IntVector2 middle = TileOf(MiddleWall());
  for (const Ref<BuildingRenderBehavior>& wall : m_selectedWalls) {
    const IntVector2 offset = TileOf(*wall) - middle;
    // A quarter turn about the middle wall: offset (0, 2) becomes (2, 0), and (2, 0) becomes (0,
    // -2). Four turns bring each wall back to its tile, for even rows too, and the order within
    // m_selectedWalls stays that of the row.
    const IntVector2 tile = middle + (offset.X == 0 ? IntVector2(offset.Y, 0) : IntVector2(0, -offset.X));
    Vector3 place = GridData::GridToWorldCoordinatesCentered(tile).ToVector();
    place.y = wall->Owner().Position().y;
    wall->MoveBuilding(place);
    wall->SetBuildingRotation(static_cast<float>(wall->Instance()->Data->m_buildingRotation) +
                              BuildingRenderBehavior::ROTATION_INCREMENT);
    wall->SnapBuilding();
  }
  MarkGround();
}

// --- Placement ---

void WallPlacementManager::EndWallGroup() {
  m_originalRot.clear();
  m_prevWallPos.clear();
  m_selectedWalls.clear();
  m_placingWalls = false;
  InputManager::Get().SetIsMovingBuilding(false);
}

// Returns false without changing the grid if nothing is selected or if a single wall does not fit.
// Once all positions are valid it returns true, even if a wall ends up in the cards because it
// could not be placed after all.
bool WallPlacementManager::PlaceWallGroup() {
  if (m_selectedWalls.empty()) return false;
  // Set before the selected object changes, so that DeselectWalls would not empty the row.
  m_placingWalls = true;
  InputManager& input = InputManager::Get();
  input.SetSelectedObject(&m_selectedWalls.front()->Owner());
  const auto isValid = [](const auto& a_wall) { return a_wall->CheckPosition().IsValidPosition; };
  if (!std::ranges::all_of(m_selectedWalls, isValid)) {
    m_placingWalls = false;
    return false;
  }
  // Remove all walls from their old tiles first, so that they can take each other's places.
  TownInstance& town = *Current::PlayerTown();
  GridData& grid = *town.Data->Grid;
  const Row walls = m_selectedWalls;
  for (const Ref<BuildingRenderBehavior>& wall : walls) {
    const IntVector2 tile = *wall->ParentPos();
    grid.RemoveOccupant(grid.GetOccupant(tile), false, false, true, true, true);
    grid.UpdateAdjacentWalls(tile, wall.Get());
    wall->Instance()->Data->m_isPlaced = false;
  }
  m_wallGroupDeselected = true;  // from here on, the pieces are chosen by the walls' neighbors
  for (const Ref<BuildingRenderBehavior>& wall : walls) {
    input.SetSelectedObject(&wall->Owner());
    wall->SetRenderControllerUnselected();
    const Ref<BuildingInstance> building = wall->Instance();
    if (!PlacementManager::Get().ChangeBuildingLocation(&wall->Owner())) ReturnToCards(town, *building);
  }
  input.SetSelectedObject(nullptr);
  // Build the roads once, when the whole row stands, and not for each wall in between. By then,
  // nothing is selected that could be replaced by a gate.
  RoadBuilder(town).Build();
  EndWallGroup();
  return true;
}

// Removes a wall that could not be placed, and returns it to the cards of the town editor.
void WallPlacementManager::ReturnToCards(TownInstance& a_town, BuildingInstance& a_wall) {
  // The town gives up the wall before the cards are refreshed, so that they are refreshed for a
  // town without it. The wall may have no view, and then only the visual cleanup is skipped.
  a_town.RemoveBuildingInstance(&a_wall);
  if (BuildingRenderBehavior* view = BuildingRenderBehavior::Of(a_wall)) {
    view->RemoveMovementObjects();
    view->PrepareForRemove();
    view->DestroyBuilding();
  }
  if (BuildingPanels* panels = Screens::Buildings()) panels->RefreshMoveModeCardsForBuildingData(a_wall.Data.Get());
}

// Walls that stood in the town before go back with their original rotation, and new walls are
// removed. In a row of three with a new wall in the middle, the outer two are put back and the
// middle one is removed.
void WallPlacementManager::ReplaceWallGroup() {
  m_placingWalls = true;
  const Row walls = m_selectedWalls;
  // Tiles are stored instead of walls, because removing one wall can replace another one in the
  // list. WallAt then finds what stands there at that moment.
  std::vector<IntVector2> added;  // tiles of new walls that have not been placed yet
  for (size_t i = 0; i < walls.size(); ++i) {
    walls[i]->SetRenderControllerUnselected();
    if (walls[i]->InitialPlacement && walls[i]->ParentPos()) {
      added.push_back(*walls[i]->ParentPos());
      continue;
    }
    walls[i]->SetBuildingRotation(m_originalRot[i]);
    PlacementManager::Get().ReplaceBuilding(&walls[i]->Owner());
  }
  // Only after the loop, because this clears m_originalRot, which the loop reads.
  EndWallGroup();
  // Only now, because this rebuilds the roads, which can replace other walls of the row by gates.
  for (const IntVector2 tile : added) PlacementManager::Get().RemoveBuilding(WallAt(tile));
}

void WallPlacementManager::RemoveWallGroupFromTown() {
  const Row walls = m_selectedWalls;
  if (!walls.empty()) {
    TownInstance& town = *Current::Town();
    // Taken before the walls are removed. The data of the first wall stands for the whole row when
    // the cards are refreshed, once at the end.
    const Ref<BuildingData> data = walls.front()->Instance()->Data;
    std::vector<IntVector2> tiles(walls.size());
    for (size_t i = walls.size(); i-- > 0;) {
      walls[i]->RemoveMovementObjects();
      // The tile must be read before the wall leaves the town. The neighbors are updated only
      // after the loop, when none of the row is left for them to connect to.
      tiles[i] = *walls[i]->ParentPos();
      town.RemoveBuilding(*walls[i]->Instance(), false, false);
    }
    for (const IntVector2 tile : tiles) town.Data->Grid->UpdateAdjacentWalls(tile, nullptr);
    if (BuildingPanels* panels = Screens::Buildings()) panels->RefreshMoveModeCardsForBuildingData(data.Get());
  }
  m_selectedWalls.clear();
  m_placingWalls = false;
}

}  // namespace qorv
