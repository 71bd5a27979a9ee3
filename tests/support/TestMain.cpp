#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <ctime>
#include <fstream>
#include <optional>
#include <string>
#include <vector>

#include "driver/TestFolders.h"
#include "tests/support/Syncs.h"

#ifdef __SANITIZE_ADDRESS__
// Options of the address sanitizer. The leak check fails on thread-local memory of libraries that are loaded at run
// time, such as graphics drivers.
// Freed memory is quarantined to detect later accesses. The default size of 256 MB makes tests a third slower.
constexpr const char* c_checks = "intercept_tls_get_addr=0:quarantine_size_mb=16";
extern "C" const char* __asan_default_options() {
  return c_checks;
}
// The leak check does not work in a debugger, and would let each test fail there.
extern "C" int __lsan_is_turned_off() {
  std::ifstream status("/proc/self/status");
  for (std::string line; std::getline(status, line);) {
    if (line.starts_with("TracerPid:")) return line != "TracerPid:\t0";
  }
  return 0;
}
#endif

// Tests need no protection against power failures, and syncing each file is slow on a busy disk.
static thread_local int s_syncs = 0;
int qorv::SyncsOfThisThread() {
  return s_syncs;
}
extern "C" int fsync(int) {
  ++s_syncs;
  return 0;
}
extern "C" int fdatasync(int) {
  return 0;
}

namespace qorv {
namespace {

// Lets each test begin at the same date and with the same random numbers. Events, daily goods and letters depend on
// both. $HOURS starts the clock that many hours later and changes the numbers. Child processes, such as the local
// server, inherit the settings.
void SetDay() {
  constexpr std::time_t c_start = 1772614800;  // 2026-03-04 09:00 UTC, a Wednesday
  const char* hours = std::getenv("HOURS");
  const std::time_t later = hours ? std::atoi(hours) : 0;
  ::setenv("QORV_CLOCK_AHEAD", std::to_string(c_start + 3600 * later - std::time(nullptr)).c_str(), 1);
  ::setenv("QORV_SEED", std::to_string(later).c_str(), 1);
}

// Singletons, routines and threads live as long as the process, so a test would affect the next one. Each process
// therefore runs one test only, and starts a child process for each test if there are several.
class OneTest : public testing::EmptyTestEventListener {
 public:
  explicit OneTest(std::vector<std::string> a_arguments) : m_arguments(std::move(a_arguments)) {}

  void OnTestProgramStart(const testing::UnitTest& a_all) override {
    if (a_all.test_to_run_count() > 1) std::exit(RunEach(a_all));
    m_folders.emplace();
  }
  void OnTestProgramEnd(const testing::UnitTest&) override { m_folders.reset(); }

 private:
  int RunEach(const testing::UnitTest& a_all) const {
    // The sharding was applied in this process.
    ::unsetenv("GTEST_TOTAL_SHARDS");
    ::unsetenv("GTEST_SHARD_INDEX");
    std::string failed;
    for (int i = 0; i < a_all.total_test_suite_count(); ++i) {
      const testing::TestSuite& suite = *a_all.GetTestSuite(i);
      for (int k = 0; k < suite.total_test_count(); ++k) {
        const testing::TestInfo& test = *suite.GetTestInfo(k);
        if (!test.should_run()) continue;
        const std::string name = fmt::format("{}.{}", suite.name(), test.name());
        fmt::print("{}\n", name);
        std::fflush(stdout);
        if (!Passes(name)) failed += "  " + name + "\n";
      }
    }
    fmt::print("{} tests, each in a process of its own. {}\n{}", a_all.test_to_run_count(),
               failed.empty() ? "All passed." : "Failed:", failed);
    return failed.empty() ? 0 : 1;
  }
  bool Passes(const std::string& a_name) const {
    std::vector<std::string> arguments = m_arguments;
    arguments.insert(arguments.end(), {"--gtest_brief=1", "--gtest_filter=" + a_name});
    std::vector<char*> pointers;
    for (std::string& argument : arguments) pointers.push_back(argument.data());
    pointers.push_back(nullptr);
    const pid_t child = ::fork();
    if (child == 0) {
      ::execv("/proc/self/exe", pointers.data());
      ::_exit(127);
    }
    int status = 0;
    return ::waitpid(child, &status, 0) == child && status == 0;
  }

  const std::vector<std::string> m_arguments;
  std::optional<TestFolders> m_folders;
};

}  // namespace
}  // namespace qorv

int main(int a_count, char** a_arguments) {
  qorv::SetDay();
  const std::vector<std::string> arguments(a_arguments, a_arguments + a_count);
#ifdef __SANITIZE_ADDRESS__
  ::setenv("ASAN_OPTIONS", c_checks, 0);  // for the local server, which inherits it
#endif
  testing::InitGoogleTest(&a_count, a_arguments);
  testing::UnitTest::GetInstance()->listeners().Append(new qorv::OneTest(arguments));
  return RUN_ALL_TESTS();
}
