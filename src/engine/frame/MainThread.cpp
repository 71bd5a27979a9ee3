#include "engine/frame/MainThread.h"

#include <mutex>
#include <stdexcept>
#include <thread>
#include <utility>
#include <vector>

#include "engine/frame/FrameLoop.h"
#include "foundation/logging/Guarded.h"

namespace qorv {

namespace {

struct Posted {
  std::mutex lock;
  std::vector<std::function<void()>> functions;
};

Posted& ThePosted() {
  static Posted& posted = *new Posted;
  return posted;
}

// First called by s_known below, during static initialisation, and therefore by the main thread.
std::thread::id MainThreadId() {
  static const std::thread::id id = std::this_thread::get_id();
  return id;
}
[[maybe_unused]] const std::thread::id s_known = MainThreadId();

}  // namespace

void MainThread::Post(std::function<void()> a_function) {
  std::lock_guard guard(ThePosted().lock);
  ThePosted().functions.push_back(std::move(a_function));
}

bool MainThread::IsCurrent() {
  return std::this_thread::get_id() == MainThreadId();
}

#ifdef __SANITIZE_ADDRESS__
void MainThread::AssertCurrent() {
  if (!IsCurrent()) throw std::logic_error("Must be called on the main thread.");
}
#endif

static std::vector<std::function<void()>> TakePosted() {
  std::lock_guard guard(ThePosted().lock);
  return std::exchange(ThePosted().functions, {});
}

void MainThread::RunPosted() {
  for (const std::function<void()>& function : TakePosted()) Guarded(nullptr, "a posted function", function);
}

void MainThread::DropPosted() {
  while (!TakePosted().empty()) {
  }
}

constexpr int c_afterTransfers = 50;
[[maybe_unused]] static const bool s_registered =
    FrameLoop::Register(FrameLoop::Phase::Inbox, &MainThread::RunPosted, c_afterTransfers);

}  // namespace qorv
