#include "foundation/math/FixedPlane.h"

namespace qorv {

FixedPlane::FixedPlane(FixedVector3 a, FixedVector3 b, FixedVector3 c) {
  FixedVector3 unit;
  if (!FixedVector3::Cross(b - a, c - a).Normalize(unit)) return;
  normal = QuadPoint(unit);
  distance = -Dot2D(normal, QuadPoint(a));
}

bool FixedPlane::Raycast(const FixedRay& ray, FixedValue& enter) const {
  const FixedValue approach = Dot2D(ray.direction, normal);
  if (approach == FixedValue::ZERO) {
    enter = FixedValue::ZERO;
    return false;
  }
  enter = -GetDistanceToPoint(ray.origin) / approach;
  return enter > FixedValue::ZERO;
}

}  // namespace qorv
