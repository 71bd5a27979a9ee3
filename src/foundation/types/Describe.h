// Macros and templates with which a type describes itself in its .cpp:
//
//   QORV_DESCRIBE(BuildingTemplate) {
//     type.Namespace("QorvSim.Common");
//     QORV_FIELDS(m_level, m_cost);
//     type.Add("Name", &Self::m_name).JsonIgnore();
//     QORV_METHODS(Upgrade);
//   }
//   QORV_DESCRIBE_ENUM(Enums::RARITY) { type.Member("STARTER", Enums::RARITY::STARTER); }
//
// The description runs when it is first needed, not at program start. Include this in .cpp files, and in headers only
// for class templates (QORV_GENERIC).
#pragma once

#include <algorithm>
#include <bit>
#include <cstring>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>

#include "foundation/types/TypeInfo.h"

namespace qorv {

// Converts the result of a described method to a Value. Types that cannot be copied into a Value provide an overload.
template <class T>
Value ResultValue(T&& a_result) {
  return Value(std::forward<T>(a_result));
}

// True if the address of a T is also the address of its Object base. The offsets of fields rely on that.
template <class T>
consteval bool StartsAsObject() {
  std::allocator<T> memory;
  T* place = memory.allocate(1);
  const bool result = static_cast<void*>(static_cast<Object*>(place)) == static_cast<void*>(place);
  memory.deallocate(place, 1);
  return result;
}

template <class T>
class TypeBuilder {
 public:
  explicit TypeBuilder(TypeInfo& a_type) : m_type(a_type) {}

  void Namespace(std::string a_name) { m_type.m_namespace = std::move(a_name); }
  void Name(std::string a_name) { m_type.m_name = std::move(a_name); }
  void Module(std::string a_name) { m_type.m_module = std::move(a_name); }
  template <class Outer>
  void In() {
    m_type.m_outer = &TypeOf<Outer>();
  }
  template <class... Interfaces>
  void Implements() {
    m_type.m_interfaces = {&TypeOf<Interfaces>()...};
  }
  void With(Ref<Mark> a_mark) { m_type.m_marks.push_back(std::move(a_mark)); }

  template <class M, class C>
  FieldInfo& Add(const char* a_name, M C::* a_member) {
    return m_type.AddField(a_name, &TypeOf<M>, std::bit_cast<ptrdiff_t>(static_cast<M T::*>(a_member)));
  }
  // Adds a computed field. a_get is called with the object, a_set with the object and the new value. The field is
  // read-only if a_set is null.
  template <class Get, class Set>
  FieldInfo& Property(const char* a_name, Get a_get, Set a_set) {
    using V = std::remove_cvref_t<std::invoke_result_t<Get, const T&>>;
    std::function<void(void*, const Value&)> set;
    if constexpr (!std::same_as<Set, std::nullptr_t>) {
      set = [a_set](void* a_object, const Value& a_value) {
        std::invoke(a_set, *static_cast<T*>(a_object), a_value.To<V>());
      };
    }
    return m_type.AddProperty(
        a_name, &TypeOf<V>,
        [a_get](const void* a_object) { return Value(std::invoke(a_get, *static_cast<const T*>(a_object))); },
        std::move(set));
  }

  template <class R, class C, class... A>
  MethodInfo& Method(const char* a_name, R (C::*a_method)(A...)) {
    return Store(a_name, static_cast<R (Object::*)(A...)>(static_cast<R (T::*)(A...)>(a_method)), &CallMember<R, A...>,
                 &TypeOf<std::remove_cvref_t<Kept<R>>>, {&ArgumentType<A>...});
  }
  template <class R, class C, class... A>
  MethodInfo& Method(const char* a_name, R (C::*a_method)(A...) const) {
    // Const methods are called like the others; the object that is passed is never const.
    auto method = std::bit_cast<R (T::*)(A...)>(static_cast<R (T::*)(A...) const>(a_method));
    return Method(a_name, method);
  }
  template <class R, class... A>
  MethodInfo& Method(const char* a_name, R (*a_function)(A...)) {
    MethodInfo& method =
        Store(a_name, a_function, &CallFree<R, A...>, &TypeOf<std::remove_cvref_t<Kept<R>>>, {&ArgumentType<A>...});
    method.m_static = true;
    return method;
  }

