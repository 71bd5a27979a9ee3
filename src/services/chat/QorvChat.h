// The chat of the game: messages of players and of the game, and the notes that attackers leave.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/events/Event.h"

namespace qorv {

class TowerDataTemplate;
class UnitTemplate;

struct QorvChat {
  static Event<> OnDirectMessagesUpdated;

  // The note that came with that attack; empty without one. a_isPreGenerated: it is the number of a message of the
  // game.
  static std::string GetPVPMessage(const std::string& a_battleGuid, bool& a_isPreGenerated);
  static void UpdateDirectMessages();
  static void SendPVPMessage(int32_t a_messageID, const std::string& a_playerID, const std::string& a_battleID);
  static void SendPVPMessage(const std::string& a_message, const std::string& a_playerID,
                             const std::string& a_battleID);
  static void SendLevelUpMessage();
  static void SendGainedNewCitizenMessage(const UnitTemplate& a_unit);
  static void SendGainedNewTowerMessage(const TowerDataTemplate& a_tower);
  static bool ShouldCheckForChatAvailability();
  static void Shutdown();
};

}  // namespace qorv
