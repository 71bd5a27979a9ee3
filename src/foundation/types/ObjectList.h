// An interface for classes that are lists of values of any type, such as lists inside authored content. Readers and
// writers of text formats treat such an object as a list of elements instead of a set of fields.
#pragma once

#include <cstddef>

#include "foundation/Object.h"

namespace qorv {

class Value;

class ObjectList {
  QORV_INTERFACE(ObjectList)
  virtual ~ObjectList() = default;

  virtual size_t Count() = 0;
  virtual Value At(size_t a_index) = 0;
  virtual int Add(const Value& a_item) = 0;  // returns the index of the new element
};

}  // namespace qorv
