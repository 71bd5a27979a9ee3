/*
 * Implements the parts of the vector types that need square roots, trigonometry or longer
 * calculations. Directions are normalised first, and those too short give a zero vector, which the
 * rotation functions test for to choose a fallback. Rotations are built from an axis or from three
 * perpendicular axes, and matrices from the rotated axes. The box tests share one routine by
 * treating a point as a box without size. The clamped interpolations limit t and pass it on to
 * LerpUnclamped.
 */
#include "foundation/math/Vectors.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "foundation/types/Describe.h"

namespace qorv {

namespace {

// Radians per degree: multiply to get radians, divide to get degrees.
constexpr float c_degrees = std::numbers::pi_v<float> / 180.0f;
// Shorter vectors have no direction.
constexpr float c_shortest = 1e-5f;

float Clamp01(float a_t) {
  return std::clamp(a_t, 0.0f, 1.0f);
}

// Maps an angle from atan2 to 0 up to 360, so -90 degrees become 270. A tiny negative angle plus
// 360 can round to exactly 360, which the last line turns into 0.
float DegreesOf(float a_radians) {
  float degrees = a_radians / c_degrees;
  if (degrees < 0) degrees += 360;
  return degrees >= 360 ? 0.0f : degrees;
}

// Returns the rotation that turns the coordinate axes into x, y and z, which must be perpendicular unit vectors.
Quaternion FromAxes(Vector3 x, Vector3 y, Vector3 z) {
  // The trace of the rotation matrix, which equals 4w² - 1. Hence s below is 4w: without rotation,
  // sum is 3, s is 4 and w is 1.
  const float sum = x.x + y.y + z.z;
  if (sum > 0) {
    const float s = 2 * std::sqrt(1 + sum);
    return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
  }
  // Calculates the largest component first, because the others are divided by it.
  if (x.x >= y.y && x.x >= z.z) {
    const float s = 2 * std::sqrt(1 + x.x - y.y - z.z);
    return {s / 4, (x.y + y.x) / s, (x.z + z.x) / s, (y.z - z.y) / s};
  }
  if (y.y >= z.z) {
    const float s = 2 * std::sqrt(1 + y.y - x.x - z.z);
    return {(x.y + y.x) / s, s / 4, (y.z + z.y) / s, (z.x - x.z) / s};
  }
  const float s = 2 * std::sqrt(1 + z.z - x.x - y.y);
  return {(x.z + z.x) / s, (y.z + z.y) / s, s / 4, (x.y - y.x) / s};
}

}  // namespace

float Vector2::Magnitude() const {
  return std::sqrt(SqrMagnitude());
}
float Vector3::Magnitude() const {
  return std::sqrt(SqrMagnitude());
}

Vector2 Vector2::Normalized() const {
  const float length = Magnitude();
  return length > c_shortest ? *this / length : Zero;
}

Vector3 Vector3::Normalized() const {
  const float length = Magnitude();
  return length > c_shortest ? *this / length : Zero;
}

float Distance(Vector2 a, Vector2 b) {
  return (b - a).Magnitude();
}
float Distance(Vector3 a, Vector3 b) {
  return (b - a).Magnitude();
}

// Both arguments of atan2 contain the product of the two lengths, so the inputs need not be unit
// vectors. The first is not negative, which limits the result to 0 to 180.
float Angle(Vector3 a_from, Vector3 a_to) {
  // For small angles this is more precise than the arccosine of the dot product.
  return std::atan2(Cross(a_from, a_to).Magnitude(), Dot(a_from, a_to)) / c_degrees;
}

// Uses half the angle: 90 degrees about y give (0, 0.707, 0, 0.707). An axis without direction
// gives Identity.
Quaternion Quaternion::FromAxis(Vector3 a_axis, float a_degrees) {
  const Vector3 axis = a_axis.Normalized() * std::sin(a_degrees * c_degrees / 2);
  return axis == Vector3::Zero ? Identity : Quaternion(axis.x, axis.y, axis.z, std::cos(a_degrees * c_degrees / 2));
}

Quaternion Quaternion::FromEuler(Vector3 a_degrees) {
  return FromAxis(Vector3::Up, a_degrees.y) * FromAxis(Vector3::Right, a_degrees.x) *
         FromAxis(Vector3::Forward, a_degrees.z);
}

Quaternion Quaternion::Look(Vector3 a_direction, Vector3 a_up) {
  const Vector3 forward = a_direction.Normalized();
  if (forward == Vector3::Zero) return Identity;
  const Vector3 right = Cross(a_up, forward).Normalized();
  // The direction is parallel to a_up, so there is no sideways axis to derive. Any roll will do,
  // and the shortest rotation from +z is used.
  if (right == Vector3::Zero) return Between(Vector3::Forward, forward);
  return FromAxes(right, Cross(forward, right), forward);
}

// The cross product and 1 + the dot product are the sine and cosine of half the angle, both scaled
// by the same factor. Normalising removes the factor, so no trigonometry is needed.
Quaternion Quaternion::Between(Vector3 a_from, Vector3 a_to) {
  const Vector3 from = a_from.Normalized();
  const Vector3 to = a_to.Normalized();
  if (from == Vector3::Zero || to == Vector3::Zero) return Identity;
  const float w = 1 + Dot(from, to);
  // For opposite directions both the cross product and w vanish, which leaves no axis to
  // normalise.
  if (w < 1e-6f) {
    // Half a turn about any axis perpendicular to the direction.
    const Vector3 side = Cross(Vector3::Up, from).Normalized();
    // The side is zero if the direction is vertical. The x axis is then perpendicular to it.
    return FromAxis(side == Vector3::Zero ? Vector3::Right : side, 180);
  }
  const Vector3 axis = Cross(from, to);
  return Quaternion(axis.x, axis.y, axis.z, w).Normalized();
}

// Reads the angles from the rotated axes. Since level is not negative, pitch stays within 90
// degrees of the horizon; looking 10 degrees up gives 350.
Vector3 Quaternion::ToEuler() const {
  const Vector3 right = *this * Vector3::Right;
  const Vector3 up = *this * Vector3::Up;
  const Vector3 forward = *this * Vector3::Forward;
  const float level = std::hypot(forward.x, forward.z);
  const float pitch = std::atan2(-forward.y, level);
  // When looking straight up or down, yaw and roll rotate about the same axis. All of it counts as yaw.
  if (level < 1e-6f) return {DegreesOf(pitch), DegreesOf(std::atan2(-right.z, right.x)), 0};
  // right.y and up.y both contain the cosine of the pitch, which cancels out in atan2.
  return {DegreesOf(pitch), DegreesOf(std::atan2(forward.x, forward.z)), DegreesOf(std::atan2(right.y, up.y))};
}

Quaternion Quaternion::Normalized() const {
  const float length = std::sqrt(x * x + y * y + z * z + w * w);
  return length > c_shortest ? Quaternion(x / length, y / length, z / length, w / length) : Identity;
}

// A default box is a point at the origin, which stays included. To enclose only given points,
// start with a box of zero size at the first one.
void Bounds::Encapsulate(Vector3 a_point) {
  Encapsulate(Bounds(a_point, Vector3::Zero));
}

void Bounds::Encapsulate(const Bounds& a_other) {
  const Vector3 min = Min(), max = Max(), otherMin = a_other.Min(), otherMax = a_other.Max();
  *this = FromCorners({std::min(min.x, otherMin.x), std::min(min.y, otherMin.y), std::min(min.z, otherMin.z)},
                      {std::max(max.x, otherMax.x), std::max(max.y, otherMax.y), std::max(max.z, otherMax.z)});
}

bool Bounds::Contains(Vector3 a_point) const {
  return Intersects(Bounds(a_point, Vector3::Zero));
}

// Boxes meet if their intervals overlap on all three axes. Touching counts: 0 to 1 meets 1 to 2.
bool Bounds::Intersects(const Bounds& a_other) const {
  const Vector3 min = Min(), max = Max(), otherMin = a_other.Min(), otherMax = a_other.Max();
  return min.x <= otherMax.x && otherMin.x <= max.x && min.y <= otherMax.y && otherMin.y <= max.y &&
         min.z <= otherMax.z && otherMin.z <= max.z;
}

// Divides the height above the plane by the speed of approach. From 10 above a floor, looking
// straight down, approach is -1 and the distance 10. A ray that starts on the plane gives 0 and
// false.
bool Plane::Raycast(const Ray& a_ray, float& a_distance) const {
  const float approach = Dot(normal, a_ray.direction);
  a_distance = std::abs(approach) < 1e-6f ? 0.0f : -DistanceTo(a_ray.origin) / approach;
  return a_distance > 0;
}

Matrix4x4 Matrix4x4::FromPlacement(Vector3 a_position, Quaternion a_rotation, Vector3 a_scale) {
  const Vector3 x = a_rotation * Vector3::Right * a_scale.x;
  const Vector3 y = a_rotation * Vector3::Up * a_scale.y;
  const Vector3 z = a_rotation * Vector3::Forward * a_scale.z;
  // Listed column by column: the three scaled and rotated axes, then the position.
  return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, a_position.x, a_position.y, a_position.z, 1}};
}

