// Generates the roads of a town after it is loaded and after each change. Starts with a fixed layout, leads the roads
// around obstacles, joins parallel roads and creates gates where roads cross walls. The result only depends on the
// town.
//
//   RoadBuilder(town).Build();
#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/IntVector2.h"

namespace qorv {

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
  static const std::string_view DEFAULT_ROADS;  // in the format of GridData::EncodedRoads
  static constexpr int32_t c_recurseLimit = 200;
  static LogSubSystem& SubSys;

  // a_activeTown: true if the town is shown. Its meshes are updated then.
  explicit RoadBuilder(TownInstance& a_town, bool a_activeTown = true);

  void Build();

  // These use cell indices of the grid's array.
  int32_t GetDefaultRoadTile(int32_t a_x, int32_t a_y) const;
  int32_t GetWallCode(IntVector2 a_cell) const;
  void GetWallShapeAndRot(IntVector2 a_cell, WallType& a_type, int32_t& a_rotation) const;
  // Searches for a route from a_start to a road. Returns its cells without a_start, or an empty list.
  std::vector<IntVector2> Search(IntVector2 a_start, int32_t a_direction, Winding a_winding, bool a_blockedByWall);

 private:
  struct Route;

  int32_t Road(IntVector2 a_cell) const;  // exits of the road; 0 outside of the default layout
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
