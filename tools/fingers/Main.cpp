// Plays the whole game without a window, by commands from the standard input. Started by tools/fingers/play. When all
// commands before a line "== NUMBER" are done, writes the number to FOLDER/done.
#include <cstdio>
#include <filesystem>
#include <iostream>

#include "console/CSR.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/logging/Logger.h"
#include "foundation/types/Types.h"
#include "tools/fingers/DisplayPrinter.h"
#include "tools/fingers/GameSession.h"
#include "tools/fingers/PlayCommands.h"

namespace qorv {
namespace {

struct WarningPrinter final : log::Reactor {
  WarningPrinter() : Reactor("PlayClient", LogLevel::Warning) {
    AddFilter(CSR::SUBSYSTEM, LogLevel::Status);  // also the output of console commands
  }

 protected:
  void Write(const log::LevelSetting&, const LogSubSystem&, const log::Record& a_record) override {
    std::printf("LOG %s\n", a_record.GetString().c_str());
  }
  bool OnActivate() override { return true; }
  bool OnDeactivate() override { return true; }
  bool IsSupported() const override { return true; }
};

void RunCommands(GameSession& a_session) {
  constexpr std::string_view c_mark = "== ";
  for (std::string line; std::getline(std::cin, line) && line != "quit";) {
    if (line.starts_with(c_mark)) {
      std::fflush(stdout);
      Files::Replace(Folders::Application() + "/done", line.substr(c_mark.size()));
      continue;
    }
    std::printf("> %s\n", line.c_str());
    try {
      PlayCommands::Run(a_session, line);
      a_session.SyncClocks();
    } catch (const std::exception& error) {
      std::printf("EXCEPTION %s\n", error.what());
    }
  }
}

int Play(const std::string& a_folder, const std::string& a_player, const std::string& a_content,
         const std::string& a_host) {
  Folders::Set({.files = a_folder + "/files",
                .cache = a_folder + "/cache",
                .data = "content/data",
                .external = "",
                .application = a_folder});
  Types::DescribeAll();
  DisplayPrinter::OpenDisplay();
  const Ref<WarningPrinter> warnings = New<WarningPrinter>();
  Logger::InstallReactor(warnings);
  GameSession session(a_player, a_content, a_host);
  session.Start();
  RunCommands(session);
  return 0;
}

}  // namespace
}  // namespace qorv

constexpr const char* c_help =
    "Usage: play_client FOLDER PLAYER [CONTENT [HOST]]\n"
    "  FOLDER   data of the session; an existing session is continued\n"
    "  PLAYER   record in content/players for a new player\n"
    "  CONTENT  content folder of the server (default: content)\n"
    "  HOST     folder of a running session whose server is used\n";

int main(int a_count, char** a_arguments) {
  if (a_count < 3) {
    std::fputs(c_help, stderr);
    return 2;
  }
  return qorv::Play(std::filesystem::absolute(a_arguments[1]), a_arguments[2], a_count > 3 ? a_arguments[3] : "content",
                    a_count > 4 ? std::filesystem::absolute(a_arguments[4]).string() : "");
}
