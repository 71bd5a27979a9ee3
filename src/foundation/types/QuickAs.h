// As<T> for places that ask thousands of times in each tick: it looks at the described type only. T is a class of its
// own (QORV_TYPE), no interface.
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
