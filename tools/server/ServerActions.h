// The changes of the player that the client reports, one function or one line for each class of action.
#pragma once

#include "foundation/json/Json.h"

namespace qorv {

class GameServer;
class Player;

struct ServerActions {
  // Gives what goes to the client for this action, mostly nothing. Refuses what cheap checks show to be wrong.
  static Json Apply(GameServer& a_server, Player& a_player, const Json& a_action);
};

}  // namespace qorv
