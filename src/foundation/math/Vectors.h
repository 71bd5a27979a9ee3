// Single-precision vectors, rotations, boxes and matrices for scenes, screens, cameras and effects. The simulation uses
// FixedValue and its vectors instead.
//
// The coordinate system is left-handed, with y up. Angles are in degrees. Yaw 0 looks along +z, positive yaw turns
// towards +x, and positive pitch (about x) looks down. Euler angles rotate about z first, then x, then y.
#pragma once

#include <array>

#include "foundation/Object.h"

namespace qorv {

struct Vector2 {
  QORV_STRUCT(Vector2)
  float x = 0;
  float y = 0;

  static const Vector2 Zero, One, Up, Right;

  constexpr Vector2() = default;
  constexpr Vector2(float a_x, float a_y) : x(a_x), y(a_y) {}

  constexpr float SqrMagnitude() const { return x * x + y * y; }
  float Magnitude() const;
  // Returns the zero vector if this one is too short to have a direction.
  Vector2 Normalized() const;

  constexpr Vector2& operator+=(Vector2 a_v) { return *this = {x + a_v.x, y + a_v.y}; }
  constexpr Vector2& operator-=(Vector2 a_v) { return *this = {x - a_v.x, y - a_v.y}; }
  constexpr Vector2& operator*=(float a_factor) { return *this = {x * a_factor, y * a_factor}; }
  constexpr Vector2& operator/=(float a_divisor) { return *this = {x / a_divisor, y / a_divisor}; }
  constexpr bool operator==(const Vector2&) const = default;
};

constexpr Vector2 operator+(Vector2 a, Vector2 b) {
  return a += b;
}
constexpr Vector2 operator-(Vector2 a, Vector2 b) {
  return a -= b;
}
constexpr Vector2 operator-(Vector2 a) {
  return {-a.x, -a.y};
}
constexpr Vector2 operator*(Vector2 a, float a_factor) {
  return a *= a_factor;
}
constexpr Vector2 operator*(float a_factor, Vector2 a) {
  return a *= a_factor;
}
constexpr Vector2 operator/(Vector2 a, float a_divisor) {
  return a /= a_divisor;
}

struct Vector3 {
  QORV_STRUCT(Vector3)
  float x = 0;
  float y = 0;
  float z = 0;

  static const Vector3 Zero, One, Up, Right, Forward;

  constexpr Vector3() = default;
  constexpr Vector3(float a_x, float a_y, float a_z = 0) : x(a_x), y(a_y), z(a_z) {}
  constexpr explicit Vector3(Vector2 a_xy, float a_z = 0) : x(a_xy.x), y(a_xy.y), z(a_z) {}

  constexpr Vector2 XY() const { return {x, y}; }
  constexpr float SqrMagnitude() const { return x * x + y * y + z * z; }
  float Magnitude() const;
  // Returns the zero vector if this one is too short to have a direction.
  Vector3 Normalized() const;

  constexpr Vector3& operator+=(Vector3 a_v) { return *this = {x + a_v.x, y + a_v.y, z + a_v.z}; }
  constexpr Vector3& operator-=(Vector3 a_v) { return *this = {x - a_v.x, y - a_v.y, z - a_v.z}; }
  constexpr Vector3& operator*=(float a_factor) { return *this = {x * a_factor, y * a_factor, z * a_factor}; }
  constexpr Vector3& operator/=(float a_divisor) { return *this = {x / a_divisor, y / a_divisor, z / a_divisor}; }
  constexpr bool operator==(const Vector3&) const = default;
};

constexpr Vector3 operator+(Vector3 a, Vector3 b) {
  return a += b;
}
constexpr Vector3 operator-(Vector3 a, Vector3 b) {
  return a -= b;
}
constexpr Vector3 operator-(Vector3 a) {
  return {-a.x, -a.y, -a.z};
}
constexpr Vector3 operator*(Vector3 a, float a_factor) {
  return a *= a_factor;
}
constexpr Vector3 operator*(float a_factor, Vector3 a) {
  return a *= a_factor;
}
constexpr Vector3 operator/(Vector3 a, float a_divisor) {
  return a /= a_divisor;
}

struct Vector4 {
  QORV_STRUCT(Vector4)
  float x = 0;
  float y = 0;
  float z = 0;
  float w = 0;

  constexpr Vector4() = default;
  constexpr Vector4(float a_x, float a_y, float a_z = 0, float a_w = 0) : x(a_x), y(a_y), z(a_z), w(a_w) {}
  constexpr explicit Vector4(Vector3 a_xyz, float a_w = 0) : x(a_xyz.x), y(a_xyz.y), z(a_xyz.z), w(a_w) {}

