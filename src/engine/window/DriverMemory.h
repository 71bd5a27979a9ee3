// Avoids false reports of the leak check in builds with AddressSanitizer: the graphics driver keeps memory until the
// process ends, but is unloaded before. In other builds, this class does nothing.
#pragma once

namespace qorv {

// Memory that is allocated while an instance exists is ignored by the leak check.
class DriverMemory {
 public:
  DriverMemory();
  ~DriverMemory();
  DriverMemory(const DriverMemory&) = delete;
  DriverMemory& operator=(const DriverMemory&) = delete;

  // Must be called after the driver was loaded.
  static void KeepLoaded();
};

}  // namespace qorv
