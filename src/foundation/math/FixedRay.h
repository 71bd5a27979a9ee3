// A ray on the ground for the path search's quad tree and for pushing units out of obstacles.
#pragma once

#include "foundation/math/QuadPoint.h"

namespace qorv {

struct FixedRay {
  QuadPoint origin;
  QuadPoint direction;

  FixedRay() = default;
  // Gives the direction unit length, but only up to a length of 362.04; longer ones come out longer, and those of at
  // most Epsilon stay as they are.
  FixedRay(QuadPoint a_origin, QuadPoint a_direction);
};

}  // namespace qorv
