#include "engine/frame/MainThread.h"

#include <mutex>
#include <stdexcept>
#include <thread>
#include <vector>

#include "foundation/logging/Guarded.h"

namespace qorv {

namespace {

struct Posted {
  std::mutex lock;
  std::vector<std::function<void()>> functions;
};

Posted& The() {
  static Posted& posted = *new Posted;
  return posted;
}

// Asked for first while the libraries are loaded, by the main thread.
std::thread::id MainThreadId() {
  static const std::thread::id id = std::this_thread::get_id();
  return id;
}
[[maybe_unused]] const std::thread::id s_known = MainThreadId();

}  // namespace

void MainThread::Post(std::function<void()> a_function) {
  std::lock_guard guard(The().lock);
  The().functions.push_back(std::move(a_function));
}

bool MainThread::Is() {
  return std::this_thread::get_id() == MainThreadId();
}

#ifdef __SANITIZE_ADDRESS__
void MainThread::Guard() {
  if (!Is()) throw std::logic_error("Only the main thread may do this.");
}
#endif

void MainThread::RunPosted() {
  std::vector<std::function<void()>> functions;
  {
    std::lock_guard guard(The().lock);
    functions.swap(The().functions);
  }
  for (const std::function<void()>& function : functions) Guarded(nullptr, "a posted function", function);
}

}  // namespace qorv
