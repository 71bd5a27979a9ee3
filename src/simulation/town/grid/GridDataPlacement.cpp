// Checks where buildings and walls can be placed, and finds the buildings around a point.
#include <algorithm>

#include "foundation/types/QuickAs.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingPlacementEventData.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/land/TowerDeploymentArea.h"
#include "simulation/units/navigation/QuadNavTree.h"

namespace qorv {

static constexpr int32_t c_border = 4;  // free tiles at each edge
static constexpr int32_t c_searchRadius = 15;

bool GridData::CheckGridPlacementBounds(int32_t a_column, int32_t a_row, int32_t a_width, int32_t a_height) const {
  return a_column >= c_border && a_row >= c_border && a_column + a_width <= m_gridSize.X - c_border &&
         a_row + a_height <= m_gridSize.Y - c_border;
}
bool GridData::IsWithinGridPlacementBounds(IntVector2 a_tile, int32_t a_width, int32_t a_height) const {
  return CheckGridPlacementBounds(a_tile.X + m_origin.X, a_tile.Y + m_origin.Y, a_width, a_height);
}
bool GridData::IsBuildingEntirelyOnGrid(const BuildingInstance& a_instance, IntVector2 a_tile) const {
  const IntVector2 cell = a_tile + m_origin;
  const IntVector2 end = cell + a_instance.Template()->Dimension;
  return cell.X >= 0 && cell.Y >= 0 && end.X <= m_gridSize.X && end.Y <= m_gridSize.Y;
}

// a_blocks is called for each occupant and returns true if it blocks the area. Empty cells never block.
template <class Blocks>
bool GridData::IsFree(IntVector2 a_tile, IntVector2 a_size, Blocks a_blocks) const {
  if (!IsWithinGridPlacementBounds(a_tile, a_size.X, a_size.Y)) return false;
  for (int32_t row = a_size.Y - 1; row >= 0; --row) {
    for (int32_t column = a_size.X - 1; column >= 0; --column) {
      TileOccupant* occupant = GetOccupant(a_tile + IntVector2(column, row));
      if (occupant && a_blocks(*occupant)) return false;
    }
  }
  return true;
}

static bool IsBeingMoved(const WallTileOccupant& a_wall) {
  return a_wall.BuildingInstance() && a_wall.BuildingInstance()->View().IsBeingMoved();
}
// Returns true for a road, unless a_template is a gate, which can be built on it.
static bool IsRoadInTheWay(const TileOccupant& a_occupant, const BuildingTemplate& a_template) {
  const auto& road = static_cast<const RoadTileOccupant&>(a_occupant);
  return !road.IsEmptyPlot() && a_template.BuildingClass() != BuildingClass::Gate;
}

bool GridData::CanPlaceBuilding(const BuildingInstance& a_instance, IntVector2 a_tile) const {
  const BuildingTemplate& kind = *a_instance.Template();
  const bool isFree = IsFree(a_tile, kind.Dimension, [&](TileOccupant& a_occupant) {
    const auto* building = As<BuildingTileOccupant>(&a_occupant);
    if (!building || building->BuildingInstance() == &a_instance) return false;
    const auto* wall = As<WallTileOccupant>(&a_occupant);
    return !wall || !IsBeingMoved(*wall);
  });
  if (!isFree) return false;
  if (a_instance.Data->StarBuilding() || !kind.RequiresTowerDeploymentArea()) return true;
  const TownInstance* town = a_instance.Game ? a_instance.Game->CurrentTown.Get() : nullptr;
  if (!town || town->m_towerDeployAreas.empty()) return true;
  return std::any_of(town->m_towerDeployAreas.begin(), town->m_towerDeployAreas.end(),
                     [&](const auto& a_area) { return a_area->CanPlaceBuilding(*a_instance.Data, a_tile); });
}

bool GridData::IsValidBuildingPlacement(const BuildingInstance* a_instance, IntVector2 a_tile) const {
  return a_instance && CanPlaceBuilding(*a_instance, a_tile);
}

bool GridData::CanPlaceBuilding(const BuildingTemplate& a_template, int32_t a_buildingId, IntVector2 a_tile) const {
  return IsFree(a_tile, a_template.Dimension, [&](TileOccupant& a_occupant) {
    const auto* building = As<BuildingTileOccupant>(&a_occupant);
    if (!building) return IsRoadInTheWay(a_occupant, a_template);
    if (As<WallTileOccupant>(&a_occupant)) return building->BuildingData()->m_isPlaced;
    return !building->BuildingInstance() || building->BuildingInstance()->InstanceID() != a_buildingId;
  });
}

bool GridData::CanPlaceWallGroup(IntVector2 a_tile, int32_t a_width, int32_t a_height) const {
  return IsFree(a_tile, {a_width, a_height}, [](TileOccupant& a_occupant) {
    const auto* wall = As<WallTileOccupant>(&a_occupant);
    return wall ? !IsBeingMoved(*wall) : As<BuildingTileOccupant>(&a_occupant) != nullptr;
  });
}

bool GridData::IsAreaEmpty(const BuildingTemplate& a_template, IntVector2 a_tile) const {
  return IsFree(a_tile, a_template.Dimension, [&](TileOccupant& a_occupant) {
    return As<BuildingTileOccupant>(&a_occupant) || IsRoadInTheWay(a_occupant, a_template);
  });
}

IntVector2 GridData::FindInSquares(IntVector2 a_tile, const std::function<bool(IntVector2)>& a_test) {
  for (int32_t radius = 1; radius <= c_searchRadius; ++radius) {
    for (const IntVector2 direction : {IntVector2(1, 1), {-1, -1}, {1, -1}, {-1, 1}}) {
      for (int32_t x = 0; x <= radius; ++x) {
        for (int32_t y = 0; y <= radius; ++y) {
          const IntVector2 tile = a_tile + IntVector2(x * direction.X, y * direction.Y);
          if (a_test(tile)) return tile;
        }
      }
    }
  }
  return a_tile;
}

IntVector2 GridData::FindEmptyArea(IntVector2 a_tile, const BuildingTemplate& a_template) const {
  return FindInSquares(a_tile, [&](IntVector2 a_at) { return IsAreaEmpty(a_template, a_at); });
}

IntVector2 GridData::GenerateWorldToGridCoordinates(FixedValue a_worldX, FixedValue a_worldZ,
                                                    BuildingPlacementEventData* a_eventData) const {
  const IntVector2 tile = WorldToGridCoordinates({a_worldX, FixedValue::ZERO, a_worldZ});
  if (a_eventData && a_eventData->Instance) {
    const BuildingInstance& building = *a_eventData->Instance;
    a_eventData->IsHoveringAboveGrid = IsBuildingEntirelyOnGrid(building, tile);
    a_eventData->IsValidPosition = a_eventData->IsHoveringAboveGrid && CanPlaceBuilding(building, tile);
  }
  return tile;
}

Vector2 GridData::EvaluateNewBuildingPosition(BuildingPlacementEventData& a_eventData) const {
  const Vector3 position = a_eventData.GridDetectionPosition;
  a_eventData.GridPosition = GenerateWorldToGridCoordinates(position.x, position.z, &a_eventData);
  return {static_cast<float>(a_eventData.GridPosition.X) * 11.0f,
          static_cast<float>(a_eventData.GridPosition.Y) * 11.0f};
}

void GridData::GetBuildingsInSquare(FixedVector3 a_position, FixedValue a_radius,
                                    TargetableInstance::TargetingFlags a_flags,
                                    std::vector<Ref<BuildingInstance>>& a_output) const {
  const auto cell = [](FixedValue a_at, int32_t a_origin, int32_t a_count) {
    return std::clamp((a_at / TILE_SIZE).ToInt() + a_origin, 0, std::max(a_count - 1, 0));
  };
  const int32_t left = cell(a_position.x - a_radius, m_origin.X, m_gridSize.X);
  const int32_t right = cell(a_position.x + a_radius, m_origin.X, m_gridSize.X);
  const int32_t top = cell(a_position.z + a_radius, m_origin.Y, m_gridSize.Y);
  for (int32_t row = cell(a_position.z - a_radius, m_origin.Y, m_gridSize.Y); row <= top; ++row) {
    for (int32_t column = left; column <= right; ++column) {
      const auto* occupant = QuickAs<BuildingTileOccupant>(Cell(column, row));
      BuildingInstance* building = occupant ? occupant->BuildingInstance() : nullptr;
      if (!building || !building->CanBeTargeted(a_flags)) continue;
      if (std::find(a_output.begin(), a_output.end(), building) == a_output.end()) a_output.push_back(building);
    }
  }
}

}  // namespace qorv
