#include "net/ports/PatcherPort.h"

namespace qorv {

Routine PatcherPort::CheckClientVersion(std::function<void(VersionList)> a_onDone) {
  a_onDone({});
  co_return;
}

PatcherPort& PatcherPort::None() {
  static PatcherPort none;
  return none;
}

}  // namespace qorv
