#include "simulation/town/grid/GridData.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>
#include <stdexcept>

#include "foundation/logging/Log.h"
#include "foundation/math/FixedMath.h"
#include "foundation/types/QuickAs.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/land/TowerDeploymentArea.h"
#include "simulation/units/AttackPlaces.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/navigation/QuadNavTree.h"
#include "simulation/units/navigation/QuadPath.h"

namespace qorv {

LogSubSystem& GridData::SubSys = LogSubSystem::Create("GridData", LogLevel::All, LogLevel::Status);

GridData::GridData() : m_pathFinder(std::make_unique<QuadPath>()) {}
GridData::~GridData() = default;

// --- Size and coordinates ---

void GridData::CreateGrid(TownData& a_townData) {
  m_gridSize = {std::max(a_townData.Columns(), 0), std::max(a_townData.Rows(), 0)};
  m_grid.assign(static_cast<size_t>(m_gridSize.X) * static_cast<size_t>(m_gridSize.Y), nullptr);
  m_origin = {m_gridSize.X >> 1, m_gridSize.Y >> 1};
  SetBounds(0, m_gridSize.X, 0, m_gridSize.Y);
  CreateNavTree(a_townData);
  m_dataPackedForSerialization = true;
}

void GridData::Resize(TownData& a_townData, int32_t a_width, int32_t a_height) {
  const IntVector2 newSize(std::max(a_width, 0), std::max(a_height, 0));
  if (newSize == m_gridSize) return;
  const IntVector2 oldSize = m_gridSize;
  const IntVector2 shift(newSize.X / 2 - oldSize.X / 2, newSize.Y / 2 - oldSize.Y / 2);
  const auto isInside = [&](int32_t a_column, int32_t a_row) {
    return a_column + shift.X >= 0 && a_row + shift.Y >= 0 && a_column + shift.X < newSize.X &&
           a_row + shift.Y < newSize.Y;
  };
  // Removes occupants that lie partly outside of the new size.
  for (int32_t column = 0; column < oldSize.X; ++column) {
    for (int32_t row = 0; row < oldSize.Y; ++row) {
      if (!isInside(column, row)) RemoveOccupant(Cell(column, row), false, true, false, true, true);
    }
  }

  std::vector<Ref<TileOccupant>> old = std::move(m_grid);
  m_grid.assign(static_cast<size_t>(newSize.X) * static_cast<size_t>(newSize.Y), nullptr);
  m_gridSize = newSize;
  m_origin = {newSize.X >> 1, newSize.Y >> 1};
  SetBounds(0, newSize.X, 0, newSize.Y);
  for (int32_t column = 0; column < oldSize.X; ++column) {
    for (int32_t row = 0; row < oldSize.Y; ++row) {
      if (!isInside(column, row)) continue;
      const size_t from = static_cast<size_t>(column) * static_cast<size_t>(oldSize.Y) + static_cast<size_t>(row);
      SetCell(column + shift.X, row + shift.Y, std::move(old[from]));
    }
  }
  AddEmptyTiles();
  CutRoadsAtEdges();
  RebuildRoadTileList(true);
  RebuildNavTree(a_townData);
}

void GridData::CutRoadsAtEdges() {
  const auto cut = [this](int32_t a_column, int32_t a_row, int32_t a_exit) {
    auto* road = As<RoadTileOccupant>(Cell(a_column, a_row));
    if (road && (road->ExitCodes() & a_exit) != 0) road->SetExitCodes(road->ExitCodes() & ~a_exit);
  };
  for (int32_t column = 0; column < m_gridSize.X; ++column) {
    cut(column, 0, RoadTileOccupant::c_south);
    cut(column, m_gridSize.Y - 1, RoadTileOccupant::c_north);
  }
  for (int32_t row = 0; row < m_gridSize.Y; ++row) {
    cut(0, row, RoadTileOccupant::c_west);
    cut(m_gridSize.X - 1, row, RoadTileOccupant::c_east);
  }
}

void GridData::SetBounds(int32_t a_xMin, int32_t a_xMax, int32_t a_yMin, int32_t a_yMax) {
  m_validTileMinX = a_xMin;
  m_validTileMaxX = a_xMax;
  m_validTileMinY = a_yMin;
  m_validTileMaxY = a_yMax;
}
bool GridData::WithinGridBounds(IntVector2 a_tile) const {
  const IntVector2 cell = a_tile + m_origin;
  return cell.X >= m_validTileMinX && cell.X < m_validTileMaxX && cell.Y >= m_validTileMinY && cell.Y < m_validTileMaxY;
}

IntVector2 GridData::WorldToGridCoordinatesFloorInt(float a_x, float a_z) {
  return {FixedValue::Truncate(std::floor(a_x / 11.0f)), FixedValue::Truncate(std::floor(a_z / 11.0f))};
}

static FixedValue AlignToTileCenter(FixedValue a_value) {
  const int32_t half = FixedMath::Round(a_value / HALF_TILE_SIZE).ToInt();
  const int32_t sign = FixedMath::Sign(a_value).ToInt();
  const bool isOdd = half % 2 != 0;
  const FixedValue first = FixedValue(isOdd ? half : half + sign) * HALF_TILE_SIZE;
  const FixedValue second = FixedValue(isOdd ? half + 2 * sign : half - sign) * HALF_TILE_SIZE;
  return FixedMath::Abs(first - a_value) < FixedMath::Abs(second - a_value) ? first : second;
}
void GridData::AlignToTileCenter(FixedVector2& a_position) {
  a_position = {qorv::AlignToTileCenter(a_position.x), qorv::AlignToTileCenter(a_position.y)};
}
void GridData::AlignToTileCenter(FixedVector3& a_position) {
  a_position.x = qorv::AlignToTileCenter(a_position.x);
  a_position.z = qorv::AlignToTileCenter(a_position.z);
}

FixedVector3 GridData::ClampPointToGridBounds(FixedVector3 a_position) const {
  const FixedVector2 origin = OriginFixed();
  const FixedVector2 end = GridSizeFixed() - origin;
  return {FixedMath::Clamp(a_position.x, -origin.x * TILE_SIZE, end.x * TILE_SIZE), FixedValue::ZERO,
          FixedMath::Clamp(a_position.z, -origin.y * TILE_SIZE, end.y * TILE_SIZE)};
}

// --- Occupants ---

void GridData::SetCell(int32_t a_column, int32_t a_row, Ref<TileOccupant> a_occupant) {
  if (!IsCell(a_column, a_row)) return;
  const auto* building = QuickAs<BuildingTileOccupant>(a_occupant.Get());
  const BuildingData* record = building ? building->BuildingData() : nullptr;
  if (record && record->m_buildingId > m_nextBuildingId) {
    m_freeBuildingIdsEnd = std::min(m_freeBuildingIdsEnd, record->m_buildingId);
  }
  m_grid[Index(a_column, a_row)] = std::move(a_occupant);
}

// Returns null if the grid belongs to another town, which can be loaded while the current one is shown.
static TownInstance* CurrentTownOf(const BuildingInstance* a_building, const GridData& a_grid) {
  TownInstance* town = a_building && a_building->Game ? a_building->Game->CurrentTown.Get() : nullptr;
  return town && town->Data->Grid == &a_grid ? town : nullptr;
}

std::vector<Ref<TileOccupant>> GridData::FindReplaced(const TileOccupant& a_occupant) const {
  const IntVector2 at = a_occupant.GridPos;
  const int32_t width = a_occupant.Width();
  const int32_t height = a_occupant.Height();
  std::vector<Ref<TileOccupant>> replaced;
  for (int32_t row = height - 1; row >= 0; --row) {
    for (int32_t column = width - 1; column >= 0; --column) {
      const IntVector2 tile = at + IntVector2(column, row);
      const IntVector2 cell = tile + m_origin;
      if (!IsCell(cell.X, cell.Y)) {
        throw std::runtime_error(a_occupant.ToString() + " lies outside of the grid");
      }
      TileOccupant* other = GetOccupant(tile);
      if (!other || std::find(replaced.begin(), replaced.end(), other) != replaced.end()) continue;
      const bool isWithin = column + other->Width() <= width && row + other->Height() <= height &&
                            other->GridPos.X >= at.X && other->GridPos.Y >= at.Y;
      if (!isWithin) {
        throw std::runtime_error("Can't overlap tiles - " + a_occupant.ToString() + " overlaps with " +
                                 other->ToString());
      }
      replaced.push_back(other);
    }
  }
  return replaced;
}

void GridData::AddOccupant(Ref<TileOccupant> a_occupant, bool a_rebuildPathData, bool a_addToPathGrid) {
  if (!a_occupant) return;
  for (const Ref<TileOccupant>& other : FindReplaced(*a_occupant)) {
    // A gate keeps the road on which it is built.
    const auto* road = As<RoadTileOccupant>(other.Get());
    const bool keepsRoad = As<GateTileOccupant>(a_occupant.Get()) && road && !road->IsEmptyPlot();
    RemoveOccupant(other, false, !keepsRoad, false, true, true);
  }
  const IntVector2 cell = a_occupant->GridPos + m_origin;
  for (int32_t row = 0; row < a_occupant->Height(); ++row) {
    for (int32_t column = 0; column < a_occupant->Width(); ++column) {
      SetCell(cell.X + column, cell.Y + row, a_occupant);
    }
  }

  TownViewPort::Get().CreateShapeMeshes();
  m_needToCheckRoads = true;
  if (a_addToPathGrid) AddPathNodeOccupant(*a_occupant, false);
  if (auto* building = As<BuildingTileOccupant>(a_occupant.Get()); building && building->BuildingData()) {
    BuildingData& record = *building->BuildingData();
    record.m_isPlaced = true;
    if (TownInstance* town = CurrentTownOf(building->BuildingInstance(), *this)) {
      for (const Ref<TowerDeploymentAreaInstance>& area : town->m_towerDeployAreas) {
        if (!area->CanPlaceBuilding(record, building->GridPos)) continue;
        area->PlaceBuilding(record);
        break;
      }
    }
  }
  if (a_rebuildPathData && a_addToPathGrid) RebuildPathData();
  OccupantAdded.Raise();
}

void GridData::RemoveOccupant(Ref<TileOccupant> a_occupant, bool a_rebuildPathData, bool a_destroy,
                              bool a_replaceWithEmpty, bool a_activeTown, bool a_removeFromPathGrid) {
  if (!a_occupant) return;
  const IntVector2 tile = a_occupant->GridPos;
  auto* gate = As<GateTileOccupant>(a_occupant.Get());
  if (gate && a_replaceWithEmpty && gate->RoadTile()) {
    SetCell(tile.X + m_origin.X, tile.Y + m_origin.Y, gate->RoadTile());
    gate->SetRoadTile(nullptr);
  } else {
    for (int32_t row = a_occupant->Height() - 1; row >= 0; --row) {
      for (int32_t column = a_occupant->Width() - 1; column >= 0; --column) {
        const IntVector2 at = tile + IntVector2(column, row);
        if (!IsCell(at.X + m_origin.X, at.Y + m_origin.Y)) continue;
        SetCell(at.X + m_origin.X, at.Y + m_origin.Y, a_replaceWithEmpty ? EmptyPlot(at, a_activeTown) : nullptr);
      }
    }
  }
  if (a_destroy) a_occupant->Destroy();
  m_needToCheckRoads = true;
  if (a_removeFromPathGrid) {
    RemovePathNodeOccupant(*a_occupant, false);
    if (a_rebuildPathData) RebuildPathData();
  }
  if (auto* building = As<BuildingTileOccupant>(a_occupant.Get()); building && building->BuildingData()) {
    BuildingData& record = *building->BuildingData();
    TownInstance* town = CurrentTownOf(building->BuildingInstance(), *this);
    if (TowerDeploymentAreaInstance* area = town ? town->GetTowerDeployAreasByID(record.TowerAreaID) : nullptr) {
      area->RemoveBuilding(record);
    }
  }
  OccupantRemoved.Raise();
}

Ref<TileOccupant> GridData::EmptyPlot(IntVector2 a_tile, bool a_createMesh) const {
  return New<RoadTileOccupant>(a_tile, RoadTileOccupant::Shape::Empty, 0, -1, a_createMesh, m_game);
}

void GridData::AddEmptyTiles() {
  for (int32_t row = 0; row < m_gridSize.Y; ++row) {
    for (int32_t column = 0; column < m_gridSize.X; ++column) {
      if (!Cell(column, row)) SetCell(column, row, EmptyPlot(IntVector2(column, row) - m_origin, false));
    }
  }
}

// --- Lists ---

bool GridData::HasBuildings() const {
  return std::any_of(m_grid.begin(), m_grid.end(),
                     [](const Ref<TileOccupant>& a_cell) { return As<BuildingTileOccupant>(a_cell.Get()) != nullptr; });
}

std::vector<Ref<BuildingData>> GridData::AllBuildings() const {
  std::vector<Ref<BuildingData>> all = Buildings;
  all.insert(all.end(), DefenseBuildings.begin(), DefenseBuildings.end());
  return all;
}

// Visits each occupant once, at the cell of its GridPos.
template <class T, class Visit>
void GridData::ForEach(Visit a_visit) const {
  for (int32_t row = 0; row < m_gridSize.Y; ++row) {
    for (int32_t column = 0; column < m_gridSize.X; ++column) {
      T* occupant = QuickAs<T>(Cell(column, row));
      if (occupant && occupant->GridPos + m_origin == IntVector2(column, row) && a_visit(*occupant)) return;
    }
  }
}

template <class T>
std::vector<Ref<T>> GridData::All() const {
  std::vector<Ref<T>> all;
  ForEach<T>([&](T& a_occupant) {
    all.push_back(&a_occupant);
    return false;
  });
  return all;
}

std::vector<Ref<BuildingTileOccupant>> GridData::GetBuildings(bool a_includeWalls) const {
  std::vector<Ref<BuildingTileOccupant>> all = All<BuildingTileOccupant>();
  if (!a_includeWalls)
    std::erase_if(all, [](const auto& a_building) { return QuickAs<WallTileOccupant>(a_building.Get()); });
  return all;
}
std::vector<Ref<RoadTileOccupant>> GridData::GetRoads() const {
  return All<RoadTileOccupant>();
}
std::vector<Ref<WallTileOccupant>> GridData::GetWalls() const {
  return All<WallTileOccupant>();
}

// Returns the first match that is not a wall.
template <class Test>
BuildingTileOccupant* GridData::FindFirstBuilding(Test a_test) const {
  BuildingTileOccupant* found = nullptr;
  ForEach<BuildingTileOccupant>([&](BuildingTileOccupant& a_building) {
    if (QuickAs<WallTileOccupant>(&a_building) || !a_test(a_building)) return false;
    found = &a_building;
    return true;
  });
  return found;
}

BuildingTileOccupant* GridData::FindBuilding(int32_t a_buildingId) const {
  return FindFirstBuilding([&](const BuildingTileOccupant& a_building) {
    return a_building.BuildingInstance() && a_building.BuildingInstance()->InstanceID() == a_buildingId;
  });
}
BuildingTileOccupant* GridData::FindBuilding(const BuildingInstance* a_instance) const {
  return FindFirstBuilding(
      [&](const BuildingTileOccupant& a_building) { return a_building.BuildingInstance() == a_instance; });
}
BuildingTileOccupant* GridData::FindBuilding(const std::string& a_identifier) const {
  return FindFirstBuilding([&](const BuildingTileOccupant& a_building) {
    return a_building.Template() && a_building.Template()->Identifier() == a_identifier;
  });
}
std::vector<Ref<BuildingTileOccupant>> GridData::FindTowerCopies(int32_t a_templateId) const {
  std::vector<Ref<BuildingTileOccupant>> copies = GetBuildings(false);
  std::erase_if(copies, [&](const Ref<BuildingTileOccupant>& a_building) {
    return !a_building->Template() || a_building->Template()->TemplateID != a_templateId;
  });
  return copies;
}
WallTileOccupant* GridData::FindWall(const BuildingInstance* a_instance) const {
  WallTileOccupant* found = nullptr;
  ForEach<WallTileOccupant>([&](WallTileOccupant& a_wall) {
    if (a_wall.BuildingInstance() == a_instance) found = &a_wall;
    return found != nullptr;
  });
  return found;
}

// Returns the next id that no building of this grid has. Only searches the grid after the known range of free ids has
// been used up.
int32_t GridData::AllocBuildingId() {
  m_nextBuildingId = FixedValue::Wrap(int64_t{m_nextBuildingId} + 1);
  if (m_nextBuildingId > 0 && m_nextBuildingId < m_freeBuildingIdsEnd) return m_nextBuildingId;
  std::set<int32_t> taken = {0};
  ForEach<BuildingTileOccupant>([&](const BuildingTileOccupant& a_building) {
    if (a_building.BuildingData()) taken.insert(a_building.BuildingData()->m_buildingId);
    return false;
  });
  for (const Ref<BuildingData>& record : m_unplaced) taken.insert(record->m_buildingId);
  while (taken.contains(m_nextBuildingId)) m_nextBuildingId = FixedValue::Wrap(int64_t{m_nextBuildingId} + 1);
  const auto next = taken.upper_bound(m_nextBuildingId);
  m_freeBuildingIdsEnd = next == taken.end() ? std::numeric_limits<int32_t>::max() : *next;
  return m_nextBuildingId;
}

// --- Views ---

void GridData::CreateMeshes() {
  for (int32_t row = 0; row < m_gridSize.Y; ++row) {
    for (int32_t column = 0; column < m_gridSize.X; ++column) {
      TileOccupant* occupant = Cell(column, row);
      if (occupant && occupant->NeedCreateMesh()) occupant->CreateMesh();
    }
  }
  CommitRoadShapes();
}

void GridData::CommitRoadShapes() {
  const auto commit = [](RoadTileOccupant& a_road) { a_road.SetShape(a_road.OccupantShape()); };
  for (const Ref<TileOccupant>& cell : m_grid) {
    if (auto* road = As<RoadTileOccupant>(cell.Get())) commit(*road);
    if (auto* gate = As<GateTileOccupant>(cell.Get()); gate && gate->RoadTile()) commit(*gate->RoadTile());
  }
}

void GridData::DestroyMeshes() {
  for (const Ref<TileOccupant>& cell : m_grid) {
    if (cell) cell->Destroy();
  }
}

void GridData::ChangeBuilding(InterfaceRef<BuildingView> a_newObject, const BuildingInstance* a_instance) {
  ForEach<BuildingTileOccupant>([&](BuildingTileOccupant& a_building) {
    if (a_building.BuildingInstance() != a_instance) return false;
    a_building.ReplaceObject(a_newObject);
    return true;
  });
}

void GridData::ReplaceBuildingLocation(BuildingView* a_object) const {
  const BuildingTemplate* kind = a_object ? a_object->Template() : nullptr;
  const std::optional<IntVector2> tile = a_object ? a_object->ParentPos() : std::nullopt;
  if (kind && tile) a_object->SetPosition(kind->GetBuildingPositionForTilePosition(*tile).ToVector());
}

}  // namespace qorv
