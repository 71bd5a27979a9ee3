// A closed interval of whole numbers (IntRange) or floats (FloatRange); its bounds are always in order.
#pragma once

#include <concepts>
#include <cstdint>
#include <span>

#include "foundation/Errors.h"
#include "foundation/util/Compare.h"

namespace qorv {

template <class T>
struct Range {
  T m_min{};
  T m_max{};

  constexpr Range() = default;
  constexpr Range(T a_value1, T a_value2) { Set(a_value1, a_value2); }
  // The smallest range that covers all of them; throws when there is none.
  constexpr explicit Range(std::span<const Range> a_list) {
    if (a_list.empty()) throw IndexOutOfRange("No ranges to cover.");
    *this = a_list[0];
    for (const Range& range : a_list) {
      if (Compare(range.m_min, m_min) < 0) m_min = range.m_min;
      if (Compare(range.m_max, m_max) > 0) m_max = range.m_max;
    }
  }

  constexpr T Min() const { return m_min; }
  constexpr T Max() const { return m_max; }
  // How many whole numbers it holds, or how far its bounds are apart.
  constexpr T Length() const {
    if constexpr (std::integral<T>) {
      return static_cast<T>(int64_t{m_max} - m_min + 1);
    } else {
      return m_max - m_min;
    }
  }

  constexpr void Set(T a_value1, T a_value2) {
    const bool isInOrder = Compare(a_value1, a_value2) < 0;
    m_min = isInOrder ? a_value1 : a_value2;
    m_max = isInOrder ? a_value2 : a_value1;
  }
  // Moves the lower bound to any value below the upper one, else the upper bound.
  constexpr void Set(T a_value) { (Compare(a_value, m_max) < 0 ? m_min : m_max) = a_value; }

  constexpr bool Contains(T a_value) const { return Compare(a_value, m_min) >= 0 && Compare(a_value, m_max) <= 0; }
  constexpr T Clamp(T a_value) const {
    if (Compare(a_value, m_min) < 0) return m_min;
    return Compare(a_value, m_max) > 0 ? m_max : a_value;
  }

  constexpr bool operator==(const Range&) const = default;
};

using IntRange = Range<int32_t>;
using FloatRange = Range<float>;

}  // namespace qorv
