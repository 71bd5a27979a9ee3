// A named thread. It does not run until Start(). The owner must make the work end; the destructor waits for that. An
// exception that leaves the work ends the program, so the work must catch its own.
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

  void Start();  // must be called at most once
  void Join();   // waits for the work to end; returns at once if the thread was never started
  const std::string& Name() const { return m_name; }

  static const std::string& CurrentName();  // empty on threads that were not created by this class

 private:
  std::string m_name;
  std::function<void()> m_work;
  std::thread m_thread;
};

}  // namespace qorv
