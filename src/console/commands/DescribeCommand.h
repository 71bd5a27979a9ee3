// Describes a method as a console command. For use inside QORV_DESCRIBE:
//
//   Command(type, "AddGold", &Self::AddGold, "AddGold <amount>").Parameter("a_amount");
#pragma once

#include "console/CSRCommandAttribute.h"
#include "foundation/types/Describe.h"

namespace qorv {

template <class T, class Method>
MethodInfo& Command(TypeBuilder<T>& type, const char* a_name, Method a_method, const char* a_description = "") {
  return type.Method(a_name, a_method).With(New<CSRCommandAttribute>(a_description));
}

}  // namespace qorv
