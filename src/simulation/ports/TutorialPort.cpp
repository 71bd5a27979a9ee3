#include "simulation/ports/TutorialPort.h"

namespace qorv {

Event<int32_t> TutorialPort::OnTutorialMarkedComplete;

}  // namespace qorv
