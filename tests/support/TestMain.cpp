#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <optional>
#include <string>
#include <vector>

#include "support/TestFolders.h"

#ifdef __SANITIZE_ADDRESS__
// Options of the address sanitizer. The leak check fails on thread-local memory of libraries that are loaded at run
// time, such as graphics drivers.
// Freed memory is quarantined to detect later accesses. The default size of 256 MB makes tests a third slower.
constexpr const char* c_checks = "intercept_tls_get_addr=0:quarantine_size_mb=16";
extern "C" const char* __asan_default_options() {
  return c_checks;
}
#endif

// Tests need no protection against power failures, and syncing each file is slow on a busy disk.
extern "C" int fsync(int) {
  return 0;
}
extern "C" int fdatasync(int) {
  return 0;
}

namespace qorv {
namespace {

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
    ::unsetenv("GTEST_TOTAL_SHARDS");  // the sharding was applied in this process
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
  const std::vector<std::string> arguments(a_arguments, a_arguments + a_count);
#ifdef __SANITIZE_ADDRESS__
  ::setenv("ASAN_OPTIONS", c_checks, 0);  // for the local server, which inherits it
#endif
  testing::InitGoogleTest(&a_count, a_arguments);
  testing::UnitTest::GetInstance()->listeners().Append(new qorv::OneTest(arguments));
  return RUN_ALL_TESTS();
}
