// Renews the daily missions when their day is over.
#pragma once

#include "server/GameServer.h"

namespace qorv {

struct DailyMissions {
  // Renews the missions of a past day if the reward of the first one is collected, because the second one can take
  // several days. The second one keeps its progress. Returns the DailyMissionGroupSyncResponse with which a client
  // does the same; null if nothing was renewed.
  static Json Renew(GameServer& a_server, Player& a_player);
};

}  // namespace qorv
