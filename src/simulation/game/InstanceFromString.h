// Creates objects by the name of their class.
#pragma once

#include <string_view>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class TypeInfo;

class InstanceFromString {
 public:
  // Returns all classes derived from a_baseType, without a_baseType itself.
  static std::vector<const TypeInfo*> GetDerivedTypesFor(const TypeInfo& a_baseType);
  // Creates an object of the first derived class with exactly that short name. Throws std::invalid_argument if there is
  // none.
  static Ref<Object> CreateInstance(std::string_view a_className, const TypeInfo& a_baseType);
  template <class Base>
  static Ref<Base> CreateInstance(std::string_view a_className) {
    return As<Base>(CreateInstance(a_className, Base::StaticType()));
  }
};

}  // namespace qorv
