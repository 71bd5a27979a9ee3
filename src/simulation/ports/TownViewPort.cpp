#include "simulation/ports/TownViewPort.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(TownMode) {
  QORV_MEMBERS(TownMode, Home, SupplyRun, PvP, Friend, GuildMate);
}

static TownViewPort* s_port = nullptr;

TownViewPort& TownViewPort::Get() {
  static TownViewPort s_absent;
  return s_port ? *s_port : s_absent;
}
TownViewPort* TownViewPort::Installed() {
  return s_port;
}
void TownViewPort::Install(TownViewPort* a_port) {
  s_port = a_port;
}

}  // namespace qorv
