// Makes objects of classes that are known by name only.
#pragma once

#include <string_view>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class TypeInfo;

class InstanceFromString {
 public:
  // All that can stand for the base, without the base itself.
  static std::vector<const TypeInfo*> GetDerivedTypesFor(const TypeInfo& a_baseType);
  // Of the first of these that has exactly that short name. Throws when there is none.
  static Ref<Object> CreateInstance(std::string_view a_className, const TypeInfo& a_baseType);
  template <class Base>
  static Ref<Base> CreateInstance(std::string_view a_className) {
    return As<Base>(CreateInstance(a_className, Base::StaticType()));
  }
};

}  // namespace qorv
