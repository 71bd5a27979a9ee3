#include "localisation/ports/LocalePort.h"

namespace qorv {

static LocalePort s_absent;
static LocalePort* s_installed = &s_absent;

Event<> LocalePort::OnLocaleChanged;

LocalePort& LocalePort::Installed() {
  return *s_installed;
}

void LocalePort::Install(LocalePort* a_port) {
  s_installed = a_port ? a_port : &s_absent;
}

}  // namespace qorv
