#include "platform/ports/LocalizedTextPort.h"

namespace qorv {

static LocalizedTextPort* s_port = nullptr;

LocalizedTextPort* LocalizedTextPort::Get() {
  return s_port;
}
void LocalizedTextPort::Install(LocalizedTextPort* a_port) {
  s_port = a_port;
}

}  // namespace qorv
