#include "simulation/ports/CombatHudPort.h"

namespace qorv {

static CombatHudPort s_absent;
static CombatHudPort* s_installed = &s_absent;

bool CombatHudPort::IsInstalled() {
  return s_installed != &s_absent;
}
CombatHudPort& CombatHudPort::Installed() {
  return *s_installed;
}
void CombatHudPort::Install(CombatHudPort* a_port) {
  s_installed = a_port ? a_port : &s_absent;
}

}  // namespace qorv
