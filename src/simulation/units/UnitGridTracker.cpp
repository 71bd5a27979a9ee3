#include "simulation/units/UnitGridTracker.h"

#include "foundation/math/FixedMath.h"
#include "simulation/town/TownData.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

void UnitGridTracker::InitUnitGrid(const TownData& a_town) {
  InitUnitGrid(a_town.Columns(), a_town.Rows());
}

void UnitGridTracker::InitUnitGrid(int32_t a_columns, int32_t a_rows) {
  // A town without ground also needs a cell, for units that stand beside it.
  a_columns = std::max(a_columns, 1);
  a_rows = std::max(a_rows, 1);
  m_unitGridCols = a_columns;
  m_unitGridRows = a_rows;
  if (m_width >= a_columns && m_height >= a_rows) return;
  m_width = a_columns;
  m_height = a_rows;
  m_rows.assign(static_cast<size_t>(a_rows), {});
  m_places.clear();
}

void UnitGridTracker::Enter(UnitInstance& a_unit, int32_t a_x, int32_t a_y) {
  std::vector<InRow>& row = m_rows[static_cast<size_t>(a_y)];
  row.insert(std::ranges::upper_bound(row, a_x, {}, &InRow::x), {a_x, &a_unit});
  m_places.push_back({a_unit.Position(), &a_unit, a_x, a_y});
}
void UnitGridTracker::Leave(UnitInstance& a_unit, int32_t a_y) {
  std::erase_if(m_rows[static_cast<size_t>(a_y)], [&](const InRow& a_entry) { return a_entry.unit == &a_unit; });
  std::erase_if(m_places, [&](const Place& a_place) { return a_place.unit == &a_unit; });
}

const std::vector<UnitGridTracker::Place>& UnitGridTracker::SortedByX() {
  for (size_t i = 0; i < m_places.size(); ++i) {
    Place place = m_places[i];
    place.position = place.unit->Position();
    size_t to = i;
    for (; to > 0 && m_places[to - 1].position.x > place.position.x; --to) m_places[to] = m_places[to - 1];
    m_places[to] = place;
  }
  return m_places;
}

FixedValue UnitGridTracker::DistSquared(FixedValue a_cx, FixedValue a_cy, int32_t a_gx, int32_t a_gy) {
  const FixedValue x = a_cx - FixedValue(c_tileSize * a_gx);
  const FixedValue y = a_cy - FixedValue(c_tileSize * a_gy);
  return x * x + y * y;
}
FixedValue UnitGridTracker::EdgeDistance(FixedValue a_center, int32_t a_edge) {
  return FixedMath::Abs(a_center - FixedValue(c_tileSize * a_edge));
}

void UnitGridTracker::FindUnitsSquare(FixedVector3 a_position, FixedValue a_radius,
                                      std::vector<UnitInstance*>& a_output) const {
  a_output.clear();
  ForEachInSquare(a_position, a_radius, [&](UnitInstance& a_unit) { a_output.push_back(&a_unit); });
}

void UnitGridTracker::FindUnitsCircle(FixedVector3 a_position, FixedValue a_radius,
                                      std::vector<UnitInstance*>& a_output) const {
  a_output.clear();
  const Area area = AreaAround(a_position, a_radius);
  const int32_t middleX = GridX(a_position.x);
  const int32_t middleY = GridY(a_position.z);
  // These coordinates are relative to the corner of the grid.
  const FixedValue centerX = a_position.x + FixedValue((m_unitGridCols >> 1) * c_tileSize);
  const FixedValue centerY = a_position.z + FixedValue((m_unitGridRows >> 1) * c_tileSize);
  const FixedValue radiusSquared = a_radius * a_radius;

  for (int32_t y = area.minY; y <= area.maxY; ++y) {
    for (int32_t x = area.minX; x <= area.maxX; ++x) {
      const int32_t nearX = x < middleX ? x + 1 : x;  // the edges that face the centre
      const int32_t nearY = y < middleY ? y + 1 : y;
      bool touches = true;
      if (x != middleX && y != middleY) {
        touches = DistSquared(centerX, centerY, nearX, nearY) < radiusSquared;
      } else if (x != middleX) {
        touches = EdgeDistance(centerX, nearX) < a_radius;
      } else if (y != middleY) {
        touches = EdgeDistance(centerY, nearY) < a_radius;
      }
      if (!touches) continue;
      ForEachInRow(y, x, x, [&](UnitInstance& a_unit) { a_output.push_back(&a_unit); });
    }
  }
}

}  // namespace qorv
