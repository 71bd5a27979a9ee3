// Positions, offsets and directions of the deterministic simulation. The ground is x and z of FixedVector3, and x and y
// of FixedVector2; y of FixedVector3 is the height. ToVector() converts them for screens and models.
//
// Sums wrap on overflow. Lengths have special cases:
// - if all components are below 1/128, the length is Epsilon (0 for the zero vector);
// - from a length of 362.04, the lowest 4 bits are lost, and the squared length is MaxValue;
// - from a length of 5792.62, the length is MaxValue.
#pragma once

#include <concepts>
#include <cstdint>
#include <string>

#include "foundation/math/FixedMath.h"
#include "foundation/math/Vectors.h"

namespace qorv {

struct FixedVector3;

// Calculates lengths by these rules. Defined in the header, because the simulation needs thousands of them per tick.
class FixedLength {
 public:
  static FixedValue Of(FixedValue x, FixedValue y, FixedValue z = {}) {
    if ((x.m_rawValue | y.m_rawValue | z.m_rawValue) == 0) return FixedValue::ZERO;
    if (IsBelowUnderFlow(x) && IsBelowUnderFlow(y) && IsBelowUnderFlow(z)) return FixedValue::Epsilon;
    const uint64_t sum = Square(x) + Square(y) + Square(z);
    if (sum <= INT32_MAX) return FixedMath::Sqrt(FixedValue::FromRaw(static_cast<int32_t>(sum)));
    if (sum >> 39) return FixedValue::MaxValue;
    return FixedMath::Sqrt(FixedValue::FromRaw(static_cast<int32_t>(sum >> 8))) * FixedValue::SIXTEEN;
  }
  static FixedValue SquaredOf(FixedValue x, FixedValue y, FixedValue z = {}) {
    if ((x.m_rawValue | y.m_rawValue | z.m_rawValue) == 0) return FixedValue::ZERO;
    if (IsBelowUnderFlow(x) && IsBelowUnderFlow(y) && IsBelowUnderFlow(z)) return FixedValue::Epsilon;
    const uint64_t sum = Square(x) + Square(y) + Square(z);
    return sum <= INT32_MAX ? FixedValue::FromRaw(static_cast<int32_t>(sum)) : FixedValue::MaxValue;
  }

 private:
  static bool IsBelowUnderFlow(FixedValue a_component) {
    return FixedMath::Abs(a_component) < FixedValue::MagnitudeUnderFlow;
  }
  static uint64_t Square(FixedValue a_component) {
    return static_cast<uint64_t>(int64_t{a_component.m_rawValue} * a_component.m_rawValue) >>
           FixedValue::c_fractionBits;
  }
};

struct FixedVector2 {
  QORV_STRUCT(FixedVector2)
  FixedValue x;
  FixedValue y;

  static const FixedVector2 ZERO;

  constexpr FixedVector2() = default;
  constexpr FixedVector2(FixedValue a_x, FixedValue a_y) : x(a_x), y(a_y) {}
  constexpr FixedVector2(float a_x, float a_y) : x(a_x), y(a_y) {}
  constexpr FixedVector2(int32_t a_x, int32_t a_y) : x(a_x), y(a_y) {}
  constexpr FixedVector2(Vector2 a_vec) : x(a_vec.x), y(a_vec.y) {}
  // See FixedMath for angles.
  static FixedVector2 Forward(int32_t a_angle) { return {FixedMath::Sin(a_angle), FixedMath::Cos(a_angle)}; }

  constexpr Vector2 ToVector() const { return {x.ToFloat(), y.ToFloat()}; }
  constexpr FixedVector3 x_y() const;
  std::string ToString() const;

