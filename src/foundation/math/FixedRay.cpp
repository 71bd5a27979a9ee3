#include "foundation/math/FixedRay.h"

#include "foundation/math/FixedMath.h"

namespace qorv {

FixedRay::FixedRay(QuadPoint a_origin, QuadPoint a_direction) : origin(a_origin), direction(a_direction) {
  const FixedValue sqrLength = direction.SqrMagnitude();
  if (sqrLength == FixedValue::ONE) return;
  // The root of the saturated square: not the same as the direction's own Magnitude().
  const FixedValue length = FixedMath::Sqrt(sqrLength);
  if (length <= FixedValue::Epsilon) return;
  direction = {FixedMath::SafeNormalComponent(direction.x, length),
               FixedMath::SafeNormalComponent(direction.y, length)};
}

}  // namespace qorv
