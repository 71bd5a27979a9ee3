// One value of any registered type, with its type: what fields give and take, methods are called with, and messages
// and the console pass on. An object is held by reference; everything else is a copy.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "foundation/Ref.h"
#include "foundation/types/TypeOf.h"

namespace qorv {

class Value;

template <class T>
concept ValueContent =
    !std::same_as<std::remove_cvref_t<T>, Value> && !std::derived_from<std::remove_cvref_t<T>, Object> &&
    !std::is_pointer_v<std::remove_cvref_t<T>> && !std::is_array_v<std::remove_cvref_t<T>> &&
    !std::same_as<std::remove_cvref_t<T>, std::nullptr_t> && std::copy_constructible<std::remove_cvref_t<T>>;

class Value {
 public:
  Value() noexcept = default;  // none
  Value(std::nullptr_t) noexcept {}
  Value(Object* a_object);
  template <class T>
  Value(const Ref<T>& a_object) : Value(const_cast<Object*>(a_object.Shell())) {}
  Value(const char* a_text) : Value(std::string(a_text)) {}
  template <ValueContent T>
  Value(T&& a_value);
  // A copy of the value of type a_type at a_address; references give the object they refer to.
  Value(const TypeInfo& a_type, const void* a_address);

  Value(const Value& a_other);
  Value(Value&& a_other) noexcept;
  Value& operator=(Value a_other) noexcept;
  ~Value() { Reset(); }

  bool IsNone() const { return !m_type || (IsObject() && !GetObject()); }
  explicit operator bool() const { return !IsNone(); }
  // The exact type; for an object its class, also when it was destroyed. None has the type of kind None.
  const TypeInfo& Type() const;

  bool IsObject() const;
  // None for other values and for destroyed objects. A value that was not given a name gives a Ref (an InterfaceRef for
  // an interface), since the object may end with it.
  Object* GetObject() const&;
  Ref<Object> GetObject() && { return GetObject(); }
  template <class T>
  T* GetObject() const& {
    return As<T>(GetObject());
  }
  template <class T>
  auto GetObject() && {
    Ref<Object> object = GetObject();
    if constexpr (std::derived_from<T, Object>) {
      return As<T>(object);
    } else {
      T* found = As<T>(object.Get());
      return found ? InterfaceRef<T>(std::move(object), found) : InterfaceRef<T>();
    }
  }

  // The value when it is exactly a T, or none. Not for objects.
  template <ValueContent T>
  const T* Get() const& {
    return m_type == &TypeOf<T>() ? static_cast<const T*>(Data()) : nullptr;
  }
  template <ValueContent T>
  std::optional<T> Get() && {
    const T* value = Get<T>();
    return value ? std::optional<T>(*value) : std::nullopt;
  }
  // As a T, converted between numbers, texts and enumerations where nothing is lost; throws WrongType otherwise.
  template <class T>
  T To() const;

  const void* Data() const { return m_large ? m_large : m_small; }
  void* Data() { return m_large ? m_large : m_small; }

  // Writes the value over the one at a_address, of type a_type, with the same conversions. False: nothing changed.
  bool StoreTo(const TypeInfo& a_type, void* a_address) const;

  bool FitsInto(const TypeInfo& a_type) const;

  // Numbers in invariant form, texts as they are, enumerations by member name, objects by their own text.
  std::string ToText() const;

  friend bool operator==(const Value& a_left, const Value& a_right);

 private:
  void Copy(const TypeInfo& a_type, const void* a_address);
  void Reset() noexcept;
  [[noreturn]] void ThrowCannotConvert(const TypeInfo& a_wanted) const;

  const TypeInfo* m_type = nullptr;  // for objects their class
  void* m_large = nullptr;
  alignas(16) std::byte m_small[32];
};

template <ValueContent T>
Value::Value(T&& a_value) {
  Copy(TypeOf<std::remove_cvref_t<T>>(), &a_value);
}

template <class T>
T Value::To() const {
  if constexpr (std::same_as<T, std::string_view>) {
    if (const std::string* text = Get<std::string>()) return *text;
    ThrowCannotConvert(TypeOf<std::string>());
  } else if constexpr (std::is_pointer_v<T>) {
    return To<Ref<std::remove_pointer_t<T>>>().Get();  // the value itself keeps the object alive
  } else {
    T result{};
    if (!StoreTo(TypeOf<T>(), &result)) ThrowCannotConvert(TypeOf<T>());
    return result;
  }
}

}  // namespace qorv
