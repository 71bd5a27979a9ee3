// The default path debug trackers, which are shared by all units. EmptyPathDebugTracker ignores everything.
// LoggingOnlyTracker does the same, but marks the unit as tracked.
#pragma once

#include "simulation/units/IPathDebugTracker.h"

namespace qorv {

class LogSubSystem;

class EmptyPathDebugTracker : public IPathDebugTracker {
 public:
  static EmptyPathDebugTracker& Instance();
};

class LoggingOnlyTracker final : public EmptyPathDebugTracker {
 public:
  static LogSubSystem& SubSys;
  static LoggingOnlyTracker& Instance();
};

}  // namespace qorv
