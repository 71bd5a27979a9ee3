/*
 * Forwards lookups to one installed function; installing another replaces it, and installing null
 * makes all settings missing again.
 */
#include "platform/ports/SettingsPort.h"

namespace qorv {

static SettingsPort::Reader s_reader = nullptr;

std::string SettingsPort::Item(const std::string& a_key) {
  return s_reader ? s_reader(a_key) : "";
}
void SettingsPort::Install(Reader a_reader) {
  s_reader = a_reader;
}

}  // namespace qorv
