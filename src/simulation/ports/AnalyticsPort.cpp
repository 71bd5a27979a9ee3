#include "simulation/ports/AnalyticsPort.h"

namespace qorv {

static AnalyticsPort* s_port = nullptr;

AnalyticsPort& AnalyticsPort::Installed() {
  static AnalyticsPort none;
  return s_port ? *s_port : none;
}
bool AnalyticsPort::IsInstalled() {
  return s_port;
}
void AnalyticsPort::Install(AnalyticsPort* a_port) {
  s_port = a_port;
}

}  // namespace qorv