// The fourth component of 1 adds the translation column; the 0 in Direction cancels it. The
// resulting w is dropped without dividing by it.
Vector3 Matrix4x4::Point(Vector3 a_point) const {
  return (*this * Vector4(a_point, 1)).XYZ();
}
Vector3 Matrix4x4::Direction(Vector3 a_direction) const {
  return (*this * Vector4(a_direction, 0)).XYZ();
}

Matrix4x4 Matrix4x4::Inverse() const {
  // Gauss-Jordan elimination with the largest pivot. In double precision, because camera matrices mix very different
  // magnitudes.
  double rows[4][8] = {};
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) rows[row][column] = (*this)(row, column);
    // The right half starts as the identity matrix. The steps that turn the left half into the
    // identity turn this half into the inverse.
    rows[row][4 + row] = 1;
  }
  for (int step = 0; step < 4; ++step) {
    int pivot = step;
    for (int row = step + 1; row < 4; ++row) {
      if (std::abs(rows[row][step]) > std::abs(rows[pivot][step])) pivot = row;
    }
    // No remaining row can supply a pivot. Only an exact zero counts, so a nearly singular matrix
    // is still inverted, with very large elements.
    if (rows[pivot][step] == 0) return {{0}};
    std::swap(rows[pivot], rows[step]);
    // Copied because the loop overwrites this element, as is the factor below.
    const double divisor = rows[step][step];
    for (double& element : rows[step]) element /= divisor;
    for (int row = 0; row < 4; ++row) {
      if (row == step) continue;
      const double factor = rows[row][step];
      for (int column = 0; column < 8; ++column) rows[row][column] -= factor * rows[step][column];
    }
  }
  Matrix4x4 result;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) result(row, column) = float(rows[row][4 + column]);
  }
  return result;
}

Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b) {
  Matrix4x4 result;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) {
      result(row, column) =
          a(row, 0) * b(0, column) + a(row, 1) * b(1, column) + a(row, 2) * b(2, column) + a(row, 3) * b(3, column);
    }
  }
  return result;
}

