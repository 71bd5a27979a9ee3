// Refers to an object without keeping it alive. The hash code stays the same when the object is gone. WeakRefs cannot
// be compared.
#pragma once

#include <cstdint>
#include <functional>

#include "foundation/Ref.h"

namespace qorv {

template <class T>
class WeakRef {
 public:
  // The second parameter has no effect: objects are never resurrected here.
  explicit WeakRef(T* a_target, bool /*trackResurrection*/ = false)
      : m_target(a_target), m_hashcode(HashOf(a_target)) {}

  // Null once the object is deleted or destroyed.
  Ref<T> Target() const { return Ref<T>::Adopt(static_cast<T*>(m_target.Lock())); }
  int32_t GetHashCode() const { return m_hashcode; }

 private:
  static int32_t HashOf(T* a_target) {
    if (!a_target) return 0;
    if constexpr (requires { a_target->GetHashCode(); }) {
      return a_target->GetHashCode();
    } else {
      return static_cast<int32_t>(std::hash<const void*>()(a_target) >> 4);
    }
  }

  WeakCell m_target;
  int32_t m_hashcode;
};

}  // namespace qorv
