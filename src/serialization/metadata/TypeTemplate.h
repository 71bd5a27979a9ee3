// The descriptions of types in the type library generator. TypeIndex creates them, TypeGraph sorts them, and TypeWriter
// builds the library from them. Types refer to each other by full name.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "serialization/metadata/Reflection.h"

namespace qorv::MetadataGen {

struct LibraryConstructor;
struct LibraryField;
struct LibraryType;

// A mark on a type or member.
struct AttributeTemplate {
  std::string TypeName;
  bool IsExternal = false;
  // For a mark of the language: the class whose constructor takes CTorArgs.
  const ReflectedType* CTorInfo = nullptr;
  std::vector<ReflectedValue> CTorArgs;
  std::vector<std::pair<std::string, ReflectedValue>> MemberValues;

  bool HasMemberValue(std::string_view a_name) const;
};

struct MemberTemplate {
  std::string Name;
  std::string TypeName;  // the name of a generic parameter of the owner, or empty if the type is not described
  bool IsField = false;
  uint32_t Attributes = 0;
  std::vector<AttributeTemplate> CustomAttributes;
  std::optional<ReflectedValue> DefaultValue;
  bool IsStatic = false;
  bool IsProperty = false;
  LibraryField* DynamicInfo = nullptr;

  std::string ToString() const;
};

// A parameter of a generic definition, or an argument of a type made from it.
struct GenericArgTemplate {
  std::string ArgName;
  std::string TypeName;   // of an argument that is a type
  std::string AliasName;  // of an argument that is a generic parameter
  LibraryType* DynamicType = nullptr;
};

struct TypeTemplate {
  enum class TypeGroup : int32_t { ARRAY, CLASS, ENUM, GENERIC_DEF, GENERIC_IMPL, GENERIC_IMPL_PARTIAL };

  std::string TypeName;
  std::string ModuleName;
  std::string DeclaringTypeName;
  std::string Namespace;
  std::string FullName;
  // For an array, its element type; for a type made from a generic definition, the definition.
  std::string BaseTypeName;
  std::vector<std::string> Interfaces;
  uint32_t Attributes = 0;  // TypeFlags
  std::vector<AttributeTemplate> CustomAttributes;
  bool IsStatic = false;
  bool IsSerializable = false;
  bool IsVisible = false;
  bool IsExternal = false;  // belongs to the language: referred to, but never written
  bool IsInterface = false;
  int32_t WriteOrder = 0;
  TypeGroup Group = TypeGroup::CLASS;
  std::vector<std::pair<std::string, int32_t>> EnumValues;
  bool IsNested = false;
  std::vector<std::string> NestedTypes;
  std::vector<GenericArgTemplate> GenericArguments;
  std::vector<MemberTemplate> Members;
  const ReflectedType* OriginalType = nullptr;
  LibraryType* DynamicType = nullptr;
  const LibraryConstructor* DynamicCTor = nullptr;

  bool IsArray() const { return Group == TypeGroup::ARRAY; }
  bool IsEnum() const { return Group == TypeGroup::ENUM; }
  bool IsGeneric() const { return Group >= TypeGroup::GENERIC_DEF; }
  bool IsGenericType() const { return Group == TypeGroup::GENERIC_DEF; }
  bool IsGenericImpl() const { return Group == TypeGroup::GENERIC_IMPL; }
  bool IsGenericImplPartial() const { return Group == TypeGroup::GENERIC_IMPL_PARTIAL; }
  const std::string& ToString() const { return FullName; }

  const MemberTemplate* FindMember(std::string_view a_name) const;

  // Returns "Space.Outer.Inner", "Space.Pair~<A, B>" for a generic definition, and "Space.Pair<Space.Unit,
  // Space.Tower>" for a type made from it. Returns an empty text for a type without a valid name: one that is nested in
  // a generic type.
  static std::string GetFullName(const ReflectedType& a_type);
  static std::string GetGenericParams(const std::vector<const ReflectedType*>& a_types);
};

using TypeTemplatePtr = std::shared_ptr<TypeTemplate>;

}  // namespace qorv::MetadataGen
