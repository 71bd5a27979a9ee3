// Tells the player's missions and live events that something has happened, on the client and on the server:
//
//   TellMissions({New<MissionWatchReplayData>()}, ToldTo::Both);
//
// The records (MissionEvents.h) describe one happening together; those that are none are left out. Without a player
// nobody hears of it.
#pragma once

#include <initializer_list>

#include "simulation/economy/rules/EventData.h"

namespace qorv {

enum class ToldTo { Missions, LiveEvents, Both };

void TellMissions(std::initializer_list<Ref<ServerShared::EventData>> a_records, ToldTo a_whom);

// The player's town, which goes with whatever rewards have brought.
Ref<ServerShared::EventData> TownOfPlayer();

}  // namespace qorv
