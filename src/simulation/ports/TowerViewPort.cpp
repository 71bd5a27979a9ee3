#include "simulation/ports/TowerViewPort.h"

namespace qorv {

TowerView& TowerView::None() {
  static TowerView none;
  return none;
}

}  // namespace qorv
