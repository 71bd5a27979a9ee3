#include "simulation/town/grid/RoadBuilder.h"

#include "foundation/logging/Log.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

LogSubSystem& RoadBuilder::SubSys = LogSubSystem::Create("RoadBuilder", LogLevel::All, LogLevel::Status);

// Row by row. 00 and FF mean that there is no road.
const std::string_view RoadBuilder::DEFAULT_ROADS =
    "0000000000000000000000000000000000000000000000000000000000000000"
    "0000000000000001000000000000000000000000000000000100000000000000"
    "0000000000000005000000000000000000000000000000000500000000000000"
    "0000000000000005000000000000000001000000000000002400000000000000"
    "0000000000000005000000000000000005000000000000000000000000000000"
    "0000000000000024000000000000000005000000000000000000000000000000"
    "0000000000000000000000000000000024000000000000000100000000000000"
    "0000000000000000000000000000000000000000000000002400000000000000"
    "00121A1A1A1A3800000000121A1A380000121A1A1A38000000121A1A1A1A3800"
    "0000000000000001000000000000000000FFFFFFFFFFFF000000000000000000"
    "0000000000000005000000000000000000000000FFFFFF000100000000000000"
    "0000000000000005000000000100000000000001FFFFFF000500000000000000"
    "000000000000120F1A380000171A1A380000120F1A38FF00171A1A1A1A380000"
    "000000000000000500FFFFFF05FFFFFFFFFFFF240000FF000500000000000000"
    "000000000000002400FFFFFF05FFFFFFFFFFFF00000000000500000000000000"
    "000000000000000000FFFFFF240000FFFFFFFF00000000000500000000000000"
    "0000121A1A1A38000000000000FF00FFFFFFFF01000000000500000000000000"
    "0000000000000001000000000000000000000005000000000500000000000000"
    "0000000000000005000000000100000000000005000000000500000000000000"
    "001238000000120F1A38000017380000121A1A0F1A380000171A1A1A1A380000"
    "0000000000000005000000000500000000000005FFFFFF000500000000000000"
    "0000000000000024000000000500000000FFFF05FFFFFF002400000000000000"
    "0000000000000000000000000500000000FFFF05FFFFFF000000000000000000"
    "0000000000000000000000000500000000000005000000000000000000000000"
    "00121A1A1A1A1A390000121A0F1A380000121A0F1A38000000121A1A1A1A1A38"
    "0000000000000005000000000500000000000005000000000100000000000000"
    "0000000000000005000000000500000000000005000000000500000000000000"
    "0000000000000005000000000500000000000005000000000500000000000000"
    "0000000000000024000000000500000000000024000000000500000000000000"
    "0000000000000000000000000500000000000000000000000500000000000000"
    "0000000000000000000000002400000000000000000000000500000000000000"
    "0000000000000000000000000000000000000000000000002400000000000000";

static constexpr int32_t c_alongX = RoadTileOccupant::c_east | RoadTileOccupant::c_west;
static constexpr int32_t c_alongY = RoadTileOccupant::c_north | RoadTileOccupant::c_south;
// Bit flags of GridData::GetWallNeighbors.
static constexpr int32_t c_wallsAlongY = 5;
static constexpr int32_t c_wallsAlongX = 10;
// Limits the search in closed yards, where it would try all possible routes. Normal towns need far fewer steps.
static constexpr int32_t c_maxSteps = 100000;

static bool Has(int32_t a_exits, int32_t a_asked) {
  return (a_exits & a_asked) == a_asked;
}

RoadBuilder::RoadBuilder(TownInstance& a_town, bool a_activeTown)
    : m_town(a_town), m_grid(*a_town.Data->Grid), m_size(m_grid.GridSize()), m_activeTown(a_activeTown) {}

void RoadBuilder::Build() {
  LayDefaultRoads();
  ReconnectRoadEnds();
  MergeDoubledRoads();
  WriteGrid();
  CloseGatesWithoutRoad();
  m_grid.RebuildRoadTileList(true);
  if (m_activeTown) TownViewPort::Get().CreateShapeMeshes();
}

// --- Cells ---

