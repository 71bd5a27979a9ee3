// Writes the reason and the running functions to the DeviceLog if the program ends by a crash, such as a segmentation
// fault or an uncaught exception. The exit status stays the signal, and core dumps are still written.
#pragma once

namespace qorv {

class CrashLog {
 public:
  // Call it once, on the main thread. A stack overflow on another thread ends the program without a line in the log.
  static void Install();
};

}  // namespace qorv
