// The commands of the program, one per line, such as "press Menu/Arsenal".
#pragma once

#include <string>

namespace qorv {

class Life;

struct Words {
  // Runs the command and prints the result.
  static void Do(Life& a_life, const std::string& a_line);
};

}  // namespace qorv
