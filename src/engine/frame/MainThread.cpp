#include "engine/frame/MainThread.h"

#include <mutex>
#include <thread>
#include <vector>

#include "engine/frame/Guarded.h"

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

const std::thread::id s_mainThread = std::this_thread::get_id();  // libraries are loaded by the main thread

}  // namespace

void MainThread::Post(std::function<void()> a_function) {
  std::lock_guard guard(The().lock);
  The().functions.push_back(std::move(a_function));
}

bool MainThread::Is() { return std::this_thread::get_id() == s_mainThread; }

void MainThread::RunPosted() {
  std::vector<std::function<void()>> functions;
  {
    std::lock_guard guard(The().lock);
    functions.swap(The().functions);
  }
  for (const std::function<void()>& function : functions) Guarded(nullptr, "a posted function", function);
}

}  // namespace qorv
