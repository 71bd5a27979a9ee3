// A client's process, from its start to its sudden end.
#pragma once

#include <sys/types.h>

#include <chrono>
#include <cstdint>
#include <string>

#include "Deed.h"
#include "Verdict.h"

namespace qorv {

class Client {
 public:
  // What it writes goes to the file.
  Client(Deed a_deed, uint32_t a_seed, const std::string& a_log, bool a_savesAlways = false);
  ~Client() { Kill(); }
  Client(const Client&) = delete;
  Client& operator=(const Client&) = delete;

  bool IsAlive();
  void Kill();
  // Until it has cleared up what the last one left. Gives what is wrong.
  std::string Settle();
  // Until nothing but the deed is left; false when it cannot be done.
  bool Prepare();
  void Act();

  Verdict::Counts Counts() const;
  double Seconds() const;  // since its start

 private:
  using Time = std::chrono::steady_clock;

  const Time::time_point m_start = Time::now();
  pid_t m_process = 0;
};

}  // namespace qorv
