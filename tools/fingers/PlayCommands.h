// The commands of the program, one per line, such as "press Menu/Arsenal".
#pragma once

#include <string>

namespace qorv {

class GameSession;

struct PlayCommands {
  // Runs the command and prints the result.
  static void Run(GameSession& a_session, const std::string& a_line);
};

}  // namespace qorv
