#include "simulation/ports/CameraPort.h"

namespace qorv {

CameraPort& CameraPort::None() {
  static CameraPort none;
  return none;
}

}  // namespace qorv
