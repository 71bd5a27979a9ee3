// Hands work from any thread to the main thread, which runs it in the inbox of the next frame, in order.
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

 private:
  friend class FrameLoop;
  static void RunPosted();
};

}  // namespace qorv
