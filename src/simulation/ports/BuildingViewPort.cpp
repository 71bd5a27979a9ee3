#include "simulation/ports/BuildingViewPort.h"

namespace qorv {

static BuildingViewPort* s_port = nullptr;

BuildingView& BuildingView::None() {
  static BuildingView none;
  return none;
}

BuildingViewPort* BuildingViewPort::Installed() {
  return s_port;
}
void BuildingViewPort::Install(BuildingViewPort* a_port) {
  s_port = a_port;
}

}  // namespace qorv
