#include "net/ports/LoginIDsPort.h"

namespace qorv {

LoginIDsPort& LoginIDsPort::None() {
  static LoginIDsPort none;
  return none;
}

}  // namespace qorv
