/*
 * Answers queries by walking from a type up its chain of bases, or across the types of the loaded
 * modules. The Own helpers search a single class, and the Find methods repeat them for each base
 * until something matches. ForEachDerived() supplies the candidates for counting and choosing
 * derived types. It gets its lists through two replaceable functions, which point to
 * Reflection_Extension by default.
 */
#include "platform/types/TypeExtension.h"

#include <stdexcept>

#include "platform/types/Reflection_Extension.h"

namespace qorv {

std::function<ModuleList()> TypeExtension::GetAssemblies = &Reflection_Extension::GetCachedAssemblies;
std::function<TypeList(const std::string&)> TypeExtension::GetTypes = &Reflection_Extension::GetCachedTypes;

// A member needs a matching flag from both pairs. Instance | Public (4 + 16 = 20) shows public
// instance members, but Instance alone shows nothing, because neither Public nor NonPublic is set.
static bool Shows(BindingFlags a_flags, bool a_isStatic, bool a_isPrivate) {
  return Has(a_flags, a_isStatic ? BindingFlags::Static : BindingFlags::Instance) &&
         Has(a_flags, a_isPrivate ? BindingFlags::NonPublic : BindingFlags::Public);
}

// The result points into a_members, so that vector has to outlive it.
template <class T, class Test>
static const T* FirstOf(const std::vector<T>& a_members, std::string_view a_name, Test a_test) {
  for (const T& member : a_members) {
    if (a_test(member, a_name)) return &member;
  }
  return nullptr;
}

// Fields count as instance members here, so Static alone finds none. a_computed chooses between
// stored fields and properties.
static const FieldInfo* OwnField(const TypeInfo& a_type, std::string_view a_name, BindingFlags a_flags,
                                 bool a_computed) {
  return FirstOf(a_type.Fields(), a_name, [&](const FieldInfo& field, std::string_view name) {
    return field.Name() == name && field.IsComputed() == a_computed && Shows(a_flags, false, field.IsPrivate());
  });
}
static const MethodInfo* OwnMethod(const TypeInfo& a_type, std::string_view a_name, BindingFlags a_flags) {
  return FirstOf(a_type.Methods(), a_name, [&](const MethodInfo& method, std::string_view name) {
    return method.Name() == name && Shows(a_flags, method.IsStatic(), method.IsPrivate());
  });
}
// Computed fields come before static properties of the same name. The static ones count as public
// and so need both Static and Public.
static TypeExtension::Member OwnProperty(const TypeInfo& a_type, std::string_view a_name, BindingFlags a_flags) {
  if (const FieldInfo* property = OwnField(a_type, a_name, a_flags, true)) return property;
  if (Shows(a_flags, true, false)) {
    for (const StaticInfo& property : a_type.Statics()) {
      if (property.name == a_name) return &property;
    }
  }
  return {};
}

const FieldInfo* TypeExtension::FindField(const TypeInfo& a_type, std::string_view a_name, BindingFlags a_flags) {
  // With NonPublic, private fields of the bases are found as well.
  for (const TypeInfo* type = &a_type; type; type = type->Base()) {
    if (const FieldInfo* field = OwnField(*type, a_name, a_flags, false)) return field;
  }
  return nullptr;
}

const MethodInfo* TypeExtension::FindMethod(const TypeInfo& a_type, std::string_view a_name, BindingFlags a_flags) {
  for (const TypeInfo* type = &a_type; type; type = type->Base()) {
    if (const MethodInfo* method = OwnMethod(*type, a_name, a_flags)) return method;
  }
  return nullptr;
}

TypeExtension::Member TypeExtension::FindProperty(const TypeInfo& a_type, std::string_view a_name,
                                                  BindingFlags a_flags) {
  for (const TypeInfo* type = &a_type; type; type = type->Base()) {
    // Index 0 is the monostate, which means that this class has no such property.
    if (Member property = OwnProperty(*type, a_name, a_flags); property.index() != 0) return property;
  }
  return {};
}

TypeExtension::Member TypeExtension::FindMember(const TypeInfo& a_type, std::string_view a_name, BindingFlags a_flags) {
  for (const TypeInfo* type = &a_type; type; type = type->Base()) {
    // Within one class, fields come before properties and properties before methods, but the
    // nearer class comes first: a method of a derived class hides a field of the same name in its
    // base. Calling the three Find methods in turn would find the field instead.
    if (const FieldInfo* field = OwnField(*type, a_name, a_flags, false)) return field;
    if (Member property = OwnProperty(*type, a_name, a_flags); property.index() != 0) return property;
    if (const MethodInfo* method = OwnMethod(*type, a_name, a_flags)) return method;
  }
  return {};
}

bool TypeExtension::IsSubclassOfGeneric(const TypeInfo* a_type, std::string_view a_definition) {
  for (; a_type; a_type = a_type->Base()) {
    if (a_type->Generic() == a_definition) return true;
  }
  return false;
}

template <class Visit>
static void ForEachDerived(const TypeInfo& a_type, Visit a_visit) {
  const ModuleList modules = TypeExtension::GetAssemblies();
  for (const std::string& module : *modules) {
    // Derived types in modules with another prefix are ignored, and the type lists of those
    // modules are not requested.
    if (!module.starts_with("QV")) continue;
    // The local pointer keeps the list alive even if the cache is cleared during the loop.
    const TypeList types = TypeExtension::GetTypes(module);
    for (const TypeInfo* type : *types) {
      if (type != &a_type && type->Is(a_type)) a_visit(*type);
    }
  }
}

int32_t TypeExtension::CountDerivedTypes(const TypeInfo& a_type) {
  int32_t count = 0;
  ForEachDerived(a_type, [&](const TypeInfo&) { ++count; });
  return count;
}

const TypeInfo& TypeExtension::FindDerivedType(const TypeInfo& a_type) {
  const TypeInfo* best = nullptr;
  ForEachDerived(a_type, [&](const TypeInfo& candidate) {
    // The result does not depend on the order of the candidates. If B derives from A and C from B,
    // C replaces B, and a B that comes after C changes nothing. A further D derived directly from
    // A is unrelated to both and causes the exception.
    if (!best || candidate.Is(*best)) {
      best = &candidate;
    } else if (!best->Is(candidate)) {
      throw std::logic_error("Found more than one type derived from " + a_type.Name() + ". Found " + candidate.Name() +
                             " and " + best->Name() + ".");
    }
  });
  return best ? *best : a_type;
}

}  // namespace qorv
