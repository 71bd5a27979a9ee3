// CheckedPointer<T> is a pointer that may be null. Using a null one throws MissingObject, which ends the current hook
// or command, but not the program. Global accessors such as Current::Town() return it. It converts to T*, and does not
// keep the object alive. A forward declaration of T is enough.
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
