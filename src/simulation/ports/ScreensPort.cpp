#include "simulation/ports/ScreensPort.h"

namespace qorv {

static ScreensPort* s_port = nullptr;

ScreensPort& ScreensPort::Installed() {
  static ScreensPort s_absent;
  return s_port ? *s_port : s_absent;
}

void ScreensPort::Install(ScreensPort* a_port) {
  s_port = a_port;
}

}  // namespace qorv
