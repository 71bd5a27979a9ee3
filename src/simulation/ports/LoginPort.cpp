#include "simulation/ports/LoginPort.h"

namespace qorv {

static LoginPort* s_port = nullptr;

LoginPort& LoginPort::Installed() {
  static LoginPort s_absent;
  return s_port ? *s_port : s_absent;
}

void LoginPort::Install(LoginPort* a_port) {
  s_port = a_port;
}

}  // namespace qorv
