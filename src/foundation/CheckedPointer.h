// CheckedPointer<T> is a pointer that may be null. Using a null one throws MissingObject, which costs the caller one
// hook or command. It is the result of global accessors, such as Current::Town(), and does not keep the object alive.
// It converts to T*; store that. A forward declaration of T is enough.
#pragma once

namespace qorv {

class Object;

[[noreturn]] void ThrowMissingObject(const Object* a_shell);

template <class T>
class CheckedPointer {
 public:
  CheckedPointer(T* a_object) noexcept : m_object(a_object) {}

  operator T*() const noexcept { return m_object; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!m_object) ThrowMissingObject(nullptr);
    return *m_object;
  }

 private:
  T* m_object;
};

}  // namespace qorv
