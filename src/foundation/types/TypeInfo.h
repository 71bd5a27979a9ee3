// Run-time type information: classes with their fields, methods and marks, structures, enumerations, interfaces, and
// the types that fields are made of (references, lists, maps, optional values). Authored content, JSON with type tags,
// cloning, managers and the console all use it. See Describe.h for how a type describes itself, and Types.h for finding
// types by name.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/Operations.h"
#include "foundation/types/Value.h"

namespace qorv {

enum class TypeKind : uint8_t {
  None,
  Bool,
  Char,  // a UTF-16 code unit
  SByte,
  Byte,
  Short,
  UShort,
  Int,
  UInt,
  Long,
  ULong,
  Float,
  Double,
  Text,
  Decimal,
  Date,
  Span,
  Enumeration,
  Structure,
  Class,
  Interface,
  Reference,  // Ref<T> or InterfaceRef<T>; Element() is T
  List,       // std::vector or std::array
  Map,
  Optional,
  Any,  // Value
};

// The base of attributes that can be attached to classes, fields, methods and enumeration members, and found at run
// time.
class Mark : public Object {
  QORV_TYPE(Mark, Object)
 public:
  Mark() = default;
};

using Marks = std::vector<Ref<Mark>>;

// A field of a class or structure. Accessed by its offset, or by functions for computed fields.
class FieldInfo {
 public:
  const std::string& Name() const { return m_name; }
  const TypeInfo& Declaring() const { return *m_declaring; }
  // The type that is stored, and the declared type. They only differ for references: Ref<T> and T.
  const TypeInfo& Stored() const { return m_stored(); }
  const TypeInfo& Type() const;

  // a_object is the address of the object or structure that has the field.
  Value Get(const void* a_object) const;
  // Converts the value like Value::To. Returns false and changes nothing if it does not fit.
  bool Set(void* a_object, const Value& a_value) const;
  // The address of the value, or null for a computed field.
  void* Address(void* a_object) const;
  const void* Address(const void* a_object) const { return Address(const_cast<void*>(a_object)); }
  // Call this after writing to Address(), so that the object can react to the new value (see Then).
  void NotifyWritten(void* a_object) const {
    if (m_then) m_then(a_object);
  }

  const std::string& JsonName() const { return m_jsonName.empty() ? m_name : m_jsonName; }
  const std::vector<std::string>& AlsoRead() const { return m_alsoRead; }
  bool JsonIgnored() const { return m_jsonIgnored; }
  bool IsJsonMember() const { return !m_jsonName.empty(); }  // declared by InJson or JsonName, not just public
  bool IsJsonWritten() const { return m_jsonWritten; }
  bool IsByName() const { return m_byName; }
  bool IsPrivate() const { return m_private; }
  bool IsReadOnly() const { return m_readOnly; }
  bool IsComputed() const { return m_offset < 0; }
  const Marks& OwnMarks() const { return m_marks; }
  template <class T>
  const T* FindMark() const;

  // --- Options for use in descriptions ---
  FieldInfo& JsonName(std::string a_name) { return m_jsonName = std::move(a_name), *this; }
  FieldInfo& InJson() { return JsonName(m_name); }  // for private fields, and for classes with JsonOptIn
  FieldInfo& JsonReadOnly() { return m_jsonWritten = false, InJson(); }  // an outdated field: read, but never written
  FieldInfo& AlsoRead(std::string a_name) { return m_alsoRead.push_back(std::move(a_name)), *this; }
  FieldInfo& JsonIgnore() { return m_jsonIgnored = true, *this; }
  FieldInfo& ByName() { return m_byName = true, *this; }  // content and lists store the name of the object, not its id
  FieldInfo& Private() { return m_private = true, *this; }
  FieldInfo& With(Ref<Mark> a_mark) { return m_marks.push_back(std::move(a_mark)), *this; }
  // Calls a method of the object after each Set, so that the object can react to the new value. After writing to
  // Address(), call NotifyWritten.
  template <auto Method>
  FieldInfo& Then() {
    m_then = [](void* a_object) { Call(Method, a_object); };
    return *this;
  }

 private:
  friend class TypeInfo;
  template <class C>
  static void Call(void (C::*a_method)(), void* a_object) {
    (static_cast<C*>(a_object)->*a_method)();
  }

