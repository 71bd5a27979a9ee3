// The nine stages from a running scene to a player whose data is there. Two chains run side by side: manifests and
// environment, and the player's sign-in with what this device and the server know of him.
#pragma once

#include <string>

#include "client/start/StageFlowMachine.h"

namespace qorv {

class PlayerData;

struct StartupStages {
  // Wired to each other.
  static StageFlowMachine::Stages Make();

  // None for a text without a player; throws for one that cannot be read.
  static Ref<PlayerData> DecodePlayerData(const std::string& a_json);
  // From now on the server hears of each change of the army.
  static void SendArmyChanges(PlayerData& a_player);
};

}  // namespace qorv
