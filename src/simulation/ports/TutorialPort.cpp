#include "simulation/ports/TutorialPort.h"

namespace qorv {

Event<int32_t> TutorialPort::OnTutorialMarkedComplete;

TutorialPort& TutorialPort::None() {
  static TutorialPort none;
  return none;
}

}  // namespace qorv
