// The area that a search has examined. As long as the ground there does not change, the search would have the same
// result.
#pragma once

#include <algorithm>

#include "foundation/math/QuadPoint.h"

namespace qorv {

struct GroundArea {
  QuadPoint min;
  QuadPoint max;

  void Add(QuadPoint a_min, QuadPoint a_max) {
    min = {std::min(min.x, a_min.x), std::min(min.y, a_min.y)};
    max = {std::max(max.x, a_max.x), std::max(max.y, a_max.y)};
  }
  GroundArea Widened(FixedValue a_margin) const {
    return {min - QuadPoint(a_margin, a_margin), max + QuadPoint(a_margin, a_margin)};
  }
};

}  // namespace qorv
