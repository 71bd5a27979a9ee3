// The walls, gates and roads of the grid.
#include "simulation/game/RandomManager.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/navigation/QuadNavTree.h"

namespace qorv {

const std::array<WallType, 16> GridData::c_walls = [] {
  constexpr WallType line = WallType::Straight, corner = WallType::Corner, tee = WallType::Tee;
  return std::array{line, line,   line, corner, line,   line, corner, tee,
                    line, corner, line, tee,    corner, tee,  tee,    WallType::Cross};
}();
const std::array<uint8_t, 16> GridData::c_wallRot{1, 0, 1, 1, 0, 0, 0, 1, 1, 2, 1, 2, 3, 3, 0, 0};

bool GridData::IsWall(IntVector2 a_tile) const {
  return As<WallTileOccupant>(GetOccupant(a_tile)) != nullptr;
}

int32_t GridData::GetWallNeighbors(IntVector2 a_tile) const {
  return (IsWall(a_tile + IntVector2(0, -1)) ? 1 : 0) | (IsWall(a_tile + IntVector2(1, 0)) ? 2 : 0) |
         (IsWall(a_tile + IntVector2(0, 1)) ? 4 : 0) | (IsWall(a_tile + IntVector2(-1, 0)) ? 8 : 0);
}

BuildingTemplate* GridData::FindWallTemplateAndRotation(IntVector2 a_tile, int32_t& a_rotation,
                                                        bool a_generateDefault) const {
  const auto neighbors = static_cast<size_t>(GetWallNeighbors(a_tile));
  a_rotation = c_wallRot[neighbors];
  if (neighbors == 0 && !a_generateDefault) return nullptr;
  return BuildingManager::Get().GetWallTemplate(c_walls[neighbors]).Get();
}

int32_t GridData::GetGateRotation(IntVector2 a_tile) const {
  const int32_t neighbors = GetWallNeighbors(a_tile);
  if ((neighbors & 5) == 5) return 0;
  if ((neighbors & 10) == 10) return 1;
  if ((neighbors & 5) != 0) return 0;
  if ((neighbors & 10) != 0) return 1;
  const auto* road = As<RoadTileOccupant>(GetOccupant(a_tile));
  return road && !road->IsEmptyPlot() ? (road->Rotation() + 1) % 4 : 1;
}

void GridData::GetGateRotation(IntVector2 a_tile, int32_t& a_rotation) const {
  const auto isRoad = [&](int32_t a_x, int32_t a_y) {
    return As<RoadTileOccupant>(GetOccupant(a_tile + IntVector2(a_x, a_y))) != nullptr;
  };
  const int alongY = isRoad(0, 1) + isRoad(0, -1);
  const int alongX = isRoad(1, 0) + isRoad(-1, 0);
  if (alongY == 2) {
    a_rotation = 1;
  } else if (alongX == 2) {
    a_rotation = 0;
  } else {
    a_rotation = alongY == 1 ? 1 : alongX == 1 ? 0 : -1;
  }
}

void GridData::UpdateAdjacentWalls(IntVector2 a_tile, const BuildingView* /*a_object*/) {
  for (const IntVector2 offset : {IntVector2(0, 1), {0, -1}, {1, 0}, {-1, 0}}) {
    auto* wall = As<WallTileOccupant>(GetOccupant(a_tile + offset));
    if (!wall || TownViewPort::Get().IsSelectedWall(wall->BuildingInstance())) continue;
    wall->Update(*this);
  }
}

// Marks the tiles of a straight row of walls as solid, so that the tree can merge them into few nodes.
void GridData::SimplifyStraightWallSections() {
  const auto isStraight = [this](int32_t a_column, int32_t a_row) {
    const auto* wall = As<WallTileOccupant>(Cell(a_column, a_row));
    return wall && wall->IsStraightWall();
  };
  for (const Ref<WallTileOccupant>& wall : GetWalls()) {
    if (As<GateTileOccupant>(wall.Get())) continue;
    const IntVector2 cell = wall->GridPos + m_origin;
    const bool isAlongY = isStraight(cell.X, cell.Y - 1) && isStraight(cell.X, cell.Y + 1);
    const bool isAlongX = isStraight(cell.X - 1, cell.Y) && isStraight(cell.X + 1, cell.Y);
    if (isAlongY != isAlongX) AddTileToQuadTree(wall->GridPos.X, wall->GridPos.Y, LeafType::Wall);
  }
}

// --- Roads ---

bool GridData::IsRoadTile(int32_t a_x, int32_t a_y, bool a_includeGates) const {
  TileOccupant* occupant = GetOccupant(a_x, a_y);
  const auto* road = As<RoadTileOccupant>(occupant);
  const auto* gate = a_includeGates ? As<GateTileOccupant>(occupant) : nullptr;
  if (gate) road = gate->RoadTile();
  return road && !road->IsEmptyPlot();
}

void GridData::RebuildRoadTileList(bool a_force) {
  if (!HasCells() || !(a_force || m_needToCheckRoads)) return;
  m_allRoadTiles = GetRoads();
  const auto isPlot = [](const Ref<RoadTileOccupant>& a_road) { return a_road->IsEmptyPlot(); };
  if (!std::all_of(m_allRoadTiles.begin(), m_allRoadTiles.end(), isPlot)) std::erase_if(m_allRoadTiles, isPlot);
  m_needToCheckRoads = false;
}

RoadTileOccupant* GridData::GetRandomRoadTile(RandomManager& a_random) const {
  if (m_allRoadTiles.empty()) return nullptr;
  return m_allRoadTiles[static_cast<size_t>(a_random.NextInt(0, static_cast<int32_t>(m_allRoadTiles.size())))].Get();
}

}  // namespace qorv
