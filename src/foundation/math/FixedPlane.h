// A vertical plane seen from above: a line that divides the ground into two sides. Used with FixedRay by the quad tree
// of the path search and to push units out of obstacles.
#pragma once

#include "foundation/math/FixedRay.h"

namespace qorv {

struct FixedPlane {
  FixedValue distance;  // from the line to the origin, along the normal
  QuadPoint normal;

  FixedPlane() = default;
  // The plane through three points; all zeros if they lie on one line. Uses the normal of the plane in 3D without its
  // height, so the normal is shorter than 1 unless the plane is vertical.
  FixedPlane(FixedVector3 a, FixedVector3 b, FixedVector3 c);

  FixedValue GetDistanceToPoint(QuadPoint a_point) const { return Dot2D(normal, a_point) + distance; }
  bool GetSide(QuadPoint point) const { return GetDistanceToPoint(point) > FixedValue::ZERO; }
  // Returns true if the line is ahead of the ray. enter is the distance in multiples of ray.direction, and 0 if the ray
  // is parallel to the line.
  bool Raycast(const FixedRay& ray, FixedValue& enter) const;

 private:
  static FixedValue Dot2D(QuadPoint a_lhs, QuadPoint a_rhs) { return a_lhs.x * a_rhs.x + a_lhs.y * a_rhs.y; }
};

}  // namespace qorv
