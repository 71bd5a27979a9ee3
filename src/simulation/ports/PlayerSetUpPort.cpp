#include "simulation/ports/PlayerSetUpPort.h"

namespace qorv {

PlayerSetUpPort& PlayerSetUpPort::None() {
  static PlayerSetUpPort none;
  return none;
}

}  // namespace qorv