Vector4 operator*(const Matrix4x4& a, Vector4 a_v) {
  const auto row = [&](int i) { return a(i, 0) * a_v.x + a(i, 1) * a_v.y + a(i, 2) * a_v.z + a(i, 3) * a_v.w; };
  return {row(0), row(1), row(2), row(3)};
}

float Lerp(float a, float b, float t) {
  return LerpUnclamped(a, b, Clamp01(t));
}
Vector2 Lerp(Vector2 a, Vector2 b, float t) {
  return LerpUnclamped(a, b, Clamp01(t));
}
Vector3 Lerp(Vector3 a, Vector3 b, float t) {
  return LerpUnclamped(a, b, Clamp01(t));
}
Color Lerp(Color a, Color b, float t) {
  return LerpUnclamped(a, b, Clamp01(t));
}

// b and -b are the same rotation, so b is negated if the dot product is negative. Halfway between
// w = 1 and w = -1 this gives Identity; without it the components would cancel out to zero.
Quaternion LerpUnclamped(Quaternion a, Quaternion b, float t) {
  const float side = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -t : t;
  return Quaternion(a.x * (1 - t) + b.x * side, a.y * (1 - t) + b.y * side, a.z * (1 - t) + b.z * side,
                    a.w * (1 - t) + b.w * side)
      .Normalized();
}

// With a = 0, b = 10 and t = 0.25, the weight is 0.0625 * 2.5 = 0.15625 and the result 1.5625.
float SmoothStep(float a, float b, float t) {
  t = Clamp01(t);
  return LerpUnclamped(a, b, t * t * (3 - 2 * t));
}

// fmod keeps the sign and leaves less than a full turn, so one correction is enough. From 350 to
// 10, -340 becomes 20.
float DeltaAngle(float a_from, float a_to) {
  const float delta = std::fmod(a_to - a_from, 360.0f);
  if (delta > 180) return delta - 360;
  return delta <= -180 ? delta + 360 : delta;
}

QORV_DESCRIBE_STRUCT(Vector2) {
  QORV_FIELDS(x, y);
}
QORV_DESCRIBE_STRUCT(Vector3) {
  QORV_FIELDS(x, y, z);
}
QORV_DESCRIBE_STRUCT(Vector4) {
  QORV_FIELDS(x, y, z, w);
}
QORV_DESCRIBE_STRUCT(Quaternion) {
  QORV_FIELDS(x, y, z, w);
}
QORV_DESCRIBE_STRUCT(Color) {
  QORV_FIELDS(r, g, b, a);
}
QORV_DESCRIBE_STRUCT(Rect) {
  QORV_FIELDS(x, y, width, height);
}
QORV_DESCRIBE_STRUCT(Bounds) {
  QORV_FIELDS(center, extents);
}
// The elements are in column order, so the translation is at indices 12 to 14.
QORV_DESCRIBE_STRUCT(Matrix4x4) {
  QORV_FIELDS(elements);
}

}  // namespace qorv
