// TypeOf<T>() returns the run-time description of T. It is created at first use. Classes, structures and enumerations
// describe themselves (Describe.h); this file describes references, lists, maps and optional values.
#pragma once

#include <array>
#include <map>
#include <new>
#include <optional>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/Operations.h"

namespace qorv {

class DateTime;
class Decimal;
class TimeSpan;
class Value;
enum class TypeKind : uint8_t;

using TypeGetter = const TypeInfo& (*)();

// True if T can be compared with ==. Containers declare operator== for any content, so their element types are checked
// instead.
template <class T>
constexpr bool IsComparable() {
  if constexpr (requires {
                  typename T::first_type;
                  typename T::second_type;
                }) {
    return IsComparable<std::remove_cv_t<typename T::first_type>>() && IsComparable<typename T::second_type>();
  } else if constexpr (requires { typename T::value_type; }) {
    return IsComparable<typename T::value_type>();
  } else {
    return requires(const T& a) {
      { a == a } -> std::convertible_to<bool>;
    };
  }
}

template <class T>
const ValueOperations& OperationsOf() {
  static const ValueOperations operations = [] {
    ValueOperations result;
    result.size = sizeof(T);
    result.alignment = alignof(T);
    if constexpr (std::is_default_constructible_v<T>) result.construct = [](void* a_new) { new (a_new) T(); };
    if constexpr (!std::is_trivially_copyable_v<T>) {
      result.copy = [](void* a_new, const void* a_from) { new (a_new) T(*static_cast<const T*>(a_from)); };
      result.move = [](void* a_new, void* a_from) { new (a_new) T(std::move(*static_cast<T*>(a_from))); };
      result.assign = [](void* a_to, const void* a_from) { *static_cast<T*>(a_to) = *static_cast<const T*>(a_from); };
      result.destroy = [](void* a_value) { static_cast<T*>(a_value)->~T(); };
    }
    if constexpr (IsComparable<T>()) {
      result.equal = [](const void* a_left, const void* a_right) {
        return static_cast<bool>(*static_cast<const T*>(a_left) == *static_cast<const T*>(a_right));
      };
    }
    if constexpr (requires(const T& a) {
                    { a.ToString() } -> std::convertible_to<std::string>;
                  }) {
      result.toText = [](const void* a_value) -> std::string { return static_cast<const T*>(a_value)->ToString(); };
    } else if constexpr (requires(const T& a) {
                           { a.ToText() } -> std::convertible_to<std::string>;
                         }) {
      result.toText = [](const void* a_value) -> std::string { return static_cast<const T*>(a_value)->ToText(); };
    }
    if constexpr (std::is_class_v<T> && !std::is_aggregate_v<T> && std::is_constructible_v<T, std::string> &&
                  !std::same_as<T, std::string>) {
      result.fromText = [](void* a_to, std::string_view a_text) {
        *static_cast<T*>(a_to) = T(std::string(a_text));
        return true;
      };
    } else if constexpr (requires(T& a) {
                           { T::TryParse(std::string_view(), a) } -> std::same_as<bool>;
                         }) {
      result.fromText = [](void* a_to, std::string_view a_text) {
        T value;
        if (!T::TryParse(a_text, value)) return false;
        *static_cast<T*>(a_to) = value;
        return true;
      };
    }
    return result;
  }();
  return operations;
}

// Creates descriptions of types whose C++ type it does not know.
struct TypeMaker {
  static TypeInfo* New();
  static void MakeRoot(TypeInfo& a_type);
  static void SetName(TypeInfo& a_type, std::string a_name, bool a_abstract);
  static const TypeInfo& Basic(const char* a_name, TypeKind a_kind, const ValueOperations& a_values);
  static const TypeInfo& Reference(TypeGetter a_target, const ValueOperations& a_values,
                                   const ReferenceOperations& a_reference);
  static const TypeInfo& List(const char* a_name, TypeGetter a_element, const ValueOperations& a_values,
                              const ListOperations& a_list);
  static const TypeInfo& Map(TypeGetter a_key, TypeGetter a_value, const ValueOperations& a_values,
                             const MapOperations& a_map);
  static const TypeInfo& Optional(TypeGetter a_element, const ValueOperations& a_values,
                                  const OptionalOperations& a_optional);
};

// Specialise this to describe another kind of container.
template <class T>
struct TypeShape {
  static_assert(sizeof(T) == 0,
                "this type has no run-time description: QORV_TYPE, QORV_STRUCT or QORV_ENUM is missing");
};

template <class T>
struct TypeShape<Ref<T>> {
  static const TypeInfo& Make() {
    ReferenceOperations reference;
    reference.get = [](const void* a_ref) {
      return const_cast<Object*>(static_cast<const Ref<T>*>(a_ref)->Identity());
    };
    reference.set = [](void* a_ref, Object* a_object) {
      T* object = dynamic_cast<T*>(a_object);
      if (a_object && !object) return false;
      *static_cast<Ref<T>*>(a_ref) = Ref<T>(object);
      return true;
    };
    return TypeMaker::Reference(&TypeOf<std::remove_const_t<T>>, OperationsOf<Ref<T>>(), reference);
  }
};

template <class I>
struct TypeShape<InterfaceRef<I>> {
  static const TypeInfo& Make();
};

template <class T, class... Rest>
struct TypeShape<std::vector<T, Rest...>> {
  static_assert(!std::same_as<T, bool>, "describe a list of switches as std::vector<uint8_t>");
  using List = std::vector<T, Rest...>;
  static const TypeInfo& Make() {
    ListOperations list;
    list.count = [](const void* a_list) { return static_cast<const List*>(a_list)->size(); };
    list.at = [](void* a_list, size_t a_index) -> void* { return &(*static_cast<List*>(a_list))[a_index]; };
    list.clear = [](void* a_list) { static_cast<List*>(a_list)->clear(); };
    if constexpr (std::is_default_constructible_v<T>) {
      list.append = [](void* a_list) -> void* { return &static_cast<List*>(a_list)->emplace_back(); };
    }
    return TypeMaker::List("List", &TypeOf<T>, OperationsOf<List>(), list);
  }
};

template <class T, size_t N>
struct TypeShape<std::array<T, N>> {
  using List = std::array<T, N>;
  static const TypeInfo& Make() {
    ListOperations list;
    list.count = [](const void*) { return N; };
    list.at = [](void* a_list, size_t a_index) -> void* { return &(*static_cast<List*>(a_list))[a_index]; };
    return TypeMaker::List("Array", &TypeOf<T>, OperationsOf<List>(), list);
  }
};

template <class Container>
struct MapTypeShape {
  using K = typename Container::key_type;
  using V = typename Container::mapped_type;
  static const TypeInfo& Make() {
    MapOperations map;
    map.count = [](const void* a_map) { return static_cast<const Container*>(a_map)->size(); };
    map.at = [](void* a_map, const void* a_key) -> void* {
      return &(*static_cast<Container*>(a_map))[*static_cast<const K*>(a_key)];
    };
    map.clear = [](void* a_map) { static_cast<Container*>(a_map)->clear(); };
    map.each = [](const void* a_map, void* a_context, void (*a_visit)(void*, const void*, const void*)) {
      for (const auto& [key, value] : *static_cast<const Container*>(a_map)) a_visit(a_context, &key, &value);
    };
    return TypeMaker::Map(&TypeOf<K>, &TypeOf<V>, OperationsOf<Container>(), map);
  }
};
template <class K, class V, class... Rest>
struct TypeShape<std::map<K, V, Rest...>> : MapTypeShape<std::map<K, V, Rest...>> {};
template <class K, class V, class... Rest>
struct TypeShape<std::unordered_map<K, V, Rest...>> : MapTypeShape<std::unordered_map<K, V, Rest...>> {};

template <class T>
struct TypeShape<std::optional<T>> {
  static const TypeInfo& Make() {
    OptionalOperations optional;
    optional.get = [](void* a_optional) -> void* {
      auto& value = *static_cast<std::optional<T>*>(a_optional);
      return value ? &*value : nullptr;
    };
    optional.emplace = [](void* a_optional) -> void* { return &static_cast<std::optional<T>*>(a_optional)->emplace(); };
    optional.reset = [](void* a_optional) { static_cast<std::optional<T>*>(a_optional)->reset(); };
    return TypeMaker::Optional(&TypeOf<T>, OperationsOf<std::optional<T>>(), optional);
  }
};

template <class I>
const TypeInfo& TypeShape<InterfaceRef<I>>::Make() {
  ReferenceOperations reference;
  reference.get = [](const void* a_ref) {
    return const_cast<Object*>(static_cast<const InterfaceRef<I>*>(a_ref)->Holder().Identity());
  };
  reference.set = [](void* a_ref, Object* a_object) {
    I* object = dynamic_cast<I*>(a_object);
    if (a_object && !object) return false;
    *static_cast<InterfaceRef<I>*>(a_ref) =
        a_object ? InterfaceRef<I>(Ref<Object>(a_object), object) : InterfaceRef<I>();
    return true;
  };
  return TypeMaker::Reference(&TypeOf<I>, OperationsOf<InterfaceRef<I>>(), reference);
}

template <class T>
const TypeInfo& TypeOf() {
  if constexpr (requires { T::StaticType(); }) {
    static_assert(std::same_as<typename T::Self, T>, "the class has no QORV_TYPE of its own");
    return T::StaticType();
  } else {
    static const TypeInfo& type = TypeShape<T>::Make();
    return type;
  }
}

// clang-format off
template <> const TypeInfo& TypeOf<void>();
template <> const TypeInfo& TypeOf<bool>();
template <> const TypeInfo& TypeOf<char16_t>();
template <> const TypeInfo& TypeOf<signed char>();
template <> const TypeInfo& TypeOf<unsigned char>();
template <> const TypeInfo& TypeOf<short>();
template <> const TypeInfo& TypeOf<unsigned short>();
template <> const TypeInfo& TypeOf<int>();
template <> const TypeInfo& TypeOf<unsigned int>();
template <> const TypeInfo& TypeOf<long>();
template <> const TypeInfo& TypeOf<unsigned long>();
template <> const TypeInfo& TypeOf<long long>();
template <> const TypeInfo& TypeOf<unsigned long long>();
template <> const TypeInfo& TypeOf<float>();
template <> const TypeInfo& TypeOf<double>();
template <> const TypeInfo& TypeOf<std::string>();
template <> const TypeInfo& TypeOf<Decimal>();
template <> const TypeInfo& TypeOf<DateTime>();
template <> const TypeInfo& TypeOf<TimeSpan>();
template <> const TypeInfo& TypeOf<Value>();
// clang-format on

}  // namespace qorv
