// Trigonometry, roots and rounding for the deterministic simulation. The raw results are the same on every machine.
//
// Angles are integers, 4096 for a full turn. Angle a points along (sin a, cos a) on the ground: 0 along +z (+y of 2D
// vectors), 1024 along +x.
#pragma once

#include <array>
#include <cmath>
#include <cstdint>

#include "foundation/math/FixedValue.h"

namespace qorv {

class FixedMath {
 public:
  static constexpr int32_t c_divsPerCircle = 4096;
  static constexpr int32_t c_halfCircle = 2048;
  static constexpr int32_t c_quarterCircle = 1024;
  static constexpr int c_atan2Bits = 7;
  static constexpr int32_t c_atan2Size = 128;
  static constexpr int SQRT_SHIFT_BITS = 9;

  static constexpr FixedValue THREESIXTY{360};
  static constexpr FixedValue DIVS_PER_CIRCLE{c_divsPerCircle};
  static constexpr FixedValue HALF_CIRCLE{c_halfCircle};
  static constexpr FixedValue QUARTER_CIRCLE{c_quarterCircle};
  static constexpr FixedValue ATAN2_SIZE_MINUS_ONE{c_atan2Size - 1};
  static constexpr FixedValue s_invAtan2SizeMinus1 = FixedValue::ONE / ATAN2_SIZE_MINUS_ONE;

  // Indexed by angle. Negative sines are one raw unit closer to zero than the positive ones.
  static const std::array<FixedValue, c_divsPerCircle> s_sinTable;
  // indexed [y][x]
  static const std::array<std::array<int32_t, c_atan2Size>, c_atan2Size> s_atan2Table;

  static FixedValue Sin(int32_t a_angle) { return s_sinTable[a_angle & (c_divsPerCircle - 1)]; }
  static FixedValue Cos(int32_t a_angle) { return Sin(FixedValue::Wrap(int64_t{a_angle} + c_quarterCircle)); }
  // Returns the angle from 1024 to 3072 with that sine, or 0 for values outside -1.0 to 1.0.
  static int32_t Asin(FixedValue a_value);
  // Returns the angle from 0 to 2048 with that cosine, or 0 for values outside -1.0 to 1.0.
  static int32_t Acos(FixedValue a_value);
  // Returns -2048 to 2048, with the resolution of the 128 by 128 table.
  static int32_t Atan2(FixedValue y, FixedValue x);

  // Rounds down. Throws std::invalid_argument for negative values.
  static FixedValue Sqrt(FixedValue a_value) {
    if (a_value < FixedValue::ZERO) ThrowNegativeRoot();
    // Exact: a double holds the scaled value, which has at most 45 bits, and no root is so close below an integer that
    // it would be rounded up to it.
    const auto scaled = static_cast<double>(int64_t{a_value.m_rawValue} << FixedValue::c_fractionBits);
    return FixedValue::FromRaw(static_cast<int32_t>(std::sqrt(scaled)));
  }
  // Exact from -16384.0 up to 16384.0, and a few raw units off outside. FixedValue::Abs is always exact.
  static constexpr FixedValue Abs(FixedValue a_val) {
    const int32_t sign = a_val.m_rawValue >> 28;
    return FixedValue::FromRaw(FixedValue::Wrap(int64_t{a_val.m_rawValue} + sign) ^ sign);
  }
  // Returns ONE, NEGONE or ZERO. ZERO also for the lowest raw value.
  static constexpr FixedValue Sign(FixedValue a_val) {
    return FixedValue((a_val.m_rawValue >> 31) - ((-a_val).m_rawValue >> 31));
  }
  // Checks the lower bound first.
  static constexpr FixedValue Clamp(FixedValue a_val, FixedValue a_min, FixedValue a_max) {
    if (a_val < a_min) return a_min;
    return a_max < a_val ? a_max : a_val;
  }
  static constexpr FixedValue Min(FixedValue a_lhs, FixedValue a_rhs) { return a_lhs < a_rhs ? a_lhs : a_rhs; }
  static constexpr FixedValue Max(FixedValue a_lhs, FixedValue a_rhs) { return a_rhs < a_lhs ? a_lhs : a_rhs; }
  // Clamps a_t to 0..1.
  static constexpr FixedValue Lerp(FixedValue a_lhs, FixedValue a_rhs, FixedValue a_t) {
    const FixedValue t = Clamp(a_t, FixedValue::ZERO, FixedValue::ONE);
    return (FixedValue::ONE - t) * a_lhs + t * a_rhs;
  }
  // Rounds halves up.
  static constexpr FixedValue Round(FixedValue a_value) { return Floor(a_value + FixedValue::POINTFIVE); }
  static constexpr FixedValue Floor(FixedValue a_value) {
    return FixedValue::FromRaw(a_value.m_rawValue & ~FixedValue::c_fractionMask);
  }
  static constexpr FixedValue Ceiling(FixedValue a_value) {
    return Floor(a_value) == a_value ? a_value : Floor(a_value + FixedValue::ONE);
  }

  static constexpr float ToDeg(int32_t a_angle) {
    return static_cast<float>(a_angle) * 360.0f * (1.0f / c_divsPerCircle);
  }
  static constexpr int32_t ToFixedAngle(float a_deg) { return FixedValue::Truncate(a_deg / 360.0f * c_divsPerCircle); }
  // Only correct below 32 degrees, because the product overflows. The simulation uses the overload for float.
  static constexpr int32_t ToFixedAngle(FixedValue a_deg) { return (a_deg * DIVS_PER_CIRCLE / THREESIXTY).ToInt(); }
  // The rotation from one angle to the other. Only correct if they differ by less than 1.5 turns.
  static constexpr int32_t DeltaAngle(int32_t a_angle1, int32_t a_angle2) {
    int32_t delta = FixedValue::Wrap(int64_t{a_angle2} - a_angle1);
    if (delta > c_halfCircle) delta -= c_divsPerCircle;
    if (delta < -c_halfCircle) delta += c_divsPerCircle;
    return delta;
  }

  // A component of the normalised vector. Zero if the component is below 1/128 of the length, which must not be zero.
  static constexpr FixedValue SafeNormalComponent(FixedValue a_componentValue, FixedValue a_magnitude) {
    const bool isLarge = Abs(a_componentValue) >= a_magnitude * FixedValue::MagnitudeUnderFlow;
    return isLarge ? a_componentValue / a_magnitude : FixedValue::ZERO;
  }

 private:
  [[noreturn]] static void ThrowNegativeRoot();
};

}  // namespace qorv
