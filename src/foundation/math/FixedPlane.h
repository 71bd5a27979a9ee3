// An upright plane seen from above: a line on the ground that divides it into two sides. Used with FixedRay by the path
// search's quad tree and the obstacle push.
#pragma once

#include "foundation/math/FixedRay.h"

namespace qorv {

struct FixedPlane {
  FixedValue distance;  // of the line from the origin, against the normal
  QuadPoint normal;

  FixedPlane() = default;
  // Through three points; all zero when they lie on one line. The normal is that of the plane in space without its
  // height, so it is shorter than 1 unless the plane is upright.
  FixedPlane(FixedVector3 a, FixedVector3 b, FixedVector3 c);

  FixedValue GetDistanceToPoint(QuadPoint a_point) const { return Dot2D(normal, a_point) + distance; }
  bool GetSide(QuadPoint point) const { return GetDistanceToPoint(point) > FixedValue::ZERO; }
  // True when the line lies ahead. enter is how far, in lengths of the direction; zero for a ray along the line.
  bool Raycast(const FixedRay& ray, FixedValue& enter) const;

 private:
  static FixedValue Dot2D(QuadPoint a_lhs, QuadPoint a_rhs) { return a_lhs.x * a_rhs.x + a_lhs.y * a_rhs.y; }
};

}  // namespace qorv