  constexpr Vector3 XYZ() const { return {x, y, z}; }
  constexpr bool operator==(const Vector4&) const = default;
};

constexpr Vector4 operator+(Vector4 a, Vector4 b) {
  return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
}
constexpr Vector4 operator-(Vector4 a, Vector4 b) {
  return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w};
}
constexpr Vector4 operator*(Vector4 a, float a_f) {
  return {a.x * a_f, a.y * a_f, a.z * a_f, a.w * a_f};
}

constexpr float Dot(Vector2 a, Vector2 b) {
  return a.x * b.x + a.y * b.y;
}
constexpr float Dot(Vector3 a, Vector3 b) {
  return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
// Multiplies component by component.
constexpr Vector2 Scale(Vector2 a, Vector2 b) {
  return {a.x * b.x, a.y * b.y};
}
constexpr Vector3 Scale(Vector3 a, Vector3 b) {
  return {a.x * b.x, a.y * b.y, a.z * b.z};
}
float Distance(Vector2 a, Vector2 b);
float Distance(Vector3 a, Vector3 b);
// The unsigned angle between two directions in degrees, 0 to 180. 0 if one of them has no length.
float Angle(Vector3 a_from, Vector3 a_to);

// A rotation. `a * b` rotates by b first, then by a.
struct Quaternion {
  QORV_STRUCT(Quaternion)
  float x = 0;
  float y = 0;
  float z = 0;
  float w = 1;

  static const Quaternion Identity;

  constexpr Quaternion() = default;
  constexpr Quaternion(float a_x, float a_y, float a_z, float a_w) : x(a_x), y(a_y), z(a_z), w(a_w) {}

  static Quaternion FromEuler(Vector3 a_degrees);
  static Quaternion FromAxis(Vector3 a_axis, float a_degrees);
  // Rotates +z into the direction, with the y axis as close to a_up as possible. Returns Identity for a zero vector.
  static Quaternion Look(Vector3 a_direction, Vector3 a_up = Vector3(0, 1, 0));
  // The shortest rotation from one direction to another. Returns Identity if one of them is a zero vector.
  static Quaternion Between(Vector3 a_from, Vector3 a_to);

  // Angles are at least 0 and below 360. For a rotation that looks straight up or down, roll is 0.
  Vector3 ToEuler() const;
  constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
  // Returns Identity if the length is zero.
  Quaternion Normalized() const;

  constexpr bool operator==(const Quaternion&) const = default;
};

constexpr Quaternion operator*(Quaternion a, Quaternion b) {
  return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
          a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}
constexpr Vector3 operator*(Quaternion a_rotation, Vector3 a_v) {
  const Vector3 axis(a_rotation.x, a_rotation.y, a_rotation.z);
  const Vector3 twice = Cross(axis, a_v) * 2.0f;
  return a_v + twice * a_rotation.w + Cross(axis, twice);
}

struct Color {
  QORV_STRUCT(Color)
  float r = 0;
  float g = 0;
  float b = 0;
  float a = 0;

  static const Color White, Black, Clear;

  constexpr Color() = default;
  constexpr Color(float a_r, float a_g, float a_b, float a_a = 1) : r(a_r), g(a_g), b(a_b), a(a_a) {}

  constexpr Color WithAlpha(float a_alpha) const { return {r, g, b, a_alpha}; }
  constexpr bool operator==(const Color&) const = default;
};

constexpr Color operator+(Color a, Color b) {
  return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a};
}
constexpr Color operator-(Color a, Color b) {
  return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a};
}
constexpr Color operator*(Color a, Color b) {
  return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}
constexpr Color operator*(Color a, float a_f) {
  return {a.r * a_f, a.g * a_f, a.b * a_f, a.a * a_f};
}

// A 2D rectangle: its corner with the smallest coordinates, and its size.
struct Rect {
  QORV_STRUCT(Rect)
  float x = 0;
  float y = 0;
  float width = 0;
  float height = 0;

  constexpr Rect() = default;
  constexpr Rect(float a_x, float a_y, float a_width, float a_height)
      : x(a_x), y(a_y), width(a_width), height(a_height) {}
  static constexpr Rect FromCorners(Vector2 a_min, Vector2 a_max) {
    return {a_min.x, a_min.y, a_max.x - a_min.x, a_max.y - a_min.y};
  }

  constexpr Vector2 Min() const { return {x, y}; }
  constexpr Vector2 Max() const { return {x + width, y + height}; }
  constexpr Vector2 Size() const { return {width, height}; }
  constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
  // The edges with the smallest coordinates belong to the rectangle, the opposite ones do not.
  constexpr bool Contains(Vector2 a_point) const {
    return a_point.x >= x && a_point.x < x + width && a_point.y >= y && a_point.y < y + height;
  }
  constexpr bool Overlaps(const Rect& a_other) const {
    return a_other.x < x + width && x < a_other.x + a_other.width && a_other.y < y + height &&
           y < a_other.y + a_other.height;
  }
  constexpr bool operator==(const Rect&) const = default;
};

// An axis-aligned box: its centre and half its size.
struct Bounds {
  QORV_STRUCT(Bounds)
  Vector3 center;
  Vector3 extents;

