#include "simulation/ports/WorldMapPort.h"

namespace qorv {

WorldMapPort& WorldMapPort::None() {
  static WorldMapPort none;
  return none;
}

}  // namespace qorv
