// What the player did before the program ended, and the server has not heard of: it leaves before his data are loaded.
// He is told what became of his fights.
#pragma once

#include <string>

#include "engine/routines/Routine.h"

namespace qorv {

struct LateNews {
  static Routine SendCR(std::string a_player);
};

}  // namespace qorv