  constexpr Bounds() = default;
  constexpr Bounds(Vector3 a_center, Vector3 a_size) : center(a_center), extents(a_size * 0.5f) {}
  static constexpr Bounds FromCorners(Vector3 a_min, Vector3 a_max) { return {(a_min + a_max) * 0.5f, a_max - a_min}; }

  constexpr Vector3 Min() const { return center - extents; }
  constexpr Vector3 Max() const { return center + extents; }
  constexpr Vector3 Size() const { return extents * 2.0f; }
  // Enlarges the box to include a point or another box.
  void Encapsulate(Vector3 a_point);
  void Encapsulate(const Bounds& a_other);
  // Points on the faces count as inside.
  bool Contains(Vector3 a_point) const;
  bool Intersects(const Bounds& a_other) const;
  constexpr bool operator==(const Bounds&) const = default;
};

struct Ray {
  Vector3 origin;
  Vector3 direction;  // must have length 1

  constexpr Vector3 At(float a_distance) const { return origin + direction * a_distance; }
};

// All points p with Dot(normal, p) + distance = 0.
struct Plane {
  Vector3 normal;
  float distance = 0;

  constexpr Plane() = default;
  constexpr Plane(Vector3 a_normal, float a_distance) : normal(a_normal), distance(a_distance) {}
  constexpr Plane(Vector3 a_normal, Vector3 a_point) : normal(a_normal), distance(-Dot(a_normal, a_point)) {}

  constexpr float DistanceTo(Vector3 a_point) const { return Dot(normal, a_point) + distance; }
  // Calculates the distance at which the ray meets the plane. Returns false and a distance of 0 if the ray is parallel
  // to the plane, and false and a negative distance if the plane is behind the ray.
  bool Raycast(const Ray& a_ray, float& a_distance) const;
};

// A transformation of column vectors: `a * b` applies b first. Element (row, column) has the index row + 4 * column.
struct Matrix4x4 {
  QORV_STRUCT(Matrix4x4)
  std::array<float, 16> elements = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

  // Scales, then rotates, then translates.
  static Matrix4x4 FromPlacement(Vector3 a_position, Quaternion a_rotation, Vector3 a_scale);

  constexpr float& operator()(int a_row, int a_column) { return elements[a_row + 4 * a_column]; }
  constexpr float operator()(int a_row, int a_column) const { return elements[a_row + 4 * a_column]; }

  Vector3 Point(Vector3 a_point) const;          // includes the translation; for affine matrices
  Vector3 Direction(Vector3 a_direction) const;  // ignores the translation
  // Returns all zeros if the matrix is singular.
  Matrix4x4 Inverse() const;

  constexpr bool operator==(const Matrix4x4&) const = default;
};

Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b);
Vector4 operator*(const Matrix4x4& a, Vector4 a_v);

// Interpolate from a (t = 0) to b (t = 1). Lerp clamps t to 0..1, LerpUnclamped does not.
float Lerp(float a, float b, float t);
Vector2 Lerp(Vector2 a, Vector2 b, float t);
Vector3 Lerp(Vector3 a, Vector3 b, float t);
Color Lerp(Color a, Color b, float t);
constexpr float LerpUnclamped(float a, float b, float t) {
  return a + (b - a) * t;
}
constexpr Vector2 LerpUnclamped(Vector2 a, Vector2 b, float t) {
  return a + (b - a) * t;
}
constexpr Vector3 LerpUnclamped(Vector3 a, Vector3 b, float t) {
  return a + (b - a) * t;
}
constexpr Color LerpUnclamped(Color a, Color b, float t) {
  return a + (b - a) * t;
}
// Interpolates the components along the shorter way, and normalises the result.
Quaternion LerpUnclamped(Quaternion a, Quaternion b, float t);
// Interpolates with zero speed at both ends: 3t² - 2t³, with t clamped to 0..1.
float SmoothStep(float a, float b, float t);
// The shortest rotation from one angle to another in degrees, above -180 and up to 180.
float DeltaAngle(float a_from, float a_to);

inline constexpr Vector2 Vector2::Zero{0, 0};
inline constexpr Vector2 Vector2::One{1, 1};
inline constexpr Vector2 Vector2::Up{0, 1};
inline constexpr Vector2 Vector2::Right{1, 0};
inline constexpr Vector3 Vector3::Zero{0, 0, 0};
inline constexpr Vector3 Vector3::One{1, 1, 1};
inline constexpr Vector3 Vector3::Up{0, 1, 0};
inline constexpr Vector3 Vector3::Right{1, 0, 0};
inline constexpr Vector3 Vector3::Forward{0, 0, 1};
inline constexpr Quaternion Quaternion::Identity{0, 0, 0, 1};
inline constexpr Color Color::White{1, 1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0, 1};
inline constexpr Color Color::Clear{0, 0, 0, 0};

}  // namespace qorv
