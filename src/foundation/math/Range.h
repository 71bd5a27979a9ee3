// A closed interval of integers (IntRange) or floats (FloatRange). The constructors and Set put the bounds in order.
#pragma once

#include <cstdint>
#include <span>

#include "foundation/Object.h"
#include "foundation/math/Compare.h"

namespace qorv {

template <class T>
struct Range {
  T m_min{};
  T m_max{};

  constexpr T Min() const { return m_min; }
  constexpr T Max() const { return m_max; }

  constexpr void Set(T a_value1, T a_value2) {
    const bool isInOrder = Compare(a_value1, a_value2) < 0;
    m_min = isInOrder ? a_value1 : a_value2;
    m_max = isInOrder ? a_value2 : a_value1;
  }
  // Replaces the lower bound if the value is below the upper bound, else the upper bound.
  constexpr void Set(T a_value) { (Compare(a_value, m_max) < 0 ? m_min : m_max) = a_value; }

  constexpr bool Contains(T a_value) const { return Compare(a_value, m_min) >= 0 && Compare(a_value, m_max) <= 0; }
  constexpr T Clamp(T a_value) const {
    if (Compare(a_value, m_min) < 0) return m_min;
    return Compare(a_value, m_max) > 0 ? m_max : a_value;
  }

  constexpr bool operator==(const Range&) const = default;

 protected:
  constexpr void Cover(const Range& a_other) {
    if (Compare(a_other.m_min, m_min) < 0) m_min = a_other.m_min;
    if (Compare(a_other.m_max, m_max) > 0) m_max = a_other.m_max;
  }
};

struct IntRange : Range<int32_t> {
  QORV_STRUCT(IntRange)
  constexpr IntRange() = default;
  constexpr IntRange(int32_t a_value1, int32_t a_value2) { Set(a_value1, a_value2); }
  // The smallest range that covers all ranges of the list. Throws IndexOutOfRange for an empty list.
  explicit IntRange(std::span<const IntRange> a_list);

  // The number of integers in the range.
  constexpr int32_t Length() const { return static_cast<int32_t>(int64_t{m_max} - m_min + 1); }
};

struct FloatRange : Range<float> {
  QORV_STRUCT(FloatRange)
  constexpr FloatRange() = default;
  constexpr FloatRange(float a_value1, float a_value2) { Set(a_value1, a_value2); }
  explicit FloatRange(std::span<const FloatRange> a_list);

  constexpr float Length() const { return m_max - m_min; }
};

}  // namespace qorv
