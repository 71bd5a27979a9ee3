#include "simulation/ports/CinematicPort.h"

namespace qorv {

Event<CinematicResponse> CinematicStage::CinematicCompleteEvent;

CinematicPort& CinematicPort::None() {
  static CinematicPort none;
  return none;
}

}  // namespace qorv
