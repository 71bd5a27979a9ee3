#include "simulation/ports/CinematicPort.h"

namespace qorv {

static CinematicPort s_absent;
static CinematicPort* s_installed = &s_absent;

Event<CinematicResponse> CinematicStage::CinematicCompleteEvent;

CinematicPort& CinematicPort::Installed() {
  return *s_installed;
}
void CinematicPort::Install(CinematicPort* a_port) {
  s_installed = a_port ? a_port : &s_absent;
}

}  // namespace qorv
