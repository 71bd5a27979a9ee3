#include "simulation/ports/UnitViewPort.h"

namespace qorv {

UnitView& UnitView::None() {
  static UnitView none;
  return none;
}

UnitViewPort& UnitViewPort::None() {
  static UnitViewPort none;
  return none;
}

}  // namespace qorv
