#include "simulation/ports/UnitViewPort.h"

namespace qorv {

static UnitViewPort* s_port = nullptr;

UnitView& UnitView::None() {
  static UnitView none;
  return none;
}

UnitViewPort* UnitViewPort::Installed() {
  return s_port;
}
void UnitViewPort::Install(UnitViewPort* a_port) {
  s_port = a_port;
}

}  // namespace qorv
