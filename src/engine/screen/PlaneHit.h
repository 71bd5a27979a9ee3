// Calculates where a ray hits the plane of a rectangle. Also works for rectangles with a depth of 0, whose matrix has
// no inverse.
#pragma once

#include "foundation/math/Vectors.h"

namespace qorv {

// a_toSpace converts from the rectangle's own space to that of the ray. Returns false if the ray is parallel to the
// plane or points away from it.
inline bool MeetPlane(const Matrix4x4& a_toSpace, const Ray& a_ray, Vector2& a_local) {
  auto column = [&](int a_column) {
    return Vector3(a_toSpace(0, a_column), a_toSpace(1, a_column), a_toSpace(2, a_column));
  };
  const Vector3 right = column(0);
  const Vector3 up = column(1);
  const Vector3 normal = Cross(right, up);
  const float slope = Dot(normal, a_ray.direction);
  const float size = Dot(normal, normal);
  if (slope == 0 || size == 0) return false;
  const Vector3 origin = column(3);
  const float distance = Dot(normal, origin - a_ray.origin) / slope;
  if (!(distance >= 0)) return false;
  const Vector3 point = a_ray.At(distance) - origin;
  a_local = {Dot(Cross(point, up), normal) / size, Dot(Cross(right, point), normal) / size};
  return true;
}

}  // namespace qorv
