#include "assets/ports/StartupPort.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(ILoadingProgress) {}
QORV_DESCRIBE_INTERFACE(IPrivacyPolicyView) {}

static StartupPort* s_installed = nullptr;

StartupPort& StartupPort::Installed() {
  static StartupPort absent;
  return s_installed ? *s_installed : absent;
}
void StartupPort::Install(StartupPort* a_port) {
  s_installed = a_port;
}

}  // namespace qorv
