#include "simulation/ports/TutorialPort.h"

namespace qorv {

static TutorialPort s_absent;
static TutorialPort* s_installed = &s_absent;

Event<int32_t> TutorialPort::OnTutorialMarkedComplete;

TutorialPort& TutorialPort::Installed() {
  return *s_installed;
}
void TutorialPort::Install(TutorialPort* a_port) {
  s_installed = a_port ? a_port : &s_absent;
}

}  // namespace qorv
