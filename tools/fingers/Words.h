// What a player can be told to do, one line each: "press Menu/Arsenal".
#pragma once

#include <string>

namespace qorv {

class Life;

struct Words {
  // Says what came of it on the standard output.
  static void Do(Life& a_life, const std::string& a_line);
};

}  // namespace qorv