int32_t RoadBuilder::GetDefaultRoadTile(int32_t a_x, int32_t a_y) const {
  static const GridData::RoadArray roads =
      GridData::GetRoadArray(DEFAULT_ROADS_GRID_X, DEFAULT_RAODS_GRID_Y, std::string(DEFAULT_ROADS));
  const int32_t x = a_x + DEFAULT_ROADS_GRID_X / 2 - m_size.X / 2;
  const int32_t y = a_y + DEFAULT_RAODS_GRID_Y / 2 - m_size.Y / 2;
  const bool isInside = x >= 0 && y >= 0 && x < DEFAULT_ROADS_GRID_X && y < DEFAULT_RAODS_GRID_Y;
  return isInside ? roads[static_cast<size_t>(x)][static_cast<size_t>(y)] : 0;
}

static bool IsInWorkArray(IntVector2 a_cell) {
  return a_cell.X >= 0 && a_cell.Y >= 0 && a_cell.X < RoadBuilder::DEFAULT_ROADS_GRID_X &&
         a_cell.Y < RoadBuilder::DEFAULT_RAODS_GRID_Y;
}
int32_t RoadBuilder::Road(IntVector2 a_cell) const {
  return IsInWorkArray(a_cell) ? m_roads[static_cast<size_t>(a_cell.X)][static_cast<size_t>(a_cell.Y)] : 0;
}
void RoadBuilder::SetRoad(IntVector2 a_cell, int32_t a_exits) {
  if (IsInWorkArray(a_cell)) m_roads[static_cast<size_t>(a_cell.X)][static_cast<size_t>(a_cell.Y)] = a_exits;
}

TileOccupant* RoadBuilder::Tile(IntVector2 a_cell) const {
  return m_grid.Cell(a_cell.X, a_cell.Y);
}
int32_t RoadBuilder::GetWallCode(IntVector2 a_cell) const {
  return m_grid.GetWallNeighbors(a_cell - m_grid.Origin());
}
void RoadBuilder::GetWallShapeAndRot(IntVector2 a_cell, WallType& a_type, int32_t& a_rotation) const {
  const auto neighbors = static_cast<size_t>(GetWallCode(a_cell));
  a_type = GridData::c_walls[neighbors];
  a_rotation = GridData::c_wallRot[neighbors];
}

// --- Steps of Build ---

void RoadBuilder::LayDefaultRoads() {
  for (int32_t x = 0; x < m_size.X; ++x) {
    for (int32_t y = 0; y < m_size.Y; ++y) {
      const IntVector2 cell(x, y);
      const int32_t exits = GetDefaultRoadTile(x, y);
      if (exits != 0 && CanLayDefaultRoad(cell, exits)) {
        SetRoad(cell, exits);
        m_roadCells.push_back(cell);
      }
      if (As<GateTileOccupant>(Tile(cell))) m_gateCells.push_back(cell);
    }
  }
}

bool RoadBuilder::CanLayDefaultRoad(IntVector2 a_cell, int32_t a_exits) const {
  TileOccupant* occupant = Tile(a_cell);
  if (!As<WallTileOccupant>(occupant)) return !As<BuildingTileOccupant>(occupant);
  // A road can only cross a straight wall at a right angle.
  const int32_t walls = GetWallCode(a_cell);
  if ((a_exits & c_alongX) == 0) return (walls & c_wallsAlongY) == 0;
  return (a_exits & c_alongY) == 0 && (walls & c_wallsAlongX) == 0;
}

