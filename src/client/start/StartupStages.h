// The nine stages of the start-up. Two chains run in parallel: one loads the manifests and the environment, the other
// signs in the player and loads the player's data.
#pragma once

#include <string>

#include "client/start/StageFlowMachine.h"

namespace qorv {

class PlayerData;

struct StartupStages {
  // Creates all stages with their dependencies.
  static StageFlowMachine::Stages Make();

  // Returns null if the text contains no player. Throws if the text is invalid. Leaves out removed units and towers.
  static Ref<PlayerData> DecodePlayerData(const std::string& a_json);
  // Sends all future changes of the player's army to the server.
  static void SendArmyChanges(PlayerData& a_player);
};

}  // namespace qorv
