// A fast distance test, which avoids most square roots in searches for the closest target.
#pragma once

#include "foundation/math/FixedVectors.h"

namespace qorv {

// Returns true if the distance is certainly larger than a_distance. Returns false if it may be smaller.
constexpr bool AreFurtherApart(FixedVector3 a_from, FixedVector3 a_to, FixedValue a_distance) {
  constexpr int64_t c_tolerance = FixedValue::c_one;  // larger than the rounding error of distances
  const int64_t x = int64_t{a_to.x.m_rawValue} - a_from.x.m_rawValue;
  const int64_t z = int64_t{a_to.z.m_rawValue} - a_from.z.m_rawValue;
  const int64_t limit = a_distance.m_rawValue + c_tolerance;
  return x > limit || -x > limit || z > limit || -z > limit || x * x + z * z > limit * limit;
}

}  // namespace qorv