void RoadBuilder::ReconnectRoadEnds() {
  for (const IntVector2 cell : m_roadCells) {
    for (int32_t direction = 0; direction < 4; ++direction) {
      const IntVector2 next = cell + RoadTileOccupant::s_dirOffset[static_cast<size_t>(direction)];
      if (!Has(Road(cell), 1 << direction) || Road(next) != 0) continue;
      const bool blockedByWall = As<WallTileOccupant>(Tile(next)) != nullptr;
      RemoveExits(cell, 1 << direction);
      std::vector<IntVector2> route = Search(cell, (direction + 3) & 3, Winding::Clockwise, blockedByWall);
      std::vector<IntVector2> other = Search(cell, (direction + 1) & 3, Winding::Anticlockwise, blockedByWall);
      if (route.empty() || (!other.empty() && other.size() <= route.size())) route = std::move(other);

      IntVector2 from = cell;
      for (const IntVector2 to : route) {
        const IntVector2 step = to - from;
        const int32_t exit = step.Y < 0   ? RoadTileOccupant::c_south
                             : step.Y > 0 ? RoadTileOccupant::c_north
                             : step.X > 0 ? RoadTileOccupant::c_east
                                          : RoadTileOccupant::c_west;
        AddExits(from, exit);
        AddExits(to, exit > 2 ? exit >> 2 : exit << 2);  // the opposite exit
        from = to;
      }
    }
  }
}

struct RoadBuilder::Route {
  Winding winding;
  bool blockedByWall;
  std::vector<IntVector2> cells{};
  std::vector<bool> isOnRoute{};  // index: cell
  int32_t steps = 0;
};

std::vector<IntVector2> RoadBuilder::Search(IntVector2 a_start, int32_t a_direction, Winding a_winding,
                                            bool a_blockedByWall) {
  Route route{a_winding, a_blockedByWall};
  route.isOnRoute.resize(static_cast<size_t>(m_size.X) * static_cast<size_t>(m_size.Y));
  RecSearch(route, a_start, a_direction, 0);
  return std::move(route.cells);
}

bool RoadBuilder::RecSearch(Route& a_route, IntVector2 a_from, int32_t a_direction, int32_t a_depth) {
  if (a_depth >= c_recurseLimit || ++a_route.steps > c_maxSteps) return false;
  const IntVector2 cell = a_from + RoadTileOccupant::s_dirOffset[static_cast<size_t>(a_direction)];
  if (cell.X < 0 || cell.Y < 0 || cell.X >= m_size.X || cell.Y >= m_size.Y) return false;
  const size_t index = static_cast<size_t>(cell.X) * static_cast<size_t>(m_size.Y) + static_cast<size_t>(cell.Y);
  if (a_route.isOnRoute[index]) return false;
  if (Road(cell) == 0) {
    TileOccupant* occupant = Tile(cell);
    if (As<WallTileOccupant>(occupant)) {
      // A route can only cross a straight wall at a right angle.
      const int32_t walls = GetWallCode(cell);
      const bool isAcross = (walls & (a_direction % 2 == 0 ? c_wallsAlongY : c_wallsAlongX)) == 0;
      if (a_route.blockedByWall || !isAcross) return false;
    } else if (As<BuildingTileOccupant>(occupant)) {
      return false;
    }
  }

  a_route.cells.push_back(cell);
  a_route.isOnRoute[index] = true;
  if (Road(cell) != 0) return true;
  const int32_t turn = a_route.winding == Winding::Clockwise ? 1 : 3;
  for (const int32_t direction : {a_direction + turn, a_direction, a_direction + 4 - turn}) {
    if (RecSearch(a_route, cell, direction & 3, a_depth + 1)) return true;
  }
  a_route.cells.pop_back();
  a_route.isOnRoute[index] = false;
  return false;
}

void RoadBuilder::MergeDoubledRoads() {
  for (int32_t x = 1; x < DEFAULT_ROADS_GRID_X - 1; ++x) {
    for (int32_t y = 1; y < DEFAULT_RAODS_GRID_Y - 1; ++y) {
      const IntVector2 cell(x, y);
      if (Road(cell) == c_alongX && Has(Road(cell + IntVector2(0, 1)), c_alongX)) MergeFrom(cell, {1, 0}, {0, 1});
      if (Road(cell) == c_alongY && Has(Road(cell + IntVector2(1, 0)), c_alongY)) MergeFrom(cell, {0, 1}, {1, 0});
    }
  }
}

