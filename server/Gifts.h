// Requests for tokens between members of a guild, and donations to them.
#pragma once

#include "server/GameServer.h"
#include "simulation/guild/GuildError.h"

namespace qorv {

struct Gifts {
  // Returns the open requests of a guild, each as serialized text. Also includes the viewer's expired requests until
  // his client has processed their donations.
  static Json Requests(GameServer& a_server, int64_t a_guild, const Player& a_viewer);
  // Adds donations to the requester's record that were not added yet. Must be called with the first response that lists
  // them, because his client adds them at the same time.
  static void Credit(GameServer& a_server, Player& a_asker);
  // When the requester's client loads his record, marks which donations are already included and which ones it must
  // add.
  static void MarkIncluded(GameServer& a_server, const Player& a_asker, Json& a_info);
  // Ends the player's requests. His client will not see them any more, so their donations are added when it loads the
  // record.
  static void Dismiss(GameServer& a_server, Player& a_asker);
  static void CreditDismissed(GameServer& a_server, Player& a_asker);
  static int32_t CountDonated(const Player& a_player);  // total number of tokens
  // Processes a list of donations. The results contain successful donations and errors by the ids of the requests.
  struct Outcome {
    Json done = Json::Object();
    Json refused = Json::Object();
  };
  static Outcome Donate(ServerCall& a_call, int64_t a_guild, const Json& a_list);

  static Json Error(GuildErrorCode a_code);  // in the client's format
};

}  // namespace qorv
