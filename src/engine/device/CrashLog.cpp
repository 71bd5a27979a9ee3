#include "engine/device/CrashLog.h"

#include <array>
#include <csignal>
#include <cstring>
#include <exception>

#include "engine/device/DeviceLog.h"
#include "foundation/Backtrace.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"

namespace qorv {

namespace {

std::array<struct sigaction, NSIG> s_formerActions;
std::terminate_handler s_formerTerminate = nullptr;

// Must not allocate memory or wait for a lock, since the interrupted function may hold the lock.
void OnSignal(int a_signal, siginfo_t* a_info, void*) {
  // Written first, because reading a damaged stack can end the program.
  DeviceLog::WriteCrash(::sigdescr_np(a_signal));
  std::array<char, 900> calls;
  DeviceLog::WriteCrash({calls.data(), Backtrace(40).Write(calls)});
  // The former action ends the program by this signal, or is the report of a sanitizer. A fault occurs again as soon as
  // this function returns. A signal that was sent, such as that of abort(), has a code of at most 0 and must be sent
  // again.
  ::sigaction(a_signal, &s_formerActions[static_cast<size_t>(a_signal)], nullptr);
  if (a_info->si_code <= 0) ::raise(a_signal);
}

// Called before SIGABRT is raised.
void OnTerminate() {
  try {
    if (std::current_exception()) throw;
  } catch (const std::exception& error) {
    DeviceLog::WriteCrash("Uncaught exception: " + LogText(error));
  } catch (...) {
    DeviceLog::WriteCrash("Uncaught exception of an unknown type");
  }
  s_formerTerminate();
}

}  // namespace

void CrashLog::Install() {
  // Initialize what OnSignal uses.
  Clock::Utc();
  Backtrace(1).ToText();

  // After a stack overflow, OnSignal needs another stack. The address sanitizer has already set one.
  stack_t stack{};
  if (::sigaltstack(nullptr, &stack) == 0 && (stack.ss_flags & SS_DISABLE)) {
    alignas(16) static std::array<char, 1 << 16> s_stack;
    stack = {.ss_sp = s_stack.data(), .ss_flags = 0, .ss_size = s_stack.size()};
    ::sigaltstack(&stack, nullptr);
  }
  struct sigaction action = {};
  action.sa_sigaction = &OnSignal;
  action.sa_flags = SA_SIGINFO | SA_ONSTACK;
  for (const int signal : {SIGABRT, SIGBUS, SIGFPE, SIGILL, SIGSEGV}) {
    ::sigaction(signal, &action, &s_formerActions[static_cast<size_t>(signal)]);
  }
  s_formerTerminate = std::set_terminate(&OnTerminate);
}

}  // namespace qorv
