// Notifies the player's missions and live events of something that has happened:
//
//   TellMissions({New<MissionWatchReplayData>()}, ToldTo::Both);
//
// The data (see MissionEvents.h) describe one occurrence together. Null entries are ignored. Without a player the call
// has no effect.
#pragma once

#include <initializer_list>

#include "simulation/economy/rules/EventData.h"

namespace qorv {

enum class ToldTo { Missions, LiveEvents, Both };

void TellMissions(std::initializer_list<Ref<ServerShared::EventData>> a_records, ToldTo a_whom);

// The data to pass after the player has received rewards.
Ref<ServerShared::EventData> TownOfPlayer();

}  // namespace qorv
