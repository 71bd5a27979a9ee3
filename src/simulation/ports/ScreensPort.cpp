#include "simulation/ports/ScreensPort.h"

namespace qorv {

ScreensPort& ScreensPort::None() {
  static ScreensPort none;
  return none;
}

}  // namespace qorv
