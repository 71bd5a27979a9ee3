#include "simulation/ports/TowerViewPort.h"

namespace qorv {

static TowerViewPort* s_port = nullptr;

TowerView& TowerView::None() {
  static TowerView none;
  return none;
}

TowerViewPort* TowerViewPort::Installed() {
  return s_port;
}
void TowerViewPort::Install(TowerViewPort* a_port) {
  s_port = a_port;
}

}  // namespace qorv
