// Stands in for a body that is still to be written, so that what calls it links.
#pragma once

#include <string>

#include "foundation/Errors.h"

namespace qorv {

[[noreturn]] inline void NotBuilt(const char* a_method) {
  throw NotSupported(std::string(a_method) + " is not built yet.");
}

}  // namespace qorv
