// Where the buildings of a list lie that still stand, side by side in memory. A search for the nearest one looks here
// first and passes over all that cannot be it.
#pragma once

#include <algorithm>
#include <vector>

#include "foundation/math/FixedVectors.h"

namespace qorv {

class BuildingInstance;

class BuildingAreas {
 public:
  // Looks anew once in each tick; Clear() when buildings that had fallen stand again.
  void Update(const std::vector<Ref<BuildingInstance>>& a_buildings, int32_t a_tick);
  void Clear() { m_tick = -1; }

  // The first one from a_index on that may be as near; the number of buildings when there is none. It passes over those
  // whose BuildingInstance::DistanceFromPoint is certainly larger.
  size_t FindNear(size_t a_index, FixedVector3 a_point, FixedValue a_distance) const {
    constexpr int64_t c_tolerance = FixedValue::c_one;  // lengths are never as much off
    const int64_t x = a_point.x.m_rawValue;
    const int64_t z = a_point.z.m_rawValue;
    const int64_t limit = a_distance.m_rawValue + c_tolerance;
    const Area* const areas = m_areas.data();
    const size_t count = m_areas.size();
    for (; a_index < count; ++a_index) {
      const Area& area = areas[a_index];
      if (std::max({area.minX - x, x - area.maxX, area.minZ - z, z - area.maxZ}) <= limit) break;
    }
    return a_index;
  }

 private:
  struct Area {
    int64_t minX, maxX, minZ, maxZ;
  };
  // For those that have fallen. Far off all towns, whatever the limit.
  static constexpr Area c_nowhere{INT64_MAX / 2, INT64_MAX / 2, INT64_MAX / 2, INT64_MAX / 2};
  std::vector<Area> m_areas;
  int32_t m_tick = -1;
};

}  // namespace qorv
