// Fights of which the server has not heard leave before the player's data are loaded. Once his town is shown he is told
// what became of them.
#pragma once

#include <string>

#include "engine/routines/Routine.h"

namespace qorv {

struct LateNews {
  static Routine SendCR(std::string a_player);
};

}  // namespace qorv
