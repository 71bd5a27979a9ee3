// The graphics driver keeps a little memory until the process ends. While one of these lives, the leak check of the
// test build does not look at what is allocated.
#pragma once

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

namespace qorv {

class DriverMemory {
 public:
#ifdef __SANITIZE_ADDRESS__
  DriverMemory() {
    __lsan_disable();
  }
  ~DriverMemory() {
    __lsan_enable();
  }
#else
  DriverMemory() {}
#endif
  DriverMemory(const DriverMemory&) = delete;
  DriverMemory& operator=(const DriverMemory&) = delete;
};

}  // namespace qorv
