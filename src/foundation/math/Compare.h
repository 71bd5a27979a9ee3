// The natural order of values as a number below, at or above 0: a type's own CompareTo where it has one (its result may
// be any number), else its operators. References and pointers compare what they point to; none comes first. NaN comes
// before all numbers.
#pragma once

#include <concepts>
#include <cstdint>

namespace qorv {

template <class T>
constexpr int32_t Compare(const T& a, const T& b) {
  if constexpr (requires { a.CompareTo(b); }) {
    return a.CompareTo(b);
  } else if constexpr (requires { *a; }) {
    if (!a || !b) return static_cast<int32_t>(static_cast<bool>(a)) - static_cast<int32_t>(static_cast<bool>(b));
    return Compare(*a, *b);
  } else {
    if constexpr (std::floating_point<T>) {
      if (a != a) return b != b ? 0 : -1;
      if (b != b) return 1;
    }
    return a < b ? -1 : b < a ? 1 : 0;
  }
}

}  // namespace qorv