  // Adds a static property that can be read by name.
  void Static(std::string a_name, std::function<Value()> a_get) {
    m_type.m_statics.push_back({std::move(a_name), std::move(a_get)});
  }

  EnumMember& Member(std::string a_name, T a_value)
    requires std::is_enum_v<T>
  {
    return m_type.m_members.emplace_back(std::move(a_name), static_cast<int64_t>(a_value), "", false, Marks());
  }

  void Members(std::string_view a_names, std::initializer_list<T> a_values)
    requires std::is_enum_v<T>
  {
    for (T value : a_values) {
      const size_t end = std::min(a_names.find(','), a_names.size());
      Member(std::string(a_names.substr(0, end)), value);
      a_names.remove_prefix(std::min(a_names.find_first_not_of(", ", end), a_names.size()));
    }
  }

  // Called by the macros below.
  static const TypeInfo& MakeClass(const char* a_name) {
    static_assert(StartsAsObject<T>(), "a class lists the base that is an Object before its interfaces");
    TypeInfo& type = Start(a_name, std::is_abstract_v<T>);
    type.SetBase(T::Super::StaticType());
    type.m_kind = TypeKind::Class;
    type.m_facts = T::template Facts<T>();
    type.m_values.size = sizeof(T);
    type.m_values.alignment = alignof(T);
    if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
      type.m_create = []() -> Object* { return new T(); };
    }
    return Finish(type);
  }
  static const TypeInfo& MakeGeneric(const char* a_name, std::initializer_list<const TypeInfo& (*)()> a_arguments) {
    TypeInfo& type = const_cast<TypeInfo&>(MakeClass(a_name));
    type.m_generic = a_name;
    type.m_findArguments = a_arguments;
    return type;
  }
  static const TypeInfo& MakeStructure(const char* a_name) {
    if constexpr (std::is_abstract_v<T>) {
      TypeInfo& type = Start(a_name, true);
      type.m_kind = TypeKind::Interface;
      return Finish(type);
    } else {
      TypeInfo& type = Start(a_name, false);
      type.m_kind = TypeKind::Structure;
      type.m_values = OperationsOf<T>();
      return Finish(type);
    }
  }
  static const TypeInfo& MakeEnum(const char* a_name, void (*a_describe)(TypeInfo&)) {
    TypeInfo& type = Start(a_name, false);
    type.m_kind = TypeKind::Enumeration;
    type.m_values = OperationsOf<T>();
    type.m_findElement = &TypeOf<std::underlying_type_t<T>>;
    type.m_describe = a_describe;
    return Finish(type);
  }

 private:
  // The described type of a result. void for results that cannot be copied into a Value, such as routines.
  template <class R>
  using Kept = std::conditional_t<std::is_void_v<R> || !std::copy_constructible<std::remove_cvref_t<R>>, void,
                                  std::conditional_t<std::is_pointer_v<R>, Ref<std::remove_pointer_t<R>>, R>>;

  static TypeInfo& Start(const char* a_name, bool a_abstract);
  static const TypeInfo& Finish(TypeInfo& a_type);

  template <class A>
  static const TypeInfo& ArgumentType() {
    using V = std::remove_cvref_t<A>;
    if constexpr (std::same_as<V, std::string_view>) {
      return TypeOf<std::string>();
    } else if constexpr (std::is_pointer_v<V>) {
      return TypeOf<std::remove_const_t<std::remove_pointer_t<V>>>();
    } else {
      return TypeOf<V>();
    }
  }

