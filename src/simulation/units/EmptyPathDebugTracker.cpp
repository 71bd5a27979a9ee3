#include "simulation/units/EmptyPathDebugTracker.h"

#include "foundation/logging/Log.h"

namespace qorv {

LogSubSystem& LoggingOnlyTracker::SubSys = LogSubSystem::Create("LoggingOnlyTracker", LogLevel::All, LogLevel::Status);

EmptyPathDebugTracker& EmptyPathDebugTracker::Instance() {
  static EmptyPathDebugTracker tracker;
  return tracker;
}
LoggingOnlyTracker& LoggingOnlyTracker::Instance() {
  static LoggingOnlyTracker tracker;
  return tracker;
}

}  // namespace qorv
