// A ray on the ground for the path search's quad tree and for pushing units out of obstacles.
#pragma once

#include "foundation/math/FixedMath.h"
#include "foundation/math/QuadPoint.h"

namespace qorv {

struct FixedRay {
  QuadPoint origin;
  QuadPoint direction;

  FixedRay() = default;
  // Gives the direction unit length, but only up to a length of 362.04; longer ones come out longer, and those of at
  // most Epsilon stay as they are.
  FixedRay(QuadPoint a_origin, QuadPoint a_direction) : origin(a_origin), direction(a_direction) {
    const FixedValue sqrLength = direction.SqrMagnitude();
    if (sqrLength == FixedValue::ONE) return;
    // The root of the saturated square: not the same as the direction's own Magnitude().
    const FixedValue length = FixedMath::Sqrt(sqrLength);
    if (length <= FixedValue::Epsilon) return;
    direction = {FixedMath::SafeNormalComponent(direction.x, length),
                 FixedMath::SafeNormalComponent(direction.y, length)};
  }
};

}  // namespace qorv