  FixedValue SqrMagnitude() const { return ComputeSqrMagnitude(x, y); }
  FixedValue Magnitude() const { return ComputeMagnitude(x, y); }
  static FixedValue ComputeSqrMagnitude(FixedValue a_x, FixedValue a_y) { return FixedLength::SquaredOf(a_x, a_y); }
  static FixedValue ComputeMagnitude(FixedValue a_x, FixedValue a_y) { return FixedLength::Of(a_x, a_y); }
  static FixedValue SqrDistance(FixedVector2 a_v1, FixedVector2 a_v2) {
    return ComputeSqrMagnitude(a_v2.x - a_v1.x, a_v2.y - a_v1.y);
  }
  static FixedValue Distance(FixedVector2 a_v1, FixedVector2 a_v2) {
    return ComputeMagnitude(a_v2.x - a_v1.x, a_v2.y - a_v1.y);
  }
  // Returns false and does not change a_outVector if the length is at most Epsilon. Components below 1/128 of the
  // length become zero.
  bool Normalize(FixedVector2& a_outVector) const;
  void Normalize() { Normalize(*this); }
  constexpr void ToZero() { *this = FixedVector2(); }

  static constexpr FixedValue Dot(FixedVector2 a_lhs, FixedVector2 a_rhs) {
    return a_lhs.x * a_rhs.x + a_lhs.y * a_rhs.y;
  }
  // Rotate in the direction of growing angles.
  constexpr FixedVector2 Spin90() const { return {y, -x}; }
  constexpr FixedVector2 Spin180() const { return {-x, -y}; }
  constexpr FixedVector2 Spin270() const { return {-y, x}; }

  constexpr bool operator==(const FixedVector2&) const = default;
  int32_t GetHashCode() const;  // ignores the fractional parts

  constexpr FixedVector2& operator+=(FixedVector2 a_rhs) { return *this = {x + a_rhs.x, y + a_rhs.y}; }
  constexpr FixedVector2& operator-=(FixedVector2 a_rhs) { return *this = {x - a_rhs.x, y - a_rhs.y}; }
};

struct FixedVector3 {
  QORV_STRUCT(FixedVector3)
  FixedValue x;
  FixedValue y;
  FixedValue z;

  static const FixedVector3 DOWN, ZERO;

  constexpr FixedVector3() = default;
  constexpr FixedVector3(FixedValue a_x, FixedValue a_y, FixedValue a_z) : x(a_x), y(a_y), z(a_z) {}
  constexpr FixedVector3(float a_x, float a_y, float a_z) : x(a_x), y(a_y), z(a_z) {}
  constexpr FixedVector3(int32_t a_x, int32_t a_y, int32_t a_z) : x(a_x), y(a_y), z(a_z) {}
  constexpr FixedVector3(Vector3 a_vec) : x(a_vec.x), y(a_vec.y), z(a_vec.z) {}
  static FixedVector3 Forward(int32_t a_angle) { return FixedVector2::Forward(a_angle).x_y(); }

  constexpr Vector3 ToVector() const { return {x.ToFloat(), y.ToFloat(), z.ToFloat()}; }
  constexpr FixedVector2 xz() const { return {x, z}; }
  std::string ToString() const;

  FixedValue SqrMagnitude() const { return FixedLength::SquaredOf(x, y, z); }
  FixedValue Magnitude() const { return FixedLength::Of(x, y, z); }
  static FixedValue SqrDistance(FixedVector3 a_v1, FixedVector3 a_v2) {
    return FixedLength::SquaredOf(a_v2.x - a_v1.x, a_v2.y - a_v1.y, a_v2.z - a_v1.z);
  }
  static FixedValue Distance(FixedVector3 a_v1, FixedVector3 a_v2) {
    return FixedLength::Of(a_v2.x - a_v1.x, a_v2.y - a_v1.y, a_v2.z - a_v1.z);
  }
  // See FixedVector2::Normalize.
  bool Normalize(FixedVector3& a_outVector) const;
  void Normalize() { Normalize(*this); }
  constexpr void ToZero() { *this = FixedVector3(); }

