#include "simulation/ports/EventSyncPort.h"

namespace qorv {

static EventSyncPort s_absent;
static EventSyncPort* s_installed = &s_absent;

EventSyncPort& EventSyncPort::Installed() {
  return *s_installed;
}

void EventSyncPort::Install(EventSyncPort* a_port) {
  s_installed = a_port ? a_port : &s_absent;
}

}  // namespace qorv
