// Where the buildings of a list lie, side by side in memory. A search for the nearest one looks here first and passes
// over all that cannot be it.
#pragma once

#include <algorithm>
#include <vector>

#include "foundation/math/FixedVectors.h"

namespace qorv {

class BuildingInstance;

class BuildingAreas {
 public:
  // Looks anew once in each tick.
  void Update(const std::vector<Ref<BuildingInstance>>& a_buildings, int32_t a_tick);
  void Clear() { m_tick = -1; }

  // True only when BuildingInstance::DistanceFromPoint is larger.
  bool IsBeyond(size_t a_index, FixedVector3 a_point, FixedValue a_distance) const {
    constexpr int64_t c_tolerance = FixedValue::c_one;  // lengths are never as much off
    const Area& area = m_areas[a_index];
    const int64_t x = a_point.x.m_rawValue;
    const int64_t z = a_point.z.m_rawValue;
    const int64_t away = std::max({area.minX - x, x - area.maxX, area.minZ - z, z - area.maxZ});
    return away > a_distance.m_rawValue + c_tolerance;
  }

 private:
  struct Area {
    int64_t minX, maxX, minZ, maxZ;
  };
  std::vector<Area> m_areas;
  int32_t m_tick = -1;
};

}  // namespace qorv