  static constexpr FixedValue Dot(FixedVector3 a_lhs, FixedVector3 a_rhs) {
    return a_lhs.x * a_rhs.x + a_lhs.y * a_rhs.y + a_lhs.z * a_rhs.z;
  }
  static constexpr FixedVector3 Cross(FixedVector3 l, FixedVector3 r) {
    return {l.y * r.z - l.z * r.y, l.z * r.x - l.x * r.z, l.x * r.y - l.y * r.x};
  }
  // Rotate about the vertical axis, in the direction of growing angles.
  constexpr FixedVector3 Spin90() const { return {z, y, -x}; }
  constexpr FixedVector3 Spin180() const { return {-x, y, -z}; }
  constexpr FixedVector3 Spin270() const { return {-z, y, x}; }

  constexpr bool operator==(const FixedVector3&) const = default;
  int32_t GetHashCode() const;

  constexpr FixedVector3& operator+=(FixedVector3 a_rhs) { return *this = {x + a_rhs.x, y + a_rhs.y, z + a_rhs.z}; }
  constexpr FixedVector3& operator-=(FixedVector3 a_rhs) { return *this = {x - a_rhs.x, y - a_rhs.y, z - a_rhs.z}; }
};

constexpr FixedVector3 FixedVector2::x_y() const {
  return {x, FixedValue(), y};
}

constexpr FixedVector2 operator+(FixedVector2 a_lhs, FixedVector2 a_rhs) {
  return a_lhs += a_rhs;
}
constexpr FixedVector2 operator-(FixedVector2 a_lhs, FixedVector2 a_rhs) {
  return a_lhs -= a_rhs;
}
constexpr FixedVector3 operator+(FixedVector3 a_lhs, FixedVector3 a_rhs) {
  return a_lhs += a_rhs;
}
constexpr FixedVector3 operator-(FixedVector3 a_lhs, FixedVector3 a_rhs) {
  return a_lhs -= a_rhs;
}

// The result for a FixedValue and for a float can differ: (1.0, 0) * -1.0f is one raw unit closer to zero than (-1.0,
// 0).
constexpr FixedVector2 operator*(FixedVector2 a_lhs, FixedValue a_rhs) {
  return {a_lhs.x * a_rhs, a_lhs.y * a_rhs};
}
constexpr FixedVector2 operator*(FixedValue a_lhs, FixedVector2 a_rhs) {
  return a_rhs * a_lhs;
}
constexpr FixedVector2 operator*(FixedVector2 a_lhs, float a_rhs) {
  return a_lhs.ToVector() * a_rhs;
}
constexpr FixedVector2 operator*(float a_lhs, FixedVector2 a_rhs) {
  return a_rhs * a_lhs;
}
constexpr FixedVector3 operator*(FixedVector3 a_lhs, FixedValue a_rhs) {
  return {a_lhs.x * a_rhs, a_lhs.y * a_rhs, a_lhs.z * a_rhs};
}
constexpr FixedVector3 operator*(FixedValue a_lhs, FixedVector3 a_rhs) {
  return a_rhs * a_lhs;
}
constexpr FixedVector3 operator*(FixedVector3 a_lhs, float a_rhs) {
  return a_lhs.ToVector() * a_rhs;
}
constexpr FixedVector3 operator*(float a_lhs, FixedVector3 a_rhs) {
  return a_rhs * a_lhs;
}

// Deleted, because an integer would silently convert to float. Pass a FixedValue or a float.
template <class V>
concept FixedVector = std::same_as<V, FixedVector2> || std::same_as<V, FixedVector3>;
template <FixedVector V>
void operator*(V, std::integral auto) = delete;
template <FixedVector V>
void operator*(std::integral auto, V) = delete;

inline constexpr FixedVector2 FixedVector2::ZERO;
inline constexpr FixedVector3 FixedVector3::DOWN{FixedValue::ZERO, FixedValue::NEGONE, FixedValue::ZERO};
inline constexpr FixedVector3 FixedVector3::ZERO;

}  // namespace qorv

template <>
struct std::hash<qorv::FixedVector2> {
  size_t operator()(qorv::FixedVector2 a_v) const noexcept { return static_cast<size_t>(a_v.GetHashCode()); }
};
template <>
struct std::hash<qorv::FixedVector3> {
  size_t operator()(qorv::FixedVector3 a_v) const noexcept { return static_cast<size_t>(a_v.GetHashCode()); }
};
