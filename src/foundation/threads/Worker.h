// A thread that runs functions one after another in the order in which they were added: writing files, decoding
// pictures and sounds. The destructor discards functions that have not started.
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
  // a_prepare is called first, on the new thread.
  explicit Worker(std::string a_name, std::function<void()> a_prepare = nullptr);
  ~Worker() {
    DiscardPending();
    Finish();
  }

  void Add(std::function<void()> a_work);
  void DiscardPending();  // discards the functions that have not started
  void Finish();          // runs the remaining functions and ends the thread

 private:
  void Run();
  std::function<void()> Next();

  std::mutex m_mutex;
  std::condition_variable m_changed;
  std::deque<std::function<void()>> m_work;  // an empty function ends the thread
  Thread m_thread;
};

}  // namespace qorv
