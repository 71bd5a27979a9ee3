/*
 * Crashes a forked child process in several ways and checks what it leaves behind: the signal that
 * ended it and a log that names the reason and the crashing function. The child opens the log,
 * installs the crash handler and crashes, while the parent waits for its end before it reads the
 * file at the path both know.
 */
#include "engine/device/CrashLog.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <ostream>
#include <stdexcept>
#include <thread>

#include "engine/device/DeviceLog.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "tests/support/Addr2line.h"

namespace qorv {
namespace {

using testing::HasSubstr;

// Volatile makes the compiler read the pointer at run time, so it cannot replace the write because
// it knows the value.
int* volatile s_null = nullptr;
volatile bool s_goesOn = true;

void UseNullPointer() {
  *s_null = 1;
}
void Recurse() {
  if (s_goesOn) Recurse();
  s_goesOn = false;  // prevents a tail call
}
void ThrowUncaught() {
  // An exception that leaves a thread's function calls std::terminate, which aborts. That is why
  // SIGABRT is expected here.
  std::thread([] { throw std::runtime_error("out of eggs"); }).join();
}

struct Crash {
  void (*crash)();
  const char* function;
  int signal;
  const char* reason;
  friend void PrintTo(const Crash& a_crash, std::ostream* a_out) { *a_out << a_crash.function; }
};
class CrashLogTest : public testing::TestWithParam<Crash> {};

TEST_P(CrashLogTest, WritesReasonAndFunctionAndKeepsSignal) {
  const auto [crash, function, signal, reason] = GetParam();
  const std::string path = Folders::Files() + "/Client.log";
  const pid_t child = ::fork();
  if (child == 0) {
    std::signal(SIGSEGV, SIG_DFL);  // the address sanitizer would end the process with an exit code
    DeviceLog::Open(path);
    CrashLog::Install();
    // If this returned, the child would end with code 0 and the parent's check for a signal would
    // fail.
    crash();
    ::_exit(0);
  }
  int status = 0;
  ASSERT_EQ(::waitpid(child, &status, 0), child);
  EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == signal) << status;
  const std::string log = Files::Read(path);
  EXPECT_THAT(log, HasSubstr(reason));
  EXPECT_THAT(OwnFunctionsIn(log), HasSubstr(function)) << log;
}

INSTANTIATE_TEST_SUITE_P(Crashes, CrashLogTest,
                         testing::Values(Crash{UseNullPointer, "UseNullPointer", SIGSEGV,
                                               "Crash: Segmentation fault\n"},
                                         Crash{Recurse, "Recurse", SIGSEGV, "Crash: Segmentation fault\n"},
                                         Crash{ThrowUncaught, "ThrowUncaught", SIGABRT, "exception: out of eggs\n"}),
                         [](const auto& a_case) { return a_case.param.function; });

}  // namespace
}  // namespace qorv
