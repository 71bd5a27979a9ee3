#include "simulation/ports/CameraPort.h"

namespace qorv {

static CameraPort s_absent;
static CameraPort* s_installed = &s_absent;

CameraPort& CameraPort::Installed() {
  return *s_installed;
}
void CameraPort::Install(CameraPort* a_port) {
  s_installed = a_port ? a_port : &s_absent;
}

}  // namespace qorv
