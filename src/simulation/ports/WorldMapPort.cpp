#include "simulation/ports/WorldMapPort.h"

namespace qorv {

static WorldMapPort* s_port = nullptr;

WorldMapPort& WorldMapPort::Get() {
  static WorldMapPort s_absent;
  return s_port ? *s_port : s_absent;
}

void WorldMapPort::Install(WorldMapPort* a_port) {
  s_port = a_port;
}

}  // namespace qorv
