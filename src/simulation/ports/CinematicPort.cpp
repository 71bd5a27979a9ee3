#include "simulation/ports/CinematicPort.h"

namespace qorv {

Event<CinematicResponse> CinematicStage::CinematicCompleteEvent;

}  // namespace qorv
