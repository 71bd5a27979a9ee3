// Members of a guild ask each other for tokens of a unit or tower, and give them.
#pragma once

#include "server/GameServer.h"
#include "simulation/guild/GuildError.h"

namespace qorv {

struct Gifts {
  // The open requests of a guild, each as a text that holds its record. Whoever looks sees his own ended ones, too,
  // until his client has loaded what they brought.
  static Json Requests(GameServer& a_server, int64_t a_guild, const Player& a_viewer);
  // What was given to him and is on no account yet. His client adds what it sees for the first time, so he gets it with
  // the first answer that lists it.
  static void Credit(GameServer& a_server, Player& a_asker);
  // Lets a client that loads the player know what is on his account already, and what it has to add.
  static void ShowSeen(GameServer& a_server, const Player& a_asker, Json& a_info);
  // Ends his requests. No client hears of them any more, so what they brought is there when he is loaded next.
  static void Dismiss(GameServer& a_server, Player& a_asker);
  static void CreditDismissed(GameServer& a_server, Player& a_asker);
  static int32_t GivenBy(Player& a_player);  // in all
  // Gives what the caller has listed. Answers by the ids of the requests: the gifts, and why others were refused.
  struct Outcome {
    Json done = Json::Object();
    Json refused = Json::Object();
  };
  static Outcome Give(ServerCall& a_call, int64_t a_guild, const Json& a_list);

  static Json Error(GuildErrorCode a_code);  // as clients read it
};

}  // namespace qorv