// Removes the road that starts at a_cell as long as another road runs parallel to it, and connects both ends to that
// road.
void RoadBuilder::MergeFrom(IntVector2 a_cell, IntVector2 a_along, IntVector2 a_beside) {
  const bool isAlongX = a_along.X != 0;
  const int32_t straight = isAlongX ? c_alongX : c_alongY;
  const int32_t onward = isAlongX ? RoadTileOccupant::c_east : RoadTileOccupant::c_north;
  const int32_t back = isAlongX ? RoadTileOccupant::c_west : RoadTileOccupant::c_south;
  const int32_t over = isAlongX ? RoadTileOccupant::c_north : RoadTileOccupant::c_east;
  const int32_t overBack = isAlongX ? RoadTileOccupant::c_south : RoadTileOccupant::c_west;

  const IntVector2 before = a_cell - a_along;
  AddExits(before, over);
  RemoveExits(before, onward);
  AddExits(before + a_beside, overBack);
  IntVector2 cell = a_cell;
  do {
    SetRoad(cell, 0);
    cell = cell + a_along;
  } while (cell.X < DEFAULT_ROADS_GRID_X - 1 && cell.Y < DEFAULT_RAODS_GRID_Y - 1 && Road(cell) == straight &&
           Has(Road(cell + a_beside), straight));
  RemoveExits(cell, back);
  AddExits(cell, over);
  AddExits(cell + a_beside, overBack);
}

void RoadBuilder::Apply(RoadTileOccupant& a_road, int32_t a_exits) const {
  if (m_activeTown) {
    a_road.ModifyExitCodes(a_exits);
  } else {
    a_road.SetExitCodesNonInstance(a_exits);
  }
}

void RoadBuilder::WriteGrid() {
  for (int32_t x = 0; x < m_size.X; ++x) {
    for (int32_t y = 0; y < m_size.Y; ++y) {
      const IntVector2 cell(x, y);
      const int32_t exits = Road(cell);
      TileOccupant* occupant = Tile(cell);
      if (auto* road = As<RoadTileOccupant>(occupant)) {
        Apply(*road, exits);
      } else if (exits != 0 && As<WallTileOccupant>(occupant)) {
        WriteGate(As<WallTileOccupant>(occupant), cell, exits);
      } else if (exits != 0 && !occupant) {
        const auto code = static_cast<size_t>(exits);
        m_grid.SetCell(x, y,
                       New<RoadTileOccupant>(cell - m_grid.Origin(), RoadTileOccupant::s_shapeLookup[code],
                                             RoadTileOccupant::s_rotLookup[code], -1, true, m_town.Game));
      }
    }
  }
}

void RoadBuilder::WriteGate(Ref<WallTileOccupant> a_wall, IntVector2 a_cell, int32_t a_exits) {
  const int32_t walls = GetWallCode(a_cell);
  const bool isAlongX = walls != 0 ? (walls & c_wallsAlongY) == 0 : a_exits == c_alongY;
  const int32_t rotation = isAlongX ? 1 : 0;
  const IntVector2 tile = a_cell - m_grid.Origin();
  Ref<GateTileOccupant> gate = As<GateTileOccupant>(a_wall);
  if (!gate) {
    m_town.RemoveBuilding(*a_wall, false, true);
    gate = New<GateTileOccupant>(tile, rotation, nullptr, m_town);
    m_town.AddBuilding(gate, true);
  }
  if (!gate->RoadTile()) {
    gate->SetRoadTile(New<RoadTileOccupant>(tile, RoadTileOccupant::Shape::Straight, rotation, -1, false, m_town.Game));
    gate->BuildingInstance()->View().SetTileVisible(false);
  }
  Apply(*gate->RoadTile(), a_exits);
}

void RoadBuilder::CloseGatesWithoutRoad() {
  for (const IntVector2 cell : m_gateCells) {
    Ref<WallTileOccupant> wall = As<WallTileOccupant>(Tile(cell));
    if (!wall || Road(cell) != 0) continue;
    WallType type;
    int32_t rotation;
    GetWallShapeAndRot(cell, type, rotation);
    const bool isGate = As<GateTileOccupant>(wall) != nullptr;
    if (isGate) {
      m_town.RemoveBuilding(*wall, false, true);
      wall = New<WallTileOccupant>(nullptr, cell - m_grid.Origin(), rotation);
    }
    wall->ChangeShape(type, m_town, rotation);
    if (isGate) m_town.AddBuilding(wall, true);
  }
}

}  // namespace qorv
