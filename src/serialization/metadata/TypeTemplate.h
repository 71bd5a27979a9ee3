// What the type library generator keeps of a type while it runs. TypeIndex fills the templates, TypeGraph orders them,
// TypeWriter builds the library from them. Types refer to each other by full name.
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
class LibraryType;

// One use of a mark on a type or member.
struct AttributeTemplate {
  std::string TypeName;
  bool IsExternal = false;
  // Of an external mark: the class whose constructor takes the arguments.
  const ReflectedType* CTorInfo = nullptr;
  std::vector<ReflectedValue> CTorArgs;
  std::vector<std::pair<std::string, ReflectedValue>> MemberValues;

  bool HasMemberValue(std::string_view a_name) const;
};

struct MemberTemplate {
  std::string Name;
  std::string TypeName;  // or the name of the owner's generic parameter; empty for a type that is not described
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
  std::string TypeName;   // of a finished argument
  std::string AliasName;  // of the generic parameter that stands here
  LibraryType* DynamicType = nullptr;
};

struct TypeTemplate {
  enum class TypeGroup : int32_t { ARRAY, CLASS, ENUM, GENERIC_DEF, GENERIC_IMPL, GENERIC_IMPL_PARTIAL };

  std::string TypeName;
  std::string ModuleName;
  std::string DeclaringTypeName;
  std::string Namespace;
  std::string FullName;
  std::string BaseTypeName;  // for an array its element, for a type made from a generic one the definition
  std::vector<std::string> Interfaces;
  uint32_t Attributes = 0;  // TypeFlags
  std::vector<AttributeTemplate> CustomAttributes;
  bool IsStatic = false;
  bool IsSerializable = false;
  bool IsVisible = false;
  bool IsExternal = false;  // comes with the language: referred to, never written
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

  // "Space.Outer.Inner", "Space.Pair~<A, B>" for a definition, "Space.Pair<Space.Unit, Space.Tower>" for a type made
  // from it. Empty for a type that cannot be named: a plain one inside a generic one.
  static std::string GetFullName(const ReflectedType& a_type);
  static std::string GetGenericParams(const std::vector<const ReflectedType*>& a_types);
};

using TypeTemplatePtr = std::shared_ptr<TypeTemplate>;

}  // namespace qorv::MetadataGen
