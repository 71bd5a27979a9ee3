// Run-time queries about classes: members including inherited ones, marks, generic bases, and the most derived class of
// a base. The lists of modules and types come from the cache in Reflection_Extension.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "foundation/types/TypeInfo.h"

namespace qorv {

enum class BindingFlags : uint32_t { Instance = 4, Static = 8, Public = 16, NonPublic = 32 };
constexpr BindingFlags operator|(BindingFlags a, BindingFlags b) {
  return BindingFlags(uint32_t(a) | uint32_t(b));
}
constexpr bool Has(BindingFlags a_flags, BindingFlags a_flag) {
  return (uint32_t(a_flags) & uint32_t(a_flag)) != 0;
}

using ModuleList = std::shared_ptr<const std::vector<std::string>>;  // full names of the modules
using TypeList = std::shared_ptr<const std::vector<const TypeInfo*>>;

struct TypeExtension {
  using Member = std::variant<std::monostate, const FieldInfo*, const MethodInfo*, const StaticInfo*>;

  static std::function<ModuleList()> GetAssemblies;
  static std::function<TypeList(const std::string& a_module)> GetTypes;

  // Search the type and then its bases, the nearest first. Return null or an empty Member if there is no match.
  static const FieldInfo* FindField(const TypeInfo& a_type, std::string_view a_name, BindingFlags a_flags);
  static const MethodInfo* FindMethod(const TypeInfo& a_type, std::string_view a_name, BindingFlags a_flags);
  static Member FindProperty(const TypeInfo& a_type, std::string_view a_name, BindingFlags a_flags);
  static Member FindMember(const TypeInfo& a_type, std::string_view a_name, BindingFlags a_flags);
  static const FieldInfo* GetFieldIncludeBase(const TypeInfo& a_type, std::string_view a_name, BindingFlags a_flags) {
    return FindField(a_type, a_name, a_flags);
  }

  template <class T>
  static const T* GetCustomAttribute(const TypeInfo& a_type) {
    return a_type.FindMark<T>();
  }

  // True if the type or one of its bases was made from the generic type of that name ("Singleton", "List").
  static bool IsSubclassOfGeneric(const TypeInfo* a_type, std::string_view a_definition);

  // Only counts types in modules of the game.
  static int32_t CountDerivedTypes(const TypeInfo& a_type);
  // Returns the most derived class, or the type itself if there is no derived class. Throws std::logic_error if there
  // are several branches.
  static const TypeInfo& FindDerivedType(const TypeInfo& a_type);
};

}  // namespace qorv
