// A ray on the ground, for the quad tree of the path search and to push units out of obstacles.
#pragma once

#include "foundation/math/FixedMath.h"
#include "foundation/math/QuadPoint.h"

namespace qorv {

struct FixedRay {
  QuadPoint origin;
  QuadPoint direction;

  FixedRay() = default;
  // Normalises the direction. Directions longer than 362.04 stay longer than 1. If all components are below 1/128, they
  // are only multiplied by 128.
  FixedRay(QuadPoint a_origin, QuadPoint a_direction) : origin(a_origin), direction(a_direction) {
    const FixedValue sqrLength = direction.SqrMagnitude();
    if (sqrLength == FixedValue::ONE) return;
    // The root of the squared length, which is limited to MaxValue. Differs from direction.Magnitude().
    const FixedValue length = FixedMath::Sqrt(sqrLength);
    if (length <= FixedValue::Epsilon) return;
    direction = {FixedMath::SafeNormalComponent(direction.x, length),
                 FixedMath::SafeNormalComponent(direction.y, length)};
  }
};

}  // namespace qorv
