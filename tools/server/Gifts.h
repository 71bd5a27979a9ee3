// Members of a guild ask each other for tokens of a unit or tower, and give them.
#pragma once

#include "server/GameServer.h"

namespace qorv {

struct Gifts {
  // The open requests of a guild, each as a text that holds its record.
  static Json Requests(GameServer& a_server, int64_t a_guild);
  // Gives what the caller has listed. Answers by the ids of the requests: the gifts, and why others were refused.
  struct Outcome {
    Json done = Json::Object();
    Json refused = Json::Object();
  };
  static Outcome Give(ServerCall& a_call, int64_t a_guild, const Json& a_list);

  // As clients read the errors of guilds. The numbers are those of `GuildErrorCode`.
  static Json Error(int32_t a_code);
};

}  // namespace qorv
