// A faster As<T> for code that calls it thousands of times per tick: it compares the described types instead of using
// dynamic_cast. T must be a class with QORV_TYPE, not an interface.
#pragma once

#include "foundation/types/TypeInfo.h"

namespace qorv {

template <class T>
T* QuickAs(Object* a_object) noexcept {
  const bool isOne = a_object && !a_object->Destroyed() && a_object->Type().Is(T::StaticType());
  return isOne ? static_cast<T*>(a_object) : nullptr;
}
template <class T>
const T* QuickAs(const Object* a_object) noexcept {
  return QuickAs<T>(const_cast<Object*>(a_object));
}

}  // namespace qorv
