#include "simulation/ports/PlayerSetUpPort.h"

namespace qorv {

static PlayerSetUpPort s_absent;
static PlayerSetUpPort* s_installed = &s_absent;

PlayerSetUpPort& PlayerSetUpPort::Installed() {
  return *s_installed;
}

void PlayerSetUpPort::Install(PlayerSetUpPort* a_port) {
  s_installed = a_port ? a_port : &s_absent;
}

}  // namespace qorv
