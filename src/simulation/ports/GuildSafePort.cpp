#include "simulation/ports/GuildSafePort.h"

namespace qorv {

static GuildSafePort* s_port = nullptr;

GuildSafePort* GuildSafePort::Installed() {
  return s_port;
}
void GuildSafePort::Install(GuildSafePort* a_port) {
  s_port = a_port;
}

}  // namespace qorv
