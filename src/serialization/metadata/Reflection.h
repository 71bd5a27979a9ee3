// Type descriptions for the type library generator (TypeIndex.h). Reflect() converts a type of the run-time registry
// and adds what the registry does not have: arrays, and the definitions of generic types such as Singleton<Safes>.
// Single thread only.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "foundation/types/Value.h"

namespace qorv::MetadataGen {

// The namespace of the types that belong to the language.
inline constexpr const char* c_languageNamespace = "Language";

struct TypeFlags {
  enum : uint32_t {
    Public = 1,
    NestedPublic = 2,
    NestedPrivate = 3,
    NestedFamily = 4,
    Visibility = 7,  // mask for the four values above
    Interface = 0x20,
    Abstract = 0x80,
    Sealed = 0x100,
    Serializable = 0x1000,
  };
};

struct FieldFlags {
  enum : uint32_t { Private = 1, Public = 6, Visibility = 7, Static = 16, Literal = 64, SpecialName = 512 };
};

struct ReflectedType;

struct ReflectedValue {
  const ReflectedType* type = nullptr;  // null: no value
  Value value;
};

// A mark on a type or member: its class and values.
struct ReflectedAttribute {
  struct Argument {
    const ReflectedType* declared = nullptr;
    ReflectedValue value;
  };
  const ReflectedType* constructor = nullptr;  // the class that declares the constructor
  std::vector<Argument> arguments;
  std::vector<std::pair<std::string, ReflectedValue>> named;
};

using ReflectedAttributes = std::function<std::vector<ReflectedAttribute>()>;
inline std::vector<ReflectedAttribute> NoAttributes() {
  return {};
}

// A field or a property.
struct ReflectedMember {
  std::string name;
  const ReflectedType* type = nullptr;  // null: the type cannot be read
  uint32_t flags = FieldFlags::Public;
  bool isProperty = false;
  bool isWritable = true;
  ReflectedValue value;  // of a constant or static field
  ReflectedAttributes attributes = NoAttributes;

  bool IsStatic() const { return flags & FieldFlags::Static; }
};

// Thrown by ReflectedType::members if a library that the members need is missing.
struct MissingLibrary : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct ReflectedType {
  enum Kind { Class, Array, Enumeration, Parameter };  // Class includes structures and interfaces
  Kind kind = Class;
  std::string name;      // with the number of parameters if generic: "List`1"
  std::string space;     // namespace
  std::string fullName;  // empty for generic parameters and for types that contain one
  std::string module;    // empty for generic parameters
  uint32_t flags = TypeFlags::Public;
  bool isDefinition = false;       // true for the definition of a generic type
  bool isDelegate = false;         // true for function types
  bool hasAbstractMethod = false;  // including inherited ones
  const ReflectedType* declaring = nullptr;
  const ReflectedType* base = nullptr;
  const ReflectedType* element = nullptr;     // of an array
  const ReflectedType* definition = nullptr;  // the definition that a generic type was made from
  std::vector<const ReflectedType*> interfaces;
  std::vector<const ReflectedType*> arguments;  // arguments of a generic type, or parameters of a definition
  // The members that the type itself declares, including those of an enumeration. May throw MissingLibrary.
  std::function<std::vector<ReflectedMember>()> members = [] { return std::vector<ReflectedMember>(); };
  ReflectedAttributes attributes = NoAttributes;

  bool IsGeneric() const { return isDefinition || definition; }
  bool IsInterface() const { return flags & TypeFlags::Interface; }
  bool IsAbstract() const { return flags & TypeFlags::Abstract; }
  bool IsSealed() const { return flags & TypeFlags::Sealed; }
  bool IsVisible() const;
};

const ReflectedType& Reflect(const TypeInfo& a_type);
template <class T>
const ReflectedType& Reflect() {
  return Reflect(TypeOf<T>());
}
// The base of all enumerations.
const ReflectedType& ReflectEnumerationBase();

}  // namespace qorv::MetadataGen
