// Passes work from any thread to the main thread, which runs it in order during the inbox step of the next frame. When
// the program quits, posted work also runs before each OnQuit hook and after the last one, so that results of worker
// threads which a hook has waited for are not lost.
#pragma once

#include <functional>

namespace qorv {

class MainThread {
 public:
  static void Post(std::function<void()> a_function);
  static bool IsCurrent();
  // Throws if called from any other thread. Only in builds with AddressSanitizer.
#ifdef __SANITIZE_ADDRESS__
  static void AssertCurrent();
#else
  static void AssertCurrent() {}
#endif

  // RunPosted is called once per frame and around the OnQuit hooks, DropPosted at the end of the program.
  static void RunPosted();
  static void DropPosted();
};

}  // namespace qorv
