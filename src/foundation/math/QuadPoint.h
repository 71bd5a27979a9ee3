// A point on the ground for the path search: x and z of the world as x and y.
#pragma once

#include <string>

#include "foundation/math/FixedVectors.h"

namespace qorv {

// Conversions to and from the vector types are explicit, because the one from FixedVector3 loses
// the height.
struct QuadPoint {
  FixedValue x;
  FixedValue y;

  static const QuadPoint ZERO, ONE;

  constexpr QuadPoint() = default;
  constexpr QuadPoint(FixedValue a_x, FixedValue a_y) : x(a_x), y(a_y) {}
  constexpr explicit QuadPoint(FixedVector2 a_point) : x(a_point.x), y(a_point.y) {}
  // Takes z as y. The point (3, 5, 7) becomes (3, 7), and converting it back gives (3, 0, 7).
  constexpr explicit QuadPoint(FixedVector3 a_point) : x(a_point.x), y(a_point.z) {}
  constexpr explicit operator FixedVector2() const { return {x, y}; }
  constexpr explicit operator FixedVector3() const { return {x, FixedValue::ZERO, y}; }

  FixedValue Magnitude() const { return FixedVector2::ComputeMagnitude(x, y); }
  FixedValue SqrMagnitude() const { return FixedVector2::ComputeSqrMagnitude(x, y); }

  constexpr bool operator==(const QuadPoint&) const = default;
  // The different factors keep swapped coordinates apart: raw values 1 and 2 give 23 + 74 = 97,
  // while 2 and 1 give 46 + 37 = 83.
  constexpr int32_t GetHashCode() const {
    return FixedValue::Wrap(int64_t{x.m_rawValue} * 23 + int64_t{y.m_rawValue} * 37);
  }
  std::string ToString() const { return x.ToString() + "," + y.ToString(); }
};

constexpr QuadPoint operator+(QuadPoint a_lhs, QuadPoint a_rhs) {
  return {a_lhs.x + a_rhs.x, a_lhs.y + a_rhs.y};
}
constexpr QuadPoint operator-(QuadPoint a_lhs, QuadPoint a_rhs) {
  return {a_lhs.x - a_rhs.x, a_lhs.y - a_rhs.y};
}
constexpr QuadPoint operator-(QuadPoint a_point) {
  return {-a_point.x, -a_point.y};
}
constexpr QuadPoint operator*(QuadPoint a_lhs, FixedValue a_rhs) {
  return {a_lhs.x * a_rhs, a_lhs.y * a_rhs};
}
constexpr QuadPoint operator/(QuadPoint a_lhs, FixedValue a_rhs) {
  return {a_lhs.x / a_rhs, a_lhs.y / a_rhs};
}

// Defined out here because QuadPoint is incomplete inside its own body. Being inline, they may be
// included in several translation units.
inline constexpr QuadPoint QuadPoint::ZERO;
inline constexpr QuadPoint QuadPoint::ONE{FixedValue::ONE, FixedValue::ONE};

}  // namespace qorv

// Lets QuadPoint be a key in unordered containers. It must be declared before the first use of
// such a container.
template <>
struct std::hash<qorv::QuadPoint> {
  size_t operator()(qorv::QuadPoint a_point) const noexcept { return static_cast<size_t>(a_point.GetHashCode()); }
};
