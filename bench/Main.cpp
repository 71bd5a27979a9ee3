// Runs each benchmark in its own process, as the tests do, so that none is affected by state that another one left
// behind. Fails if any benchmark fails.
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

#include "driver/TestFolders.h"
#include "driver/TestManagers.h"
#include "engine/content/Content.h"

namespace qorv {
namespace {

// Prints the results of all processes as one table.
class Table final : public benchmark::ConsoleReporter {
 public:
  Table(size_t a_nameWidth, bool a_isFirst)
      : ConsoleReporter(isatty(STDOUT_FILENO) ? OO_Color : OO_None), m_nameWidth(a_nameWidth), m_isFirst(a_isFirst) {}

  bool ReportContext(const Context& a_context) override {
    if (m_isFirst) ConsoleReporter::ReportContext(a_context);
    name_field_width_ = m_nameWidth;
    printed_header_ = !m_isFirst;
    return true;
  }
  void ReportRuns(const std::vector<Run>& a_runs) override {
    hasFailed |= std::ranges::any_of(a_runs, &Run::error_occurred);
    ConsoleReporter::ReportRuns(a_runs);
  }

  bool hasFailed = false;

 private:
  const size_t m_nameWidth;
  const bool m_isFirst;
};

void SetOption(std::string a_option) {
  char* arguments[] = {nullptr, a_option.data(), nullptr};
  int count = 2;
  benchmark::Initialize(&count, arguments);
}

std::vector<std::string> ChosenNames() {
  std::stringstream lines;
  benchmark::ConsoleReporter reporter;
  reporter.SetOutputStream(&lines);
  SetOption("--benchmark_list_tests=true");
  benchmark::RunSpecifiedBenchmarks(&reporter);
  SetOption("--benchmark_list_tests=false");
  std::vector<std::string> names;
  for (std::string name; std::getline(lines, name);) names.push_back(name);
  return names;
}

bool Run(const std::string& a_name, size_t a_nameWidth, bool a_isFirst) {
  const TestFolders folders;
  Content::SetFolder(Folders::Files() + "/no-content");  // benchmarks of the shipped content set their own folder
  CreateEmptyManagers();
  Table table(a_nameWidth, a_isFirst);
  benchmark::RunSpecifiedBenchmarks(&table, "^" + a_name + "$");
  return !table.hasFailed;
}

int RunProgram(int a_count, char** a_arguments) {
  const auto has = [&](std::string_view a_option) {
    return std::any_of(a_arguments, a_arguments + a_count,
                       [&](std::string_view a_argument) { return a_argument.starts_with(a_option); });
  };
  const bool lists = has("--benchmark_list_tests");
  if (has("--benchmark_out") || has("--benchmark_format")) {
    fmt::print(stderr, "--benchmark_out and --benchmark_format are not supported\n");
    return 1;
  }
  benchmark::Initialize(&a_count, a_arguments);
  if (benchmark::ReportUnrecognizedArguments(a_count, a_arguments)) return 1;

  const std::vector<std::string> names = ChosenNames();
  if (lists) {
    for (const std::string& name : names) fmt::print("{}\n", name);
    return 0;
  }
  size_t width = 0;
  for (const std::string& name : names) width = std::max(width, name.size());
  if (names.size() == 1) return Run(names[0], width, true) ? 0 : 1;  // no child process: easier to debug
  bool allWork = !names.empty();
  for (const std::string& name : names) {
    const pid_t child = fork();
    if (child == 0) return Run(name, width, &name == &names.front()) ? 0 : 1;
    int status = 1;
    if (child > 0) waitpid(child, &status, 0);
    if (status != 0) fmt::print(stderr, "{} failed\n", name);
    allWork &= status == 0;
  }
  return allWork ? 0 : 1;
}

}  // namespace
}  // namespace qorv

int main(int a_count, char** a_arguments) {
  return qorv::RunProgram(a_count, a_arguments);
}
