// Gets hash sets ready for many elements.
#pragma once

#include <cstdint>

namespace qorv {

class HashSet_Extension {
 public:
  // Makes room in an empty set; one that holds anything stays as it is, and so does a kind of set that cannot do it.
  template <class S>
  static S& SetCapacity(S& a_set, int32_t capacity) {
    if constexpr (requires { a_set.reserve(1); }) {
      if (a_set.empty() && capacity > 0) a_set.reserve(static_cast<size_t>(capacity));
    }
    return a_set;
  }
};

}  // namespace qorv
