#include "simulation/ports/BuildingViewPort.h"

namespace qorv {

BuildingView& BuildingView::None() {
  static BuildingView none;
  return none;
}

BuildingViewPort& BuildingViewPort::None() {
  static BuildingViewPort none;
  return none;
}

}  // namespace qorv
