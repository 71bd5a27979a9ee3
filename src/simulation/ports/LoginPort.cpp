#include "simulation/ports/LoginPort.h"

namespace qorv {

LoginPort& LoginPort::None() {
  static LoginPort none;
  return none;
}

}  // namespace qorv
