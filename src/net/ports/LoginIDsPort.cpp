#include "net/ports/LoginIDsPort.h"

namespace qorv {

static LoginIDsPort* s_installed = nullptr;

LoginIDsPort& LoginIDsPort::Installed() {
  static LoginIDsPort absent;
  return s_installed ? *s_installed : absent;
}
void LoginIDsPort::Install(LoginIDsPort* a_port) {
  s_installed = a_port;
}

}  // namespace qorv
