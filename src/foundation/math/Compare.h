// Compares two values and returns a number below, equal to or above 0. Uses the type's own CompareTo if it has one
// (which may return any number), else its operators. References and pointers are dereferenced; null comes first. NaN
// comes before all numbers.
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
