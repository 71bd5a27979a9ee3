// Tracks which units are on which tile of the town, so that a search for neighbours only visits a few cells. A unit is
// in exactly one cell while it is in the world. Queries return all units of the cells; the caller must check distances.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/FixedVectors.h"

namespace qorv {

class TownData;
class UnitInstance;

class UnitGridTracker : public Object {
 public:
  // The position of a unit, for callers that iterate over all units.
  struct Place {
    FixedVector3 position;
    UnitInstance* unit;
    int32_t column;  // cell of the unit
    int32_t row;
  };

  // Reuses the existing grid, with its content, if it is large enough.
  void InitUnitGrid(const TownData& a_town);
  void InitUnitGrid(int32_t a_columns, int32_t a_rows);

  // The origin of the world is in the middle cell, which is 21 units wide. All other cells are as wide as a tile.
  // Positions outside of the grid belong to the border cells.
  int32_t GridX(FixedValue a_x) const { return CellOf(a_x, m_unitGridCols); }
  int32_t GridY(FixedValue a_z) const { return CellOf(a_z, m_unitGridRows); }

  // Call a_visit for each unit in the cells that the square touches, or in some cells of a row. Units must not move
  // during the call.
  template <class Visit>
  void ForEachInSquare(FixedVector3 a_position, FixedValue a_radius, Visit a_visit) const {
    const Area area = AreaAround(a_position, a_radius);
    for (int32_t y = area.minY; y <= area.maxY; ++y) ForEachInRow(y, area.minX, area.maxX, a_visit);
  }
  template <class Visit>
  void ForEachInRow(int32_t a_y, int32_t a_minX, int32_t a_maxX, Visit a_visit) const {
    for (const InRow& entry : m_rows[static_cast<size_t>(a_y)]) {
      if (entry.x >= a_minX && entry.x <= a_maxX) a_visit(*entry.unit);
    }
  }
  // These functions clear a_output first.
  void FindUnitsSquare(FixedVector3 a_position, FixedValue a_radius, std::vector<UnitInstance*>& a_output) const;
  void FindUnitsCircle(FixedVector3 a_position, FixedValue a_radius, std::vector<UnitInstance*>& a_output) const;

  // Returns all units sorted by x. The list stays almost sorted between ticks, so sorting it again is fast.
  const std::vector<Place>& SortedByX();
  // Returns true if ForEachInSquare would visit the unit.
  bool IsInSquare(FixedVector3 a_position, FixedValue a_radius, const Place& a_place) const {
    const Area area = AreaAround(a_position, a_radius);
    return a_place.column >= area.minX && a_place.column <= area.maxX && a_place.row >= area.minY &&
           a_place.row <= area.maxY;
  }

  int32_t Columns() const { return m_unitGridCols; }
  int32_t Rows() const { return m_unitGridRows; }
  void Enter(UnitInstance& a_unit, int32_t a_x, int32_t a_y);
  void Leave(UnitInstance& a_unit, int32_t a_y);

 private:
  static constexpr int32_t c_tileSize = 11;

  struct Area {
    int32_t minX, maxX, minY, maxY;
  };
  static int32_t CellOf(FixedValue a_coordinate, int32_t a_count) {
    const int32_t cell = a_coordinate.ToInt() / c_tileSize + (a_count >> 1);
    return std::max(0, std::min(cell, a_count - 1));
  }
  // Return the squared distance to the corner of a cell, and the distance to its edge. The positions are relative to
  // the corner of the grid.
  static FixedValue DistSquared(FixedValue a_cx, FixedValue a_cy, int32_t a_gx, int32_t a_gy);
  static FixedValue EdgeDistance(FixedValue a_center, int32_t a_edge);
  Area AreaAround(FixedVector3 a_position, FixedValue a_radius) const {
    return {GridX(a_position.x - a_radius), std::min(m_unitGridCols - 1, GridX(a_position.x + a_radius)),
            GridY(a_position.z - a_radius), std::min(m_unitGridRows - 1, GridY(a_position.z + a_radius))};
  }

  struct InRow {
    int32_t x;
    UnitInstance* unit;
  };
  std::vector<std::vector<InRow>> m_rows;  // sorted by x; units of the same cell in order of arrival
  std::vector<Place> m_places;
  int32_t m_width = 0;  // size of the town for which m_rows was created
  int32_t m_height = 0;
  int32_t m_unitGridCols = 0;
  int32_t m_unitGridRows = 0;
};

}  // namespace qorv
