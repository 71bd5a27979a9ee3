// Exhausted citizens, which are stored in the player's record.
#pragma once

#include <vector>

#include "foundation/json/Json.h"
#include "server/GameServer.h"

namespace qorv {

struct Exhaustion {
  // Exhausts the citizens after a fight at a point with this kind of exhaustion. Returns the `ExhaustionResultData`.
  // a_end is the time at which the fight ended. The server may receive its result after the next reset.
  static Json Apply(GameServer& a_server, Player& a_player, int32_t a_kind, const Json& a_citizens,
                    const DateTime& a_end);
};

}  // namespace qorv
