/*
 * Keeps two tables, from name to type and from type to name, and builds names for types that are
 * not in them. Both lookups fill the tables first, with the basic types and then the classes and
 * structures of the game module. A name built later for another type is only returned, not
 * registered.
 */
#include "serialization/formats/SerializedTypes.h"

#include <map>
#include <unordered_map>

#include "foundation/types/Types.h"
#include "serialization/formats/PropertyText.h"

namespace qorv {
namespace {

constexpr std::string_view c_class = "class ";

bool s_typesInitialized = false;

// The transparent comparison lets find() take a string_view without building a string.
std::map<std::string, const TypeInfo*, std::less<>>& NameType() {
  static std::map<std::string, const TypeInfo*, std::less<>> map;
  return map;
}
std::unordered_map<const TypeInfo*, std::string>& TypeName() {
  static std::unordered_map<const TypeInfo*, std::string> map;
  return map;
}

bool HasClassName(const TypeInfo& a_type) {
  return a_type.Kind() != TypeKind::Structure && a_type.Kind() != TypeKind::Interface && !CanCastToString(a_type);
}

}  // namespace

void SerializedTypes::InitializeTypes() {
  if (s_typesInitialized) return;
  // Set before the work starts, because GetSerializedName below calls this method again and would
  // otherwise recurse without end.
  s_typesInitialized = true;
  RegisterType("unsigned char", TypeOf<uint8_t>());
  RegisterType("unsigned short", TypeOf<uint16_t>());
  RegisterType("short", TypeOf<int16_t>());
  RegisterType("unsigned int", TypeOf<uint32_t>());
  RegisterType("int", TypeOf<int32_t>());
  RegisterType("unsigned __int64", TypeOf<uint64_t>());
  RegisterType("__int64", TypeOf<int64_t>());
  RegisterType("float", TypeOf<float>());
  RegisterType("double", TypeOf<double>());
  RegisterType("std::string", TypeOf<std::string>());
  RegisterType("text", TypeOf<std::string>());  // replaces the name above for writing; both can be read
  for (const TypeInfo* type : Types::All()) {
    const bool isStored = type->Kind() == TypeKind::Class || type->Kind() == TypeKind::Structure;
    if (isStored && type->Module() == c_gameModule) RegisterType(GetSerializedName(*type), *type);
  }
}

void SerializedTypes::RegisterType(std::string a_name, const TypeInfo& a_type) {
  // The name is copied here first, since the next line moves it away.
  TypeName()[&a_type] = a_name;
  NameType()[std::move(a_name)] = &a_type;
}

const TypeInfo* SerializedTypes::GetTypeFromName(std::string_view a_name) {
  InitializeTypes();
  const auto found = NameType().find(a_name);
  return found == NameType().end() ? nullptr : found->second;
}

std::string SerializedTypes::GetSerializedName(const TypeInfo& a_type, bool a_nested) {
  InitializeTypes();
  if (const auto found = TypeName().find(&a_type); found != TypeName().end()) return found->second;
  // Structures, interfaces and types with a text form go by their short name, without namespace or
  // prefix.
  if (!HasClassName(a_type)) return a_type.Name();

  std::string name;
  if (a_type.Outer()) {
    name = GetSerializedName(*a_type.Outer(), true) + "::";
  } else if (!a_type.Namespace().empty()) {
    name = a_type.Namespace() + "::";
  }
  name += a_type.Name();
  // An outer class that is already registered returns its full name, "class " included, despite
  // a_nested. The check avoids a second prefix: for Lid inside Box, both "class Box::" and "Box::"
  // lead to "class Box::Lid".
  if (!a_nested && !name.starts_with(c_class)) name.insert(0, c_class);
  if (!a_type.Arguments().empty()) {
    name += "<";
    for (const TypeInfo* argument : a_type.Arguments()) {
      if (argument != a_type.Arguments().front()) name += ",";
      name += GetSerializedName(*argument);
    }
    name += ">";
  }
  return name;
}

}  // namespace qorv
