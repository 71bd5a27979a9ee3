// Sends the results of battles that the server has not received yet. Called before the player's data is loaded, so that
// the data includes them. A message box informs the player about each result after the town was shown.
#pragma once

#include <string>

#include "engine/routines/Routine.h"
#include "foundation/Ref.h"

namespace qorv {

class BattleResultData;

struct UnsentBattles {
  static Routine SendCR(std::string a_player);
  // Waits until the town is shown, then informs the player. a_result: null if the server refused the battle.
  static Routine ShowResultCR(Ref<BattleResultData> a_result);
};

}  // namespace qorv
