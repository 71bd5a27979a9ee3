#include "simulation/ports/CombatHudPort.h"

namespace qorv {

namespace {
CombatHudPort* s_installed = nullptr;
}

CombatHudPort* CombatHudPort::Installed() {
  return s_installed;
}

void CombatHudPort::Install(CombatHudPort* a_port) {
  s_installed = a_port;
}

}  // namespace qorv
