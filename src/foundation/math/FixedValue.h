// The fixed-point number of the deterministic simulation: 32 bits with 14 fractional bits, so 1.0 is raw 16384.
// Positions, ranges, hit points, damage and percentages are FixedValues. The server replays the same battles, so every
// overflow, truncation and rounding here is part of the result.
#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/Object.h"

namespace qorv {

struct FixedValue {
  QORV_STRUCT(FixedValue)
  static constexpr int c_fractionBits = 14;
  static constexpr int c_integerBits = 17;
  static constexpr int32_t c_one = 16384;
  static constexpr int32_t c_fractionMask = 16383;
  static constexpr int c_underFlowBits = 7;

  static const FixedValue ZERO, ONE, TWO, NEGONE, SIXTEEN, POINTFIVE;
  static const FixedValue POINTONE;  // slightly below 0.1
  static const FixedValue Epsilon;   // one raw unit
  static const FixedValue MaxValue;
  static const FixedValue MinValue;            // -MaxValue
  static const FixedValue MagnitudeUnderFlow;  // vector components below this value count as zero

  int32_t m_rawValue = 0;

  constexpr FixedValue() = default;
  // Integers from -131072 to 131071 convert exactly, and wrap beyond. Explicit, because through float negative integers
  // would become one raw unit closer to zero.
  constexpr explicit FixedValue(int32_t a_value) : m_rawValue(Wrap(int64_t{a_value} * c_one)) {}
  template <std::integral T>
    requires(sizeof(T) > sizeof(int32_t))
  explicit FixedValue(T) = delete;  // would be truncated silently
  constexpr FixedValue(std::same_as<float> auto a_value) : m_rawValue(RawFromFloat(a_value)) {}
  constexpr explicit FixedValue(std::same_as<double> auto a_value) : FixedValue(static_cast<float>(a_value)) {}
  static constexpr FixedValue FromRaw(int32_t a_rawValue) {
    FixedValue result;
    result.m_rawValue = a_rawValue;
    return result;
  }

  // Rounds down: -0.5 becomes -1.
  constexpr int32_t ToInt() const { return m_rawValue >> c_fractionBits; }
  constexpr float ToFloat() const { return static_cast<float>(m_rawValue) * (1.0f / c_one); }
  // The distance to the next lower integer: 0.75 for -0.25.
  constexpr float FractionalPart() const { return static_cast<float>(m_rawValue & c_fractionMask) * (1.0f / c_one); }
  std::string ToString() const;

  // The raw value in the format of records and messages: its two's complement in hexadecimal digits, "ffffc000" for
  // -1.0. FromHex returns 0 for an invalid text.
  std::string ToHex() const;
  static FixedValue FromHex(std::string_view a_text);

  // These functions change the value itself.
  constexpr void ToZero() { m_rawValue = 0; }
  constexpr void Abs() { *this = m_rawValue < 0 ? -*this : *this; }  // exact, unlike FixedMath::Abs
  constexpr void Squared() { *this = *this * *this; }
  void Sqrt();  // throws std::invalid_argument for a negative value

  constexpr std::strong_ordering operator<=>(const FixedValue&) const = default;
  // The raw difference. Its sign is only correct if the values are less than 131072.0 apart.
  constexpr int32_t CompareTo(FixedValue a_other) const { return (*this - a_other).m_rawValue; }
  constexpr int32_t GetHashCode() const { return m_rawValue; }

  friend constexpr FixedValue operator+(FixedValue a_lhs, FixedValue a_rhs) {
    return FromRaw(Wrap(int64_t{a_lhs.m_rawValue} + a_rhs.m_rawValue));
  }
  friend constexpr FixedValue operator-(FixedValue a_lhs, FixedValue a_rhs) {
    return FromRaw(Wrap(int64_t{a_lhs.m_rawValue} - a_rhs.m_rawValue));
  }
  friend constexpr FixedValue operator-(FixedValue a_lhs, std::same_as<int32_t> auto a_rhs) {
    return a_lhs - FixedValue(a_rhs);
  }
  friend constexpr FixedValue operator-(FixedValue a_value) { return FixedValue() - a_value; }
  // Rounds down.
  friend constexpr FixedValue operator*(FixedValue a_lhs, FixedValue a_rhs) {
    return FromRaw(Wrap(int64_t{a_lhs.m_rawValue} * a_rhs.m_rawValue >> c_fractionBits));
  }
  // Rounds toward zero. Throws std::domain_error if the divisor is 0.
  friend constexpr FixedValue operator/(FixedValue a_lhs, FixedValue a_rhs) {
    if (a_rhs.m_rawValue == 0) ThrowDivisionByZero();
    return FromRaw(Wrap(int64_t{a_lhs.m_rawValue} * c_one / a_rhs.m_rawValue));
  }
  constexpr FixedValue& operator+=(FixedValue a_rhs) { return *this = *this + a_rhs; }
  constexpr FixedValue& operator-=(FixedValue a_rhs) { return *this = *this - a_rhs; }
  constexpr FixedValue& operator*=(FixedValue a_rhs) { return *this = *this * a_rhs; }
  constexpr FixedValue& operator/=(FixedValue a_rhs) { return *this = *this / a_rhs; }

  // Returns the low 32 bits.
  static constexpr int32_t Wrap(int64_t a_value) { return static_cast<int32_t>(static_cast<uint32_t>(a_value)); }
  // Rounds toward zero. Returns the nearest limit for values outside the range, and 0 for NaN.
  static constexpr int32_t Truncate(float a_value) {
    if (a_value >= 2147483648.0f) return INT32_MAX;
    if (a_value <= -2147483648.0f) return INT32_MIN;
    return a_value == a_value ? static_cast<int32_t>(a_value) : 0;
  }

 private:
  // These must stay three separate single-precision operations. Truncating after the addition makes negative numbers up
  // to one raw unit closer to zero than positive ones: -1.0 becomes -16383.
  static constexpr int32_t RawFromFloat(float a_value) {
    const float scaled = a_value * c_one;
    const float shifted = scaled + 0.5f;
    return Truncate(shifted);
  }
  [[noreturn]] static void ThrowDivisionByZero();
};

inline constexpr FixedValue FixedValue::ZERO = FromRaw(0);
inline constexpr FixedValue FixedValue::ONE = FromRaw(c_one);
inline constexpr FixedValue FixedValue::TWO = FromRaw(2 * c_one);
inline constexpr FixedValue FixedValue::NEGONE = FromRaw(-c_one);
inline constexpr FixedValue FixedValue::SIXTEEN = FromRaw(16 * c_one);
inline constexpr FixedValue FixedValue::POINTFIVE = FromRaw(c_one / 2);
inline constexpr FixedValue FixedValue::POINTONE = FromRaw(1638);
inline constexpr FixedValue FixedValue::Epsilon = FromRaw(1);
inline constexpr FixedValue FixedValue::MaxValue = FromRaw(INT32_MAX);
inline constexpr FixedValue FixedValue::MinValue = FromRaw(-INT32_MAX);
inline constexpr FixedValue FixedValue::MagnitudeUnderFlow = FromRaw(c_one >> c_underFlowBits);

}  // namespace qorv

template <>
struct std::hash<qorv::FixedValue> {
  size_t operator()(qorv::FixedValue a_value) const noexcept { return static_cast<size_t>(a_value.GetHashCode()); }
};
