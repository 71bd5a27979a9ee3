// Ref<T> is a counted reference that keeps an object alive. Once a scene object, component or asset is destroyed, every
// Ref to it reads as null, and dereferencing it throws MissingObject; Peek() still returns the destroyed object. A
// forward declaration of T is enough where a Ref is a member. InterfaceRef<I> does the same for an interface that is
// not derived from Object.
#pragma once

#include <concepts>
#include <cstddef>
#include <functional>
#include <type_traits>
#include <utility>

#include "foundation/CheckedPointer.h"
#include "foundation/Errors.h"
#include "foundation/Object.h"

namespace qorv {

[[noreturn]] void ThrowWrongType(const TypeInfo& a_wanted, const Object* a_object);

template <class T>
class Ref {
 public:
  Ref() noexcept = default;
  Ref(std::nullptr_t) noexcept {}
  Ref(T* a_object) noexcept : m_object(const_cast<std::remove_const_t<T>*>(a_object)) { AddReference(); }
  Ref(CheckedPointer<T> a_object) noexcept : Ref(static_cast<T*>(a_object)) {}
  Ref(const Ref& a_other) noexcept : m_object(a_other.m_object) { AddReference(); }
  Ref(Ref&& a_other) noexcept : m_object(std::exchange(a_other.m_object, nullptr)) {}
  template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
  Ref(const Ref<U>& a_other) noexcept : m_object(a_other.m_object) {
    AddReference();
  }
  template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
  Ref(Ref<U>&& a_other) noexcept : m_object(std::exchange(a_other.m_object, nullptr)) {}
  ~Ref() {
    if (m_object) m_object->DropReference();
  }
  Ref& operator=(Ref a_other) noexcept {
    std::swap(m_object, a_other.m_object);
    return *this;
  }

  // Takes over a reference that is already counted.
  static Ref Adopt(T* a_object) noexcept {
    Ref result;
    result.m_object = const_cast<std::remove_const_t<T>*>(a_object);
    return result;
  }

  explicit operator bool() const noexcept { return m_object && !m_object->Destroyed(); }
  T* Get() const noexcept { return IsGone() ? nullptr : Peek(); }
  T* Peek() const noexcept { return static_cast<T*>(m_object); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!m_object || IsGone()) ThrowMissingObject(m_object);
    return *Peek();
  }

  template <class U>
  friend bool operator==(const Ref& a_left, const Ref<U>& a_right) noexcept {
    return a_left.Live() == a_right.Live();
  }
  friend bool operator==(const Ref& a_left, const T* a_right) noexcept { return a_left.Get() == a_right; }
  friend bool operator==(const Ref& a_left, std::nullptr_t) noexcept { return !a_left; }

  // The identity of the object for maps: it does not change when the object is destroyed.
  const Object* Identity() const noexcept { return m_object; }
  const Object* Live() const noexcept { return *this ? m_object : nullptr; }

 private:
  template <class>
  friend class Ref;
  void AddReference() const noexcept {
    if (m_object) m_object->AddReference();
  }
  // Skips the check for classes that are never destroyed: battles dereference millions of times.
  bool IsGone() const noexcept {
    if constexpr (std::same_as<const T, const Object> || T::c_isEverDestroyed) {
      return m_object && m_object->Destroyed();
    } else {
      return false;
    }
  }

  Object* m_object = nullptr;
};

template <class T, class... Arguments>
Ref<T> New(Arguments&&... a_arguments) {
  return Ref<T>::Adopt(new T(std::forward<Arguments>(a_arguments)...));
}

// Returns the object as a T, or null if it is not one.
template <class T>
T* As(Object* a_object) noexcept {
  return a_object && !a_object->Destroyed() ? dynamic_cast<T*>(a_object) : nullptr;
}
template <class T, class U>
auto As(const Ref<U>& a_object) noexcept {
  if constexpr (std::derived_from<T, Object>) {
    return Ref<T>(As<T>(static_cast<Object*>(a_object.Get())));
  } else {
    return As<T>(static_cast<Object*>(a_object.Get()));
  }
}

// Returns the object as a T, and null for null. Throws WrongType if the object is not a T.
template <class T, class U>
Ref<T> Cast(const Ref<U>& a_object) {
  if (!a_object) return nullptr;
  Ref<T> result = As<T>(a_object);
  if (!result) ThrowWrongType(T::StaticType(), a_object.Identity());
  return result;
}

template <class I>
class InterfaceRef {
 public:
  InterfaceRef() noexcept = default;
  InterfaceRef(std::nullptr_t) noexcept {}
  template <class T>
    requires(std::convertible_to<T*, I*> && std::derived_from<T, Object>)
  InterfaceRef(T* a_object) noexcept : m_object(a_object), m_interface(a_object) {}
  template <class T>
    requires(std::convertible_to<T*, I*>)
  InterfaceRef(const Ref<T>& a_object) noexcept : InterfaceRef(a_object.Peek()) {}
  InterfaceRef(Ref<Object> a_object, I* a_interface) noexcept
      : m_object(std::move(a_object)), m_interface(a_interface) {}

  explicit operator bool() const noexcept { return static_cast<bool>(m_object); }
  I* Get() const noexcept { return m_object ? m_interface : nullptr; }
  I* Peek() const noexcept { return m_interface; }
  I* operator->() const { return &**this; }
  I& operator*() const {
    if (!m_object) ThrowMissingObject(m_object.Identity());
    return *m_interface;
  }
  const Ref<Object>& Holder() const noexcept { return m_object; }
  friend bool operator==(const InterfaceRef& a_left, const InterfaceRef& a_right) noexcept {
    return a_left.m_object == a_right.m_object;
  }
  friend bool operator==(const InterfaceRef& a_left, std::nullptr_t) noexcept { return !a_left; }

 private:
  Ref<Object> m_object;
  I* m_interface = nullptr;
};

}  // namespace qorv

template <class T>
struct std::hash<qorv::Ref<T>> {
  size_t operator()(const qorv::Ref<T>& a_ref) const noexcept { return std::hash<const void*>()(a_ref.Identity()); }
};

template <class T>
struct std::equal_to<qorv::Ref<T>> {
  bool operator()(const qorv::Ref<T>& a_left, const qorv::Ref<T>& a_right) const noexcept {
    return a_left.Identity() == a_right.Identity();
  }
};
