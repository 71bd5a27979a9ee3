// A value of any registered type together with its type. Used for the values of fields, the arguments of methods,
// messages and the console. Holds a reference to an object, and a copy of anything else.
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
  Value() noexcept = default;  // holds nothing: IsNone() is true
  Value(std::nullptr_t) noexcept {}
  Value(Object* a_object);
  template <class T>
  Value(const Ref<T>& a_object) : Value(const_cast<Object*>(a_object.Identity())) {}
  Value(const char* a_text) : Value(std::string(a_text)) {}
  template <ValueContent T>
  Value(T&& a_value);
  // Copies the value of type a_type at a_address. For a reference, holds the object it refers to.
  Value(const TypeInfo& a_type, const void* a_address);

  Value(const Value& a_other);
  Value(Value&& a_other) noexcept;
  Value& operator=(Value a_other) noexcept;
  ~Value() { Reset(); }

  bool IsNone() const { return !m_type || (IsObject() && !GetObject()); }
  explicit operator bool() const { return !IsNone(); }
  // The exact type. For an object its class, even if the object is destroyed. TypeKind::None if this holds nothing.
  const TypeInfo& Type() const;

  bool IsObject() const;
  // Returns null for destroyed objects and for values that are not objects. On a temporary Value, returns a Ref (or an
  // InterfaceRef), because the Value may hold the last reference.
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

  // Returns the value if it is exactly a T, else null. Not for objects.
  template <ValueContent T>
  const T* Get() const& {
    return m_type == &TypeOf<T>() ? static_cast<const T*>(Data()) : nullptr;
  }
  template <ValueContent T>
  std::optional<T> Get() && {
    const T* value = Get<T>();
    return value ? std::optional<T>(*value) : std::nullopt;
  }
  // Returns the value as a T. Converts between numbers and enumerations if the value is in range, and texts to
  // enumerations and to types that parse them, such as dates. Otherwise throws WrongType.
  template <class T>
  T To() const;

  const void* Data() const { return m_large ? m_large : m_small; }
  void* Data() { return m_large ? m_large : m_small; }

  // Assigns the value to the variable of type a_type at a_address, with the same conversions as To. Returns false and
  // changes nothing if that is impossible.
  bool StoreTo(const TypeInfo& a_type, void* a_address) const;

  bool FitsInto(const TypeInfo& a_type) const;

  // Numbers are formatted independently of the language, and enumerations by member name. Objects use their ToString().
  std::string ToText() const;

  bool operator==(const Value& a_other) const;

 private:
  void Copy(const TypeInfo& a_type, const void* a_address);
  void Reset() noexcept;
  [[noreturn]] void ThrowCannotConvert(const TypeInfo& a_wanted) const;

  const TypeInfo* m_type = nullptr;  // for objects, their class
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
    return To<Ref<std::remove_pointer_t<T>>>().Get();  // the Value keeps the object alive
  } else {
    T result{};
    if (!StoreTo(TypeOf<T>(), &result)) ThrowCannotConvert(TypeOf<T>());
    return result;
  }
}

}  // namespace qorv
