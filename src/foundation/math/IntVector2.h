// A cell of the town's grid, or an offset between two cells.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/Object.h"

namespace qorv {

struct IntVector2 {
  QORV_STRUCT(IntVector2)
  int32_t X = 0;
  int32_t Y = 0;

  constexpr IntVector2() = default;
  constexpr IntVector2(int32_t a_x, int32_t a_y) : X(a_x), Y(a_y) {}
  // Reads "3,-4". A text without exactly two parts gives (0, 0), and a part that is not a number gives 0.
  explicit IntVector2(std::string_view a_str);

  constexpr bool IsZero() const { return X == 0 && Y == 0; }
  constexpr void ToZero() { X = Y = 0; }
  std::string ToString() const;  // "3, -4"

  constexpr bool operator==(const IntVector2&) const = default;
  constexpr int32_t GetHashCode() const {
    return static_cast<int32_t>((static_cast<uint32_t>(X) & 0xFFFF) | static_cast<uint32_t>(Y) << 16);
  }
};

// The operators wrap on overflow.
constexpr IntVector2 operator+(IntVector2 a, IntVector2 b) {
  return {static_cast<int32_t>(int64_t{a.X} + b.X), static_cast<int32_t>(int64_t{a.Y} + b.Y)};
}
constexpr IntVector2 operator-(IntVector2 a, IntVector2 b) {
  return {static_cast<int32_t>(int64_t{a.X} - b.X), static_cast<int32_t>(int64_t{a.Y} - b.Y)};
}
constexpr IntVector2 operator*(IntVector2 a, int32_t a_rhs) {
  return {static_cast<int32_t>(int64_t{a.X} * a_rhs), static_cast<int32_t>(int64_t{a.Y} * a_rhs)};
}

}  // namespace qorv

template <>
struct std::hash<qorv::IntVector2> {
  size_t operator()(qorv::IntVector2 a_v) const noexcept { return static_cast<size_t>(a_v.GetHashCode()); }
};