  std::string m_name;
  const TypeInfo* m_declaring = nullptr;
  const TypeInfo& (*m_stored)() = nullptr;
  ptrdiff_t m_offset = -1;
  std::function<Value(const void*)> m_get;
  std::function<void(void*, const Value&)> m_set;
  void (*m_then)(void*) = nullptr;
  std::string m_jsonName;
  std::vector<std::string> m_alsoRead;
  Marks m_marks;
  bool m_jsonIgnored = false;
  bool m_jsonWritten = true;
  bool m_byName = false;
  bool m_private = false;
  bool m_readOnly = false;
};

struct ParameterInfo {
  std::string name;
  const TypeInfo* type = nullptr;  // for pointers, the class they point to
  std::optional<Value> byDefault;
};

// A method that can be called by its name: by animation events, controls, messages, hooks and the console.
class MethodInfo {
 public:
  const std::string& Name() const { return m_name; }
  const TypeInfo& Declaring() const { return *m_declaring; }
  const TypeInfo& Result() const { return *m_result; }  // of TypeKind::None if the method returns nothing
  std::span<const ParameterInfo> Parameters() const { return m_parameters; }
  bool IsStatic() const { return m_static; }
  bool IsPrivate() const { return m_private; }
  const Marks& OwnMarks() const { return m_marks; }
  template <class T>
  const T* FindMark() const;

  // Missing arguments take their default values. Throws WrongType if the number or types of the arguments do not match,
  // or if a_target is not of the declaring class.
  Value Call(Object* a_target, std::span<const Value> a_arguments = {}) const;
  Value Call(Object* a_target, const std::vector<Value>& a_arguments) const {
    return Call(a_target, std::span(a_arguments));
  }
  Value Call(Object* a_target, const Value& a_argument) const { return Call(a_target, std::span(&a_argument, 1)); }
  bool Accepts(std::span<const Value> a_arguments) const;

  // For use in descriptions. Names the parameters one after the other.
  MethodInfo& Parameter(std::string a_name, std::optional<Value> a_default = std::nullopt);
  MethodInfo& Private() { return m_private = true, *this; }
  MethodInfo& With(Ref<Mark> a_mark) { return m_marks.push_back(std::move(a_mark)), *this; }

 private:
  friend class TypeInfo;
  // A function pointer of any signature, stored as bytes. m_caller converts it back.
  struct Pointer {
    alignas(8) std::byte bytes[16];
  };
  using Caller = Value (*)(const Pointer&, Object*, const Value*);

  std::string m_name;
  const TypeInfo* m_declaring = nullptr;
  const TypeInfo* m_result = nullptr;
  std::vector<ParameterInfo> m_parameters;
  size_t m_named = 0;
  Pointer m_pointer{};
  Caller m_caller = nullptr;
  Marks m_marks;
  bool m_static = false;
  bool m_private = false;

  template <class>
  friend class TypeBuilder;
};

struct EnumMember {
  std::string name;
  int64_t value = 0;
  std::string text;  // description; often empty
  bool obsolete = false;
  Marks marks;

  EnumMember& Text(std::string a_text) { return text = std::move(a_text), *this; }
  EnumMember& Obsolete() { return obsolete = true, *this; }
  EnumMember& With(Ref<Mark> a_mark) { return marks.push_back(std::move(a_mark)), *this; }
};

// A static property that can be read by name, such as "Instance" or "ShuttingDown".
struct StaticInfo {
  std::string name;
  std::function<Value()> get;
};

class TypeInfo {
 public:
  TypeInfo(const TypeInfo&) = delete;
  TypeInfo& operator=(const TypeInfo&) = delete;

  TypeKind Kind() const { return m_kind; }
  bool IsClass() const { return m_kind == TypeKind::Class; }
  bool IsInteger() const { return m_kind >= TypeKind::SByte && m_kind <= TypeKind::ULong; }
  bool IsNumber() const { return m_kind >= TypeKind::SByte && m_kind <= TypeKind::Double; }

  // Name() is "BuildingTemplate", Namespace() "QorvSim.Common", Outer() the class in which this one is nested (may be
  // null), and FullName() "QorvSim.Common.Outer+Inner". The full name of a generic type has the form
  // "List`1[[Full.Name, Module]]".
  const std::string& Name() const { return m_name; }
  const std::string& Namespace() const { return Described().m_namespace; }
  const TypeInfo* Outer() const { return Described().m_outer; }
  const std::string& FullName() const { return Described().m_fullName; }
  const std::string& Module() const { return Described().m_module; }

  const TypeInfo* Base() const { return m_base; }
  // Declared by this class, without inherited ones.
  const std::vector<const TypeInfo*>& Interfaces() const { return Described().m_interfaces; }
  bool Is(const TypeInfo& a_type) const {  // true for the same and for derived classes, not for interfaces
    return a_type.m_depth <= m_depth && m_ancestors[a_type.m_depth] == &a_type;
  }
  bool Implements(const TypeInfo& a_interface) const;
  bool Fits(const TypeInfo& a_slot) const { return Is(a_slot) || Implements(a_slot); }
  bool IsAbstract() const { return m_abstract; }

  // For types such as Singleton<X>: the name of the template and its arguments.
  const std::string& Generic() const { return m_generic; }
  const std::vector<const TypeInfo*>& Arguments() const { return Described().m_arguments; }

