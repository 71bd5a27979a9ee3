// Fills arrays of lists, sets or references before their first use.
#pragma once

#include "foundation/collections/Present.h"

namespace qorv {

class Array_Extension {
 public:
  // Puts a new element into every slot, whatever it held (of references: to a new object each). Absent stays absent.
  template <class A>
  static A& Populate(A& a_array) {
    if (auto* array = Present(a_array)) {
      for (auto& slot : *array) slot = NewElement<ElementOf<A>>();
    }
    return a_array;
  }
};

}  // namespace qorv
