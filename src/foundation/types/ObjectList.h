// A class that is itself a list of values of any kind, such as the lists authored inside content. The text forms write
// it element by element instead of field by field, and fill it by adding.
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
  virtual int Add(const Value& a_item) = 0;  // gives its index
};

}  // namespace qorv
