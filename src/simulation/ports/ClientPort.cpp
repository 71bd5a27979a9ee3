#include "simulation/ports/ClientPort.h"

namespace qorv {

static ClientPort* s_port = nullptr;

ClientPort* ClientPort::Installed() {
  return s_port;
}
void ClientPort::Install(ClientPort* a_port) {
  s_port = a_port;
}

}  // namespace qorv
