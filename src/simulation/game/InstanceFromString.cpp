/*
 * Creates objects from a class name in text, limited to the types that are derived from a given
 * base.
 */
#include "simulation/game/InstanceFromString.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "foundation/types/Types.h"

namespace qorv {

std::vector<const TypeInfo*> InstanceFromString::GetDerivedTypesFor(const TypeInfo& a_baseType) {
  return Types::Derived(a_baseType);
}

Ref<Object> InstanceFromString::CreateInstance(std::string_view a_className, const TypeInfo& a_baseType) {
  const std::vector<const TypeInfo*> derived = GetDerivedTypesFor(a_baseType);
  const auto found = std::ranges::find(derived, a_className, [](const TypeInfo* a_type) { return a_type->Name(); });
  // An unknown name and a type that cannot be created end in the same exception, so callers never
  // get null for a wrong name.
  if (found == derived.end() || !(*found)->CanCreate()) {
    throw std::invalid_argument(fmt::format("Cannot create a {} named '{}'", a_baseType.Name(), a_className));
  }
  return (*found)->Create();
}

}  // namespace qorv