  template <class Call>
  static Value Result(Call a_call) {
    if constexpr (std::is_void_v<decltype(a_call())>) {
      a_call();
      return {};
    } else if constexpr (std::is_pointer_v<decltype(a_call())>) {
      return Value(static_cast<Object*>(a_call()));
    } else {
      return ResultValue(a_call());
    }
  }
  template <class R, class... A>
  static Value CallMember(const MethodInfo::Pointer& a_pointer, Object* a_object, const Value* a_arguments) {
    R (Object::*method)(A...);
    std::memcpy(&method, a_pointer.bytes, sizeof method);
    return [&]<size_t... I>(std::index_sequence<I...>) {
      return Result([&]() -> R { return (a_object->*method)(a_arguments[I].To<std::remove_cvref_t<A>>()...); });
    }(std::index_sequence_for<A...>());
  }
  template <class R, class... A>
  static Value CallFree(const MethodInfo::Pointer& a_pointer, Object*, const Value* a_arguments) {
    R (*function)(A...);
    std::memcpy(&function, a_pointer.bytes, sizeof function);
    return [&]<size_t... I>(std::index_sequence<I...>) {
      return Result([&]() -> R { return function(a_arguments[I].To<std::remove_cvref_t<A>>()...); });
    }(std::index_sequence_for<A...>());
  }

  template <class P>
  MethodInfo& Store(const char* a_name, P a_pointer, MethodInfo::Caller a_caller, const TypeInfo& (*a_result)(),
                    std::initializer_list<const TypeInfo& (*)()> a_parameters) {
    MethodInfo& method = m_type.AddMethod(a_name);
    std::memcpy(method.m_pointer.bytes, &a_pointer, sizeof a_pointer);
    method.m_caller = a_caller;
    method.m_result = &a_result();
    for (const TypeInfo& (*parameter)() : a_parameters) method.m_parameters.push_back({"", &parameter(), std::nullopt});
    return method;
  }

  TypeInfo& m_type;
};

TypeInfo& StartType(const char* a_name, bool a_abstract);
const TypeInfo& FinishType(TypeInfo& a_type);

template <class T>
TypeInfo& TypeBuilder<T>::Start(const char* a_name, bool a_abstract) {
  TypeInfo& type = StartType(a_name, a_abstract);
  if constexpr (!std::is_enum_v<T>) {
    type.m_describe = [](TypeInfo& a_type) {
      TypeBuilder<T> builder(a_type);
      T::DescribeType(builder);
    };
  }
  return type;
}
template <class T>
const TypeInfo& TypeBuilder<T>::Finish(TypeInfo& a_type) {
  return FinishType(a_type);
}

}  // namespace qorv

