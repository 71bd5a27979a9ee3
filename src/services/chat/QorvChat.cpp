#include "services/chat/QorvChat.h"

namespace qorv {

Event<> QorvChat::OnDirectMessagesUpdated;

std::string QorvChat::GetPVPMessage(const std::string& /*a_battleGuid*/, bool& a_isPreGenerated) {
  a_isPreGenerated = false;
  return {};
}

void QorvChat::UpdateDirectMessages() {
  OnDirectMessagesUpdated.Raise();
}

void QorvChat::SendPVPMessage(int32_t /*a_messageID*/, const std::string& /*a_playerID*/,
                              const std::string& /*a_battleID*/) {}

void QorvChat::SendPVPMessage(const std::string& /*a_message*/, const std::string& /*a_playerID*/,
                              const std::string& /*a_battleID*/) {}

void QorvChat::SendLevelUpMessage() {}

void QorvChat::SendGainedNewCitizenMessage(const UnitTemplate& /*a_unit*/) {}

void QorvChat::SendGainedNewTowerMessage(const TowerDataTemplate& /*a_tower*/) {}

bool QorvChat::ShouldCheckForChatAvailability() {
  return false;
}

void QorvChat::Shutdown() {}

}  // namespace qorv
