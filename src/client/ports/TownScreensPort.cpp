#include "client/ports/TownScreensPort.h"

namespace qorv {

TownScreensPort& TownScreensPort::None() {
  static TownScreensPort none;
  return none;
}

}  // namespace qorv
