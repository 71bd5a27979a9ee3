// Fills arrays of lists, sets or references before their first use.
#pragma once

#include "foundation/collections/PointerTo.h"

namespace qorv {

class Array_Extension {
 public:
  // Replaces every element by a new one; for references, by a reference to a new object. Does nothing for a null array.
  template <class A>
  static A& Populate(A& a_array) {
    if (auto* array = PointerTo(a_array)) {
      for (auto& slot : *array) slot = NewElement<ElementOf<A>>();
    }
    return a_array;
  }
};

}  // namespace qorv
