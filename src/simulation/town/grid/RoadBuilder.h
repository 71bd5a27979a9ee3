// Lays the roads of a town whose roads route themselves: after loading, and after each change of the town. It starts
// from the same layout everywhere, leads the roads around what stands in their way, joins roads that run side by side,
// and makes gates where roads cross walls. The same town always gets the same roads.
//
//   RoadBuilder(town).Build();
#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/IntVector2.h"

namespace qorv {

class BuildingTileOccupant;
class GridData;
class LogSubSystem;
class RoadTileOccupant;
class TileOccupant;
class TownInstance;
class WallTileOccupant;
enum class WallType : int32_t;

class RoadBuilder {
 public:
  enum class Winding : int32_t { Clockwise, Anticlockwise };

  static constexpr int32_t DEFAULT_ROADS_GRID_X = 32;
  static constexpr int32_t DEFAULT_RAODS_GRID_Y = 32;
  static const std::string_view DEFAULT_ROADS;  // in the form of stored layouts
  static constexpr int32_t c_recurseLimit = 200;
  static LogSubSystem& SubSys;

  // a_activeTown: the town is shown, and its meshes follow.
  explicit RoadBuilder(TownInstance& a_town, bool a_activeTown = true);

  void Build();

  // These speak of cells of the grid's array.
  int32_t GetDefaultRoadTile(int32_t a_x, int32_t a_y) const;
  int32_t GetWallCode(IntVector2 a_cell) const;
  void GetWallShapeAndRot(IntVector2 a_cell, WallType& a_type, int32_t& a_rotation) const;
  // A way from the start to a road, without the start, its last step at the end; empty when there is none.
  std::vector<IntVector2> Search(IntVector2 a_start, int32_t a_direction, Winding a_winding, bool a_blockedByWall);

 private:
  struct Route;

  int32_t Road(IntVector2 a_cell) const;  // its exits; none outside of the default layout's size
  void AddExits(IntVector2 a_cell, int32_t a_exits) { SetRoad(a_cell, Road(a_cell) | a_exits); }
  void RemoveExits(IntVector2 a_cell, int32_t a_exits) { SetRoad(a_cell, Road(a_cell) & ~a_exits); }
  void SetRoad(IntVector2 a_cell, int32_t a_exits);
  TileOccupant* Tile(IntVector2 a_cell) const;

  void LayDefaultRoads();
  bool CanLayDefaultRoad(IntVector2 a_cell, int32_t a_exits) const;
  void ReconnectRoadEnds();
  bool RecSearch(Route& a_route, IntVector2 a_from, int32_t a_direction, int32_t a_depth);
  void MergeDoubledRoads();
  void MergeFrom(IntVector2 a_cell, IntVector2 a_along, IntVector2 a_beside);
  void WriteGrid();
  void WriteGate(Ref<WallTileOccupant> a_wall, IntVector2 a_cell, int32_t a_exits);
  void Apply(RoadTileOccupant& a_road, int32_t a_exits) const;
  void CloseGatesWithoutRoad();

  TownInstance& m_town;
  GridData& m_grid;
  const IntVector2 m_size;
  const bool m_activeTown;
  std::array<std::array<int32_t, DEFAULT_RAODS_GRID_Y>, DEFAULT_ROADS_GRID_X> m_roads{};
  std::vector<IntVector2> m_roadCells;
  std::vector<IntVector2> m_gateCells;
};

}  // namespace qorv
