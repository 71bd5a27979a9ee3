// Which citizens are tired. Kept in the player's record, since the client reads it, but never writes it.
#pragma once

#include <vector>

#include "foundation/json/Json.h"
#include "server/GameServer.h"

namespace qorv {

struct Exhaustion {
  // After a fight at a point of this kind of exhaustion. Gives the `ExhaustionResultData`.
  static Json Tire(GameServer& a_server, Player& a_player, int32_t a_kind, const Json& a_citizens);
};

}  // namespace qorv
