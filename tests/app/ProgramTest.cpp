// Tests the program by running it with different options.
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <string>

#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "tests/app/ProgramFile.h"
#include "tests/support/Addr2line.h"

namespace qorv {

struct ProgramTest : testing::Test {
  struct Ending {
    int code;
    std::string output;
  };
  static std::string Command(const std::string& a_options) { return "'" + ProgramFile() + "' " + a_options + " 2>&1"; }
  static Ending Run(const std::string& a_options) { return Execute(Command(a_options)); }
  static Ending Execute(const std::string& a_command) {
    FILE* program = popen(a_command.c_str(), "r");
    Ending ending{0, ""};
    std::array<char, 256> part;
    while (size_t size = std::fread(part.data(), 1, part.size(), program)) ending.output.append(part.data(), size);
    ending.code = WEXITSTATUS(pclose(program));
    return ending;
  }
  static std::string Data() { return " --data " + Folders::Files() + "/program"; }
};

TEST_F(ProgramTest, PrintsOneLineForInvalidOption) {
  for (const char* options :
       {"--fast", "--frames", "--frames many", "--frames 0", "--size 100", "--screenshot a.png"}) {
    const Ending ending = Run(options);
    EXPECT_EQ(ending.code, 2) << options;
    EXPECT_EQ(std::ranges::count(ending.output, '\n'), 1) << ending.output;
  }
  EXPECT_EQ(Run("--help").code, 0);
}

// Runs the script in a folder that does not contain the build scripts.
TEST_F(ProgramTest, ScriptPrintsHelpWithoutBuilding) {
  const Ending ending = Execute("cd '" + Folders::Files() +
                                "' && cp \"$OLDPWD/run\" . && ln -s \"$OLDPWD/src\" . && ./run --headless --help 2>&1");
  EXPECT_EQ(ending.code, 0);
  EXPECT_EQ(ending.output, Run("--help").output);
}

TEST_F(ProgramTest, ContinuesIfNobodyReadsItsOutput) {
  const std::string program = Command("--headless --frames 5" + Data());
  EXPECT_EQ(Execute("((" + program + "; echo $? >&3) | true) 3>&1").output, "0\n");
}

TEST_F(ProgramTest, RunsFramesWithoutWindow) {
  const Ending ending = Run("--headless --frames 5 --screenshot none.png" + Data());
  EXPECT_EQ(ending.code, 0) << ending.output;
  EXPECT_TRUE(ending.output.starts_with("Nothing is drawn without a window: no screenshot.\n")) << ending.output;
}

// SIGHUP is sent if the player closes the terminal.
TEST_F(ProgramTest, RunsOnceAndEndsOnSignal) {
  for (const int signal : {SIGTERM, SIGHUP}) {
    const std::string data = Folders::Files() + "/program" + std::to_string(signal);
    const pid_t child = fork();
    if (child == 0) {
      const std::string program = ProgramFile();
      execl(program.c_str(), program.c_str(), "--headless", "--data", data.c_str(), nullptr);
      _exit(127);
    }
    // Wait until the program has started and created its lock file.
    while (!Files::Exists(data + "/files/InUse") && waitpid(child, nullptr, WNOHANG) == 0) usleep(10000);
    int status = 0;
    const Ending second = Run("--headless --frames 1 --data " + data);
    EXPECT_EQ(second.code, 1);
    EXPECT_EQ(std::ranges::count(second.output, '\n'), 1) << second.output;
    EXPECT_EQ(Run("--headless --frames 1 --data " + data + "/other").code, 0);
    do {
      kill(child, signal);
      usleep(50000);
    } while (waitpid(child, &status, WNOHANG) == 0);
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0) << status;
  }
}

TEST_F(ProgramTest, LogsCrashAndEndsByItsSignal) {
  const std::string data = Folders::Files() + "/crashed", log = data + "/files/Client.log";
  const pid_t child = fork();
  if (child == 0) {
    const std::string program = ProgramFile();
    execl(program.c_str(), program.c_str(), "--headless", "--data", data.c_str(), nullptr);
    _exit(127);
  }
  while (!Files::Exists(log) && waitpid(child, nullptr, WNOHANG) == 0) usleep(10000);
  kill(child, SIGABRT);
  int status = 0;
  waitpid(child, &status, 0);
  EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGABRT) << status;
  // In the dev build, the engine is a library.
  const std::string library = std::filesystem::path(ProgramFile()).replace_filename("libqorv_engine.so");
  const std::string functions = FunctionsIn(Files::Read(log), ProgramFile()) + FunctionsIn(Files::Read(log), library);
  EXPECT_NE(functions.find("OnSignal"), std::string::npos) << Files::Read(log);
}

TEST_F(ProgramTest, StartsWithConfiguredDownload) {
  const std::string content = Folders::Files() + "/content";
  std::filesystem::create_directory(content);
  std::filesystem::copy("content/data", content + "/data");
  std::string config = Files::Read(content + "/data/ClientConfig.xml");
  config.insert(config.find("</Configuration>"), "<BundleBaseURL>http://127.0.0.1:9/{0}</BundleBaseURL>");
  Files::Replace(content + "/data/ClientConfig.xml", config);
  Files::MakeFolders(content + "/scenes");
  Files::Replace(content + "/scenes/PatchingScene.scene", "[]");
  const Ending ending = Execute("LC_ALL=C " + Command("--headless --frames 1 --content '" + content + "'" + Data()));
  EXPECT_EQ(ending.code, 0) << ending.output;  // 1 if there is no such scene
}

TEST_F(ProgramTest, ReportsWhatItCannotShow) {
  for (const char* options : {
           "--headless --frames 1 --scene None",
           "--headless --frames 1 --content none",
           "--frames 1 --screenshot none/a.png",
       }) {
    // In some countries, another scene is shown first.
    EXPECT_EQ(Execute("LC_ALL=C " + Command(options + Data())).code, 1) << options;
  }
  const std::string withoutOpenGL = "SDL_VIDEODRIVER=dummy " + Command("--screenshot a.png --frames 1" + Data());
  EXPECT_EQ(Execute(withoutOpenGL).code, 1);
}

}  // namespace qorv
