// What the type library generator reads of a type. Reflect() gives it for every type of the run-time registry and adds
// what the registry does not keep: arrays, and the generic definitions that types like Singleton<Safes> are made from.
// Used from one thread.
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

// The name space of the types that come with the language.
inline constexpr const char* c_languageNamespace = "Language";

struct TypeFlags {
  enum : uint32_t {
    Public = 1,
    NestedPublic = 2,
    NestedPrivate = 3,
    NestedFamily = 4,
    Visibility = 7,  // the bits of the four above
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
  const ReflectedType* type = nullptr;  // none: no value
  Value value;
};

// One use of a mark: its class and the values it was made with.
struct ReflectedAttribute {
  struct Argument {
    const ReflectedType* declared = nullptr;
    ReflectedValue value;
  };
  const ReflectedType* constructor = nullptr;  // the class that declares it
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
  const ReflectedType* type = nullptr;  // none: it cannot be read
  uint32_t flags = FieldFlags::Public;
  bool isProperty = false;
  bool isWritable = true;
  ReflectedValue value;  // of a constant, or the current one of a static field
  ReflectedAttributes attributes = NoAttributes;

  bool IsStatic() const { return flags & FieldFlags::Static; }
};

// The members of a type cannot be listed because a library that they need is missing.
struct MissingLibrary : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct ReflectedType {
  enum Kind { Class, Array, Enumeration, Parameter };  // a class is also a structure or an interface
  Kind kind = Class;
  std::string name;      // a generic one ends with its arity: "List`1"
  std::string space;     // its name space
  std::string fullName;  // none for a generic parameter and for a type with one among its arguments
  std::string module;    // that defines it; none for a generic parameter
  uint32_t flags = TypeFlags::Public;
  bool isDefinition = false;       // of a generic type
  bool isDelegate = false;         // a type of functions
  bool hasAbstractMethod = false;  // own or inherited
  const ReflectedType* declaring = nullptr;
  const ReflectedType* base = nullptr;
  const ReflectedType* element = nullptr;     // of an array
  const ReflectedType* definition = nullptr;  // that a generic type was made from
  std::vector<const ReflectedType*> interfaces;
  std::vector<const ReflectedType*> arguments;  // of a definition its parameters
  // Own ones, those of an enumeration included. May throw MissingLibrary.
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
// What every enumeration derives from.
const ReflectedType& ReflectEnumerationBase();

}  // namespace qorv::MetadataGen
