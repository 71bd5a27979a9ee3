#include "simulation/ports/ClientPort.h"

namespace qorv {

ClientPort& ClientPort::None() {
  static ClientPort none;
  return none;
}

}  // namespace qorv
