// The log channel for the output of the console and its commands. The open console shows its messages.
#pragma once

#include <string_view>

#include "foundation/logging/Log.h"

namespace qorv {

struct CSR {
  static constexpr const char* SUBSYSTEM = "CSR";
  static LogSubSystem& SubSys();

  // Each call writes one message, which may have several lines.
  static void Status(std::string_view a_text) { log::Final(SubSys().Status() + a_text); }
  static void Error(std::string_view a_text) { log::Final(SubSys().Error() + a_text); }
};

}  // namespace qorv
