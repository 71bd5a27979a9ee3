#include "simulation/ports/CombatHudPort.h"

namespace qorv {

CombatHudPort& CombatHudPort::None() {
  static CombatHudPort none;
  return none;
}

}  // namespace qorv
