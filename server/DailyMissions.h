// Renews the daily missions when their day is over.
#pragma once

#include "server/GameServer.h"

namespace qorv {

struct DailyMissions {
  // Renews the missions of a past day if the reward of the first one is collected, and no crate is waiting to be
  // collected. The mission of a region keeps its progress, because it can take several days. Returns a
  // DailyMissionGroupSyncResponse with the new state, or null if nothing was renewed.
  static Json Renew(GameServer& a_server, Player& a_player);
};

}  // namespace qorv
