// A thread with a name, for work that would hold up the main thread: task processors and plug-in answers. The thread
// is made first and started later; whoever owns it ends its work and joins it. An error that leaves the work ends the
// program, so the work catches its own.
#pragma once

#include <functional>
#include <string>
#include <thread>

namespace qorv {

class Thread {
 public:
  Thread(std::string a_name, std::function<void()> a_work);
  ~Thread() { Join(); }
  Thread(const Thread&) = delete;
  Thread& operator=(const Thread&) = delete;

  void Start();  // once
  void Join();   // waits for the work to end; harmless when it never started
  const std::string& Name() const { return m_name; }

  static const std::string& CurrentName();  // empty on threads that are not made here

 private:
  std::string m_name;
  std::function<void()> m_work;
  std::thread m_thread;
};

}  // namespace qorv
