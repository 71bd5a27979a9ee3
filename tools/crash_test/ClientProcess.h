// A process of the client, which is killed by the test.
#pragma once

#include <sys/types.h>

#include <chrono>
#include <cstdint>
#include <string>

#include "tools/crash_test/PaymentCheck.h"
#include "tools/crash_test/PlayerAction.h"

namespace qorv {

class ClientProcess {
 public:
  // Writes the output of the process to `a_log`.
  ClientProcess(PlayerAction a_action, uint32_t a_seed, const std::string& a_log, bool a_savesAlways = false);
  ~ClientProcess() { Kill(); }
  ClientProcess(const ClientProcess&) = delete;
  ClientProcess& operator=(const ClientProcess&) = delete;

  bool IsAlive();
  void Kill();
  // Waits until the client has completed everything left over from the previous one. Returns a description of what is
  // wrong.
  std::string Settle();
  // Waits until the client has prepared its action. Returns false if the action is not possible.
  bool Prepare();
  void Act();

  PaymentCheck::Counts Counts() const;
  double Seconds() const;  // since the start of the process

 private:
  using Time = std::chrono::steady_clock;

  const Time::time_point m_start = Time::now();
  pid_t m_process = 0;
};

}  // namespace qorv
