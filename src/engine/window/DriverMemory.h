// The graphics driver keeps some memory until the process ends, and unloads itself before. That misleads the leak check
// of the test build; in other builds there is nothing to do.
#pragma once

namespace qorv {

// While one of these lives, what is allocated is not checked.
class DriverMemory {
 public:
  DriverMemory();
  ~DriverMemory();
  DriverMemory(const DriverMemory&) = delete;
  DriverMemory& operator=(const DriverMemory&) = delete;

  // To be called once the driver is there.
  static void KeepLoaded();
};

}  // namespace qorv
