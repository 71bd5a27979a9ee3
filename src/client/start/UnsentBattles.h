// Sends the results of battles that the server has not received yet. Called before the player's data is loaded, so that
// the data includes them. A message box informs the player about each result after the town was shown.
#pragma once

#include <string>

#include "engine/routines/Routine.h"

namespace qorv {

struct UnsentBattles {
  static Routine SendCR(std::string a_player);
};

}  // namespace qorv
