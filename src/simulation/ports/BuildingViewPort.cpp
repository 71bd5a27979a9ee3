#include "simulation/ports/BuildingViewPort.h"

namespace qorv {

BuildingView& BuildingView::None() {
  static BuildingView none;
  return none;
}

}  // namespace qorv
