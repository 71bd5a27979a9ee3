/*
 * Creates the console's log channel on first use and shares it afterwards.
 */
#include "console/CSR.h"

namespace qorv {

LogSubSystem& CSR::SubSys() {
  static LogSubSystem& channel = LogSubSystem::Create(SUBSYSTEM, LogLevel::All);
  return channel;
}

}  // namespace qorv
