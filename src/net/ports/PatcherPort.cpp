#include "net/ports/PatcherPort.h"

namespace qorv {

static PatcherPort* s_installed = nullptr;

Routine PatcherPort::CheckClientVersion(std::function<void(VersionList)> a_onDone) {
  a_onDone({});
  co_return;
}

PatcherPort& PatcherPort::Installed() {
  static PatcherPort absent;
  return s_installed ? *s_installed : absent;
}
void PatcherPort::Install(PatcherPort* a_port) {
  s_installed = a_port;
}

}  // namespace qorv
