#include "simulation/ports/LocalBattlePort.h"

namespace qorv {

static LocalBattlePort* s_port = nullptr;

LocalBattlePort* LocalBattlePort::Installed() {
  return s_port;
}
void LocalBattlePort::Install(LocalBattlePort* a_port) {
  s_port = a_port;
}

}  // namespace qorv
