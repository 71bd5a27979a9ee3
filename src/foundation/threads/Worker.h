// A thread that does one piece of work after another, in the order in which they came: writing files, unpacking
// pictures and sounds. Whoever owns it ends it.
#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <string>

#include "foundation/threads/Thread.h"

namespace qorv {

class Worker {
 public:
  // a_prepare runs first in the thread.
  explicit Worker(std::string a_name, std::function<void()> a_prepare = nullptr);
  ~Worker() {
    Drop();
    Finish();
  }

  void Add(std::function<void()> a_work);
  void Drop();    // what has not begun
  void Finish();  // does what is left, and ends

 private:
  void Run();
  std::function<void()> Next();

  std::mutex m_mutex;
  std::condition_variable m_changed;
  std::deque<std::function<void()>> m_work;  // an empty one ends the thread
  Thread m_thread;
};

}  // namespace qorv
