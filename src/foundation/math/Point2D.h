// Pairs of numbers, with static arithmetic functions for single components.
#pragma once

#include <bit>
#include <cstdint>
#include <stdexcept>
#include <string>

#include "foundation/math/Compare.h"
#include "foundation/text/Numbers.h"

namespace qorv {

// T must be four bytes wide, as GetHashCode copies the bits of each component into a uint32_t. The
// derived types fix T and add constructors and arithmetic.
template <class T>
struct Point2D {
  T X{};
  T Y{};

  constexpr bool operator==(const Point2D& a_other) const {
    return Compare(X, a_other.X) == 0 && Compare(Y, a_other.Y) == 0;
  }
  // Multiplies before the XOR, in unsigned arithmetic, so overflow wraps. X = 1 and Y = 2 as
  // integers give 397 ^ 2 = 399.
  constexpr int32_t GetHashCode() const {
    return static_cast<int32_t>(std::bit_cast<uint32_t>(X) * 397 ^ std::bit_cast<uint32_t>(Y));
  }
};

struct IntPoint2D : Point2D<int32_t> {
  constexpr IntPoint2D() = default;
  constexpr IntPoint2D(int32_t a_X, int32_t a_Y) : Point2D{a_X, a_Y} {}

  // Wrap on overflow.
  static constexpr int32_t Add(int32_t a, int32_t b) { return static_cast<int32_t>(int64_t{a} + b); }
  static constexpr int32_t Subtract(int32_t a, int32_t b) { return static_cast<int32_t>(int64_t{a} - b); }
  // The product of two 32-bit numbers fits in 64 bits. Only the cast back to 32 bits wraps.
  static constexpr int32_t Multiply(int32_t a, int32_t b) { return static_cast<int32_t>(int64_t{a} * b); }
  // Rounds toward zero.
  static constexpr int32_t Divide(int32_t a, int32_t b) {
    // Integer division by zero is undefined in C++, so it must be caught before the division.
    if (b == 0) throw std::domain_error("Attempted to divide by zero.");
    // In 64 bits even -2147483648 / -1 is defined. The quotient 2147483648 then wraps to
    // -2147483648.
    return static_cast<int32_t>(int64_t{a} / b);
  }

  friend constexpr IntPoint2D operator+(IntPoint2D a, IntPoint2D b) { return {Add(a.X, b.X), Add(a.Y, b.Y)}; }
  friend constexpr IntPoint2D operator-(IntPoint2D a, IntPoint2D b) { return {Subtract(a.X, b.X), Subtract(a.Y, b.Y)}; }
  std::string ToString() const { return ToText(X) + ", " + ToText(Y); }
};

struct FloatPoint2D : Point2D<float> {
  constexpr FloatPoint2D() = default;
  constexpr FloatPoint2D(float a_X, float a_Y) : Point2D{a_X, a_Y} {}

  static constexpr float Add(float a, float b) { return a + b; }
  static constexpr float Subtract(float a, float b) { return a - b; }
  static constexpr float Multiply(float a, float b) { return a * b; }
  // Unlike the integer version, does not throw for zero: the result is infinite or NaN.
  static constexpr float Divide(float a, float b) { return a / b; }
};

}  // namespace qorv
