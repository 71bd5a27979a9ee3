#include "services/chat/QorvChat.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "services/friends/PlayerHandle.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

QORV_DESCRIBE_ENUM(QorvChat::GameEventType) {
  QORV_MEMBERS(QorvChat::GameEventType, Generic, GainedToken, TownLevelUp, Promotion);
}
QORV_DESCRIBE(QorvChat::GameEventMessage) {
  QORV_FIELDS(EventType, ColorOverride);
}

QorvChat::GameEventMessage::GameEventMessage() = default;
QorvChat::GameEventMessage::~GameEventMessage() = default;
QorvChat::GameEventMessage::GameEventMessage(const Chat::Message& a_source) {
  FromSystem = a_source.FromSystem;
  Moderated = a_source.Moderated;
  ChannelName = a_source.ChannelName;
  CreateTime = a_source.CreateTime;
  ExternalID = a_source.ExternalID;
  FromCSR = a_source.FromCSR;
}

Event<> QorvChat::OnDirectMessagesUpdated;
Event<> QorvChat::OnChatServiceDisabled;

// --- Channels ---

bool QorvChat::Initialized() {
  return false;
}
const std::vector<Chat::ChannelGroup::PublicChannelSet>* QorvChat::PublicChannels() {
  return nullptr;
}
bool QorvChat::HasPlayerDataInfo() {
  return false;
}
std::string QorvChat::ActiveChannel() {
  return {};
}
void QorvChat::SetActiveChannel(const std::string& /*a_channel*/) {}
void QorvChat::GetDefaultChatChannel(std::function<void(const std::string&)> /*a_onReceivedChannel*/) {}
bool QorvChat::IsPublicChannel(const std::string& /*a_channelName*/) {
  return false;
}
void QorvChat::PollChannel(const std::string& /*a_channel*/, int32_t /*a_initialChatHistoryMinutes*/,
                           Receiver /*a_callback*/) {}
bool QorvChat::IsPolled(const std::string& /*a_channel*/) {
  return false;
}
void QorvChat::StopPollingChannel(const std::string& /*a_channel*/, bool /*a_shutdown*/) {}
void QorvChat::ResumePollingChannel(const std::string& /*a_channel*/) {}
void QorvChat::Shutdown() {}
int32_t QorvChat::GetMessageHash(const Chat::Message& /*a_message*/) {
  NotBuilt("QorvChat::GetMessageHash");
}
Event<>* QorvChat::ErrorsOf(const std::string& /*a_channel*/, int32_t /*a_status*/) {
  return nullptr;
}
bool QorvChat::ShouldCheckForChatAvailability() {
  return false;
}

// --- What players and the game write ---

bool QorvChat::CanSendChatMessage(const std::string& /*a_channel*/) {
  return false;
}
void QorvChat::SendChatMessage(const std::string& /*a_channel*/, const std::string& /*a_text*/) {
  NotBuilt("QorvChat::SendChatMessage");
}
void QorvChat::SendTokenRequestMessage(const std::string& /*a_requestID*/) {}
void QorvChat::SendLevelUpMessage() {}
void QorvChat::SendGainedNewCitizenMessage(const UnitTemplate& /*a_unit*/) {}
void QorvChat::SendGainedNewTowerMessage(const TowerDataTemplate& /*a_tower*/) {}
void QorvChat::SendMemberPromotedMessage(const std::string& /*a_channel*/, const std::string& /*a_memberName*/,
                                         GuildMemberRole /*a_role*/) {}
void QorvChat::SendGameEventMessage(const std::string& /*a_channel*/, GameEventType /*a_type*/,
                                    const EventArguments& /*a_arguments*/) {}

// --- Notes of attackers ---

void QorvChat::SendPVPMessage(int32_t /*a_messageID*/, const std::string& /*a_playerID*/,
                              const std::string& /*a_battleID*/) {}
void QorvChat::SendPVPMessage(const std::string& /*a_message*/, const std::string& /*a_playerID*/,
                              const std::string& /*a_battleID*/) {}
void QorvChat::UpdateDirectMessages() {
  OnDirectMessagesUpdated.Raise();
}
std::string QorvChat::GetPVPMessage(const std::string& /*a_battleGuid*/, bool& a_isPreGenerated) {
  a_isPreGenerated = false;
  return {};
}

}  // namespace qorv
