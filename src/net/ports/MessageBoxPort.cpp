#include "net/ports/MessageBoxPort.h"

namespace qorv {

static MessageBoxPort* s_installed = nullptr;

MessageBoxPort& MessageBoxPort::Installed() {
  static MessageBoxPort absent;
  return s_installed ? *s_installed : absent;
}
bool MessageBoxPort::HasInstalled() {
  return s_installed != nullptr;
}
void MessageBoxPort::Install(MessageBoxPort* a_port) {
  s_installed = a_port;
}

}  // namespace qorv