  // Returns a new object, or null if the class is abstract or has no default constructor.
  Ref<Object> Create() const;
  bool CanCreate() const { return m_create != nullptr; }

  // The members declared by this class itself, in the order of their description. The Find functions also search the
  // base classes, the nearest first.
  const std::vector<FieldInfo>& Fields() const { return Described().m_fields; }
  const std::vector<MethodInfo>& Methods() const { return Described().m_methods; }
  const std::vector<StaticInfo>& Statics() const { return Described().m_statics; }
  const Marks& OwnMarks() const { return Described().m_marks; }
  const FieldInfo* FindField(std::string_view a_name) const;
  const MethodInfo* FindMethod(std::string_view a_name) const;
  const MethodInfo* FindMethod(std::string_view a_name, std::span<const Value> a_arguments) const;
  const StaticInfo* FindStatic(std::string_view a_name) const;
  const Mark* FindMark(const TypeInfo& a_kind) const;
  template <class T>
  const T* FindMark() const {
    return static_cast<const T*>(FindMark(T::StaticType()));
  }
  // All fields, those of the base class first. A field that is hidden by one of the same name in a derived class is
  // left out.
  const std::vector<const FieldInfo*>& AllFields() const;

  // --- Enumerations ---
  const std::vector<EnumMember>& Members() const { return Described().m_members; }
  const EnumMember* FindMember(std::string_view a_name, bool a_ignoreCase = false) const;
  const EnumMember* FindMember(int64_t a_value) const;
  const TypeInfo& Underlying() const { return Element(); }

  // --- References, lists, maps and optional values ---
  const TypeInfo& Element() const { return m_findElement(); }  // of a map: the type of its values
  const TypeInfo& Key() const { return m_findKey(); }
  const ValueOperations& Values() const { return m_values; }
  const ListOperations& List() const { return m_list; }
  const MapOperations& Map() const { return m_map; }
  const OptionalOperations& Optional() const { return m_optional; }
  const ReferenceOperations& Reference() const { return m_reference; }

  const ClassFacts& Facts() const { return m_facts; }

 private:
  friend class Types;
  friend struct TypeMaker;
  template <class>
  friend class TypeBuilder;

  TypeInfo() = default;
  const TypeInfo& Described() const {
    if (!m_described.load(std::memory_order_acquire)) Describe();
    return *this;
  }
  void Describe() const;
  void DescribeSelf();
  void SetBase(const TypeInfo& a_base);
  FieldInfo& AddField(const char* a_name, const TypeInfo& (*a_stored)(), ptrdiff_t a_offset);
  FieldInfo& AddProperty(const char* a_name, const TypeInfo& (*a_stored)(), std::function<Value(const void*)> a_get,
                         std::function<void(void*, const Value&)> a_set);
  MethodInfo& AddMethod(const char* a_name);

  std::string m_name;
  std::string m_namespace;
  std::string m_fullName;
  std::string m_module;
  std::string m_generic;
  TypeKind m_kind = TypeKind::None;
  bool m_abstract = false;
  uint16_t m_depth = 0;
  ClassFacts m_facts;
  const TypeInfo* m_base = nullptr;
  const TypeInfo* m_outer = nullptr;
  const TypeInfo& (*m_findElement)() = nullptr;
  const TypeInfo& (*m_findKey)() = nullptr;
  std::vector<const TypeInfo*> m_ancestors;  // from Object down to this class
  std::vector<const TypeInfo*> m_interfaces;
  std::vector<const TypeInfo*> m_arguments;
  std::vector<const TypeInfo& (*)()> m_findArguments;  // called late, because an argument may derive from this type
  std::vector<FieldInfo> m_fields;
  std::vector<MethodInfo> m_methods;
  std::vector<StaticInfo> m_statics;
  std::vector<EnumMember> m_members;
  Marks m_marks;
  Object* (*m_create)() = nullptr;
  ValueOperations m_values;
  ListOperations m_list;
  MapOperations m_map;
  OptionalOperations m_optional;
  ReferenceOperations m_reference;
  void (*m_describe)(TypeInfo&) = nullptr;
  mutable std::atomic<bool> m_described{false};
  bool m_describing = false;
  mutable std::atomic<const std::vector<const FieldInfo*>*> m_allFields{nullptr};
};

template <class T>
const T* FindMarkIn(const Marks& a_marks) {
  for (const Ref<Mark>& mark : a_marks) {
    if (mark->Type().Is(T::StaticType())) return static_cast<const T*>(mark.Peek());
  }
  return nullptr;
}
template <class T>
const T* FieldInfo::FindMark() const {
  return FindMarkIn<T>(m_marks);
}
template <class T>
const T* MethodInfo::FindMark() const {
  return FindMarkIn<T>(m_marks);
}

}  // namespace qorv
