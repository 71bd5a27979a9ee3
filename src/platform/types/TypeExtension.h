// Questions about classes that managers ask at run time: members by name through the bases, marks, generic bases, and
// the one most derived class below a base. The lists of modules and types come from the cache of Reflection_Extension.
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

using ModuleList = std::shared_ptr<const std::vector<std::string>>;  // full names
using TypeList = std::shared_ptr<const std::vector<const TypeInfo*>>;

struct TypeExtension {
  using Member = std::variant<std::monostate, const FieldInfo*, const MethodInfo*, const StaticInfo*>;

  static std::function<ModuleList()> GetAssemblies;
  static std::function<TypeList(const std::string& a_module)> GetTypes;

  // On the type, then on its bases, the nearest first; none when the walk ends without one.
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

  // The type or one of its bases was made from the generic definition of that name ("Singleton", "List").
  static bool IsSubclassOfGeneric(const TypeInfo* a_type, std::string_view a_definition);

  // Only the game's own modules count.
  static int32_t CountDerivedTypes(const TypeInfo& a_type);
  // The deepest class of the one chain below the type, or the type itself. Two branches are an error.
  static const TypeInfo& FindDerivedType(const TypeInfo& a_type);
};

}  // namespace qorv
