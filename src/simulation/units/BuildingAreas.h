// The areas of all standing buildings in a list, stored contiguously. Searches for the closest building use them to
// skip buildings that are too far away.
#pragma once

#include <algorithm>
#include <vector>

#include "foundation/math/FixedVectors.h"

namespace qorv {

class BuildingInstance;

class BuildingAreas {
 public:
  // Updates the areas if the tick or the number of buildings has changed. Call Clear() after destroyed buildings have
  // been restored.
  void Update(const std::vector<Ref<BuildingInstance>>& a_buildings, int32_t a_tick);
  void Clear() { m_tick = -1; }

  // Returns the index of the first building from a_index on that may be within a_distance, or the number of buildings
  // if there is none. Only skips buildings whose BuildingInstance::DistanceFromPoint is certainly larger.
  size_t FindNear(size_t a_index, FixedVector3 a_point, FixedValue a_distance) const {
    constexpr int64_t c_tolerance = FixedValue::c_one;  // larger than the rounding error of distances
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
  // The area of destroyed buildings, which is far away from every town.
  static constexpr Area c_nowhere{INT64_MAX / 2, INT64_MAX / 2, INT64_MAX / 2, INT64_MAX / 2};
  std::vector<Area> m_areas;
  int32_t m_tick = -1;
};

}  // namespace qorv