// Adds several members of an enumeration inside QORV_DESCRIBE_ENUM: QORV_MEMBERS(Enums::RTYPE, GOLD, FOOD, TP);
#define QORV_MEMBERS(Enum, ...)                \
  do {                                         \
    using enum Enum;                           \
    type.Members(#__VA_ARGS__, {__VA_ARGS__}); \
  } while (false)

// Add fields and methods under their own names inside QORV_DESCRIBE: QORV_FIELDS(m_level, m_cost);
#define QORV_FIELDS(...) QORV_EACH(QORV_FIELD_, __VA_ARGS__)
#define QORV_METHODS(...) QORV_EACH(QORV_METHOD_, __VA_ARGS__)
#define QORV_FIELD_(name) type.Add(#name, &Self::name);
#define QORV_METHOD_(name) type.Method(#name, &Self::name);

// Expands a macro once for each argument, up to 300 times.
#define QORV_EACH(Macro, ...) __VA_OPT__(QORV_READ_4_(QORV_EACH_(Macro, __VA_ARGS__)))
#define QORV_EACH_(Macro, first, ...) Macro(first) __VA_OPT__(QORV_EACH_AGAIN_ QORV_NOTHING_(Macro, __VA_ARGS__))
#define QORV_EACH_AGAIN_() QORV_EACH_
#define QORV_NOTHING_ ()
#define QORV_READ_4_(...) QORV_READ_3_(QORV_READ_3_(QORV_READ_3_(QORV_READ_3_(__VA_ARGS__))))
#define QORV_READ_3_(...) QORV_READ_2_(QORV_READ_2_(QORV_READ_2_(QORV_READ_2_(__VA_ARGS__))))
#define QORV_READ_2_(...) QORV_READ_1_(QORV_READ_1_(QORV_READ_1_(QORV_READ_1_(__VA_ARGS__))))
#define QORV_READ_1_(...) QORV_READ_0_(QORV_READ_0_(QORV_READ_0_(QORV_READ_0_(__VA_ARGS__))))
#define QORV_READ_0_(...) __VA_ARGS__

#define QORV_JOIN_(a, b) a##b
#define QORV_JOIN(a, b) QORV_JOIN_(a, b)

#define QORV_DESCRIBE_AS(Make, ...)                                                                           \
  const ::qorv::TypeInfo& __VA_ARGS__::StaticType() {                                                         \
    static const ::qorv::TypeInfo& type = ::qorv::TypeBuilder<__VA_ARGS__>::Make(#__VA_ARGS__);               \
    return type;                                                                                              \
  }                                                                                                           \
  [[maybe_unused]] static const ::qorv::TypeInfo& QORV_JOIN(s_type, __COUNTER__) = __VA_ARGS__::StaticType(); \
  void __VA_ARGS__::DescribeType([[maybe_unused]] ::qorv::TypeBuilder<__VA_ARGS__>& type)

#define QORV_DESCRIBE(...) QORV_DESCRIBE_AS(MakeClass, __VA_ARGS__)
#define QORV_DESCRIBE_STRUCT(...) QORV_DESCRIBE_AS(MakeStructure, __VA_ARGS__)
#define QORV_DESCRIBE_INTERFACE(...) QORV_DESCRIBE_AS(MakeStructure, __VA_ARGS__)

#define QORV_DESCRIBE_ENUM(...) QORV_DESCRIBE_ENUM_(QORV_JOIN(DescribeEnum, __COUNTER__), __VA_ARGS__)
#define QORV_DESCRIBE_ENUM_(Describe, ...)                                                           \
  static void Describe(::qorv::TypeBuilder<__VA_ARGS__>& type);                                      \
  template <>                                                                                        \
  const ::qorv::TypeInfo& TypeOf<__VA_ARGS__>() {                                                    \
    static const ::qorv::TypeInfo& type =                                                            \
        ::qorv::TypeBuilder<__VA_ARGS__>::MakeEnum(#__VA_ARGS__, [](::qorv::TypeInfo& a_type) {      \
          ::qorv::TypeBuilder<__VA_ARGS__> builder(a_type);                                          \
          Describe(builder);                                                                         \
        });                                                                                          \
    return type;                                                                                     \
  }                                                                                                  \
  [[maybe_unused]] static const ::qorv::TypeInfo& QORV_JOIN(Describe, Type) = TypeOf<__VA_ARGS__>(); \
  static void Describe([[maybe_unused]] ::qorv::TypeBuilder<__VA_ARGS__>& type)

// For class templates derived from Object, inside the class body: QORV_GENERIC(Singleton, Object, T). Define
// DescribeType in the class body as well, since a template has no .cpp.
#define QORV_GENERIC(Name, Base, ...)                                                  \
 public:                                                                               \
  using Self = Name;                                                                   \
  QORV_SUPER(Name, Base)                                                               \
  static const ::qorv::TypeInfo& StaticType() {                                        \
    static const ::qorv::TypeInfo& type =                                              \
        ::qorv::TypeBuilder<Self>::MakeGeneric(#Name, {&::qorv::TypeOf<__VA_ARGS__>}); \
    return type;                                                                       \
  }                                                                                    \
  const ::qorv::TypeInfo& Type() const override {                                      \
    return StaticType();                                                               \
  }                                                                                    \
                                                                                       \
 private:                                                                              \
  friend struct ::qorv::HookFinder;                                                    \
  template <class>                                                                     \
  friend class ::qorv::TypeBuilder;
