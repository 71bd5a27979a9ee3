#include "simulation/ports/UnitViewPort.h"

namespace qorv {

UnitView& UnitView::None() {
  static UnitView none;
  return none;
}

}  // namespace qorv
