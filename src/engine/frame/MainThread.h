// Hands work from any thread to the main thread, which runs it in the inbox of the next frame, in order. When the
// program quits, it is run between the OnQuit hooks, so that those who wait for their workers get back what was done.
#pragma once

#include <functional>

namespace qorv {

class MainThread {
 public:
  static void Post(std::function<void()> a_function);
  static bool Is();
  // Stands where only the main thread may come; any other one gets an error in test builds.
#ifdef __SANITIZE_ADDRESS__
  static void Guard();
#else
  static void Guard() {}
#endif

  // For the frame loop.
  static void RunPosted();
  static void DropPosted();
};

}  // namespace qorv
