// Kills clients during purchases and checks the result. Started by `run` in the project's folder.
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <span>
#include <sstream>

#include "driver/game/Trace.h"
#include "foundation/files/Folders.h"
#include "tools/crash_test/CrashTest.h"
#include "tools/crash_test/PlayerAction.h"

#ifdef __SANITIZE_ADDRESS__
// The runtime of AddressSanitizer looks up this function by its name when the process starts, so
// it needs C linkage.
extern "C" const char* __asan_default_options() {
  return "intercept_tls_get_addr=0:detect_leaks=0";  // processes are killed, so there is no leak check
}
#endif

namespace qorv {
namespace {

constexpr const char* c_help =
    "Usage: crash_test FOLDER SEED KILLS [ACTION,...] [--at FILE | --damage FILE,... | --damage all]\n"
    "  FOLDER         for the data of clients and server; deleted first. The log is trace.log, the output of a client\n"
    "                 with a fault fault-N.err\n"
    "  SEED           of the random numbers\n"
    "  KILLS          how many clients to kill\n"
    "  ACTION         only kill during these actions (default: all)\n"
    "  --at FILE      kill the client while it writes a file whose name contains FILE\n"
    "  --damage FILE  damage these files of the client instead, each in several ways\n";

// An empty list gives no names, while two commas in a row give an empty name between them.
std::vector<std::string> Names(const std::string& a_list) {
  std::vector<std::string> names;
  std::istringstream list(a_list);
  for (std::string name; std::getline(list, name, ',');) names.push_back(name);
  return names;
}

// The name of the program is already removed, so the arguments start with the folder, the seed and
// the kills. The caller ensures that these three exist.
int Run(std::span<const char* const> a_arguments) {
  const std::string root = std::filesystem::absolute(a_arguments[0]);
  const int kills = std::atoi(a_arguments[2]);
  std::string actions;
  std::string at;
  std::string damaged;
  for (size_t i = 3; i < a_arguments.size(); ++i) {
    const std::string argument = a_arguments[i];
    // An option in last place has no value and is taken as the list of actions, so Parse throws
    // "unknown action --at". If several lists are given, the last one counts.
    const bool hasMore = i + 1 < a_arguments.size();
    if (argument == "--at" && hasMore) {
      at = a_arguments[++i];
    } else if (argument == "--damage" && hasMore) {
      damaged = a_arguments[++i];
    } else {
      actions = argument;
    }
  }

  // The folder must exist again before the log is opened in it, and the paths are set before the
  // test and its server are constructed.
  std::filesystem::remove_all(root);
  std::filesystem::create_directories(root);
  Folders::Set({.files = root + "/files",
                .cache = root + "/cache",
                .data = "content/data",
                .external = "",
                .application = root});
  Trace::Open(root + "/trace.log");
  CrashTest test(static_cast<uint32_t>(std::atol(a_arguments[1])), PlayerActions::Parse(actions));
  // `--at` takes precedence if both options are given. The number of kills has no effect on
  // `--damage`, which tries each way once per file.
  if (!at.empty()) {
    test.KillWhileWriting(at, kills);
  } else if (!damaged.empty()) {
    test.DamageFiles(damaged == "all" ? std::vector<std::string>() : Names(damaged));
  } else {
    test.Run(kills);
  }
  test.Report();
  // The exit code is 1 if the test found faults. Wrong usage and exceptions give 2 in main.
  return test.Faults() > 0 ? 1 : 0;
}

}  // namespace
}  // namespace qorv

int main(int a_count, char** a_arguments) {
  if (a_count < 4) {
    std::cerr << qorv::c_help;
    return 2;
  }
  try {
    return qorv::Run(std::span<const char* const>(a_arguments, static_cast<size_t>(a_count)).subspan(1));
  } catch (const std::exception& fault) {
    std::cerr << fault.what() << std::endl;
    return 2;
  }
}
