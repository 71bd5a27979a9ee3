// Reserves memory in hash sets.
#pragma once

#include <cstdint>

namespace qorv {

class HashSet_Extension {
 public:
  // Reserves memory in an empty set. Does nothing if the set has elements, or if its type has no reserve().
  template <class S>
  static S& SetCapacity(S& a_set, int32_t capacity) {
    if constexpr (requires { a_set.reserve(1); }) {
      if (a_set.empty() && capacity > 0) a_set.reserve(static_cast<size_t>(capacity));
    }
    return a_set;
  }
};

}  // namespace qorv
