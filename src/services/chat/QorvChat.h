// The chat of the game. Polls the channels that are shown, sends messages of the player and of the game, and finds the
// messages that attackers have left for the player.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"
#include "services/chat/ChatRecords.h"
#include "services/guild/GuildInfo.h"

namespace qorv {

class ChannelEntry;
class IAuthUser;
class LogSubSystem;
class Routine;
class TowerDataTemplate;
class UnitTemplate;

struct QorvChat {
  static constexpr float CHANNEL_POLLING_DELAY = 10;  // seconds
  static constexpr int32_t c_notMember = 2602;        // error code: the player is not a member of the channel
  static constexpr TimeSpan AVAILABILITY_CHECK_INTERVAL{5 * TimeSpan::c_ticksPerMinute};
  static constexpr const char* POLL_CHANNEL_PREFIX = "PollChannel_";
  static constexpr const char* SEPARATOR = "$";
  static constexpr const char* PVP_MESSAGE_LOG_TOKEN = "LogID=";
  static constexpr const char* PVP_MESSAGE_UNCLEAN_TOKEN = "unfiltered=";
  static constexpr const char* PVP_MESSAGE_ID_TOKEN = "MessageID=";
  static constexpr const char* PVP_MESSAGE_NOT_BLANK_TOKEN = "p";
  static LogSubSystem& SubSys;

  enum class GameEventType : int32_t { Generic, GainedToken, TownLevelUp, Promotion };
  using EventArguments = std::vector<std::pair<std::string, std::string>>;

  // An event in the game that is announced to everybody in the channel.
  class GameEventMessage final : public Chat::Message {
    QORV_TYPE(GameEventMessage, Chat::Message)
   public:
    GameEventMessage();
    explicit GameEventMessage(const Chat::Message& a_source);  // copies all fields except the text and the author
    ~GameEventMessage() override;

    GameEventType EventType = GameEventType::Generic;
    InterfaceRef<IAuthUser> Subject;  // may be null
    Color ColorOverride{0, 0, 0, 0};
  };
  using Messages = std::vector<Ref<Chat::Message>>;
  // The list may be the channel's own cache instead of a copy.
  using Receiver = std::function<void(Messages&)>;

  static Event<> OnDirectMessagesUpdated;
  static Event<> OnChatServiceDisabled;

  // --- Channels ---
  static bool Initialized();  // true once the list of channels has loaded
  static const std::vector<Chat::ChannelGroup::PublicChannelSet>* PublicChannels();  // may be null
  static bool HasPlayerDataInfo();
  static std::string ActiveChannel();  // the public channel that the player has joined; may be empty
  static void SetActiveChannel(const std::string& a_channel);
  static void GetDefaultChatChannel(std::function<void(const std::string&)> a_onReceivedChannel);
  static bool IsPublicChannel(const std::string& a_channelName);
  // A channel has only one callback. If the channel was polled before, the callback is called immediately with the
  // cached messages.
  static void PollChannel(const std::string& a_channel, int32_t a_initialChatHistoryMinutes, Receiver a_callback);
  static bool IsPolled(const std::string& a_channel);  // also true while polling is paused
  static void StopPollingChannel(const std::string& a_channel, bool a_shutdown);
  static void ResumePollingChannel(const std::string& a_channel);
  static void Shutdown();
  static int32_t GetMessageHash(const Chat::Message& a_message);

  // Replaces the default message box when polling the channel fails with a_status. If the same error repeats, the
  // handler is only called again after a successful poll or another call of PollChannel. Does nothing if the channel
  // was never polled.
  template <class C, class M>
  static void RegisterCustomErrorHandlerForChannel(const std::string& a_channel, int32_t a_status, C* a_object,
                                                   M a_method) {
    if (Event<>* errors = ErrorsOf(a_channel, a_status)) errors->Add(a_object, a_method);
  }
  template <class C, class M>
  static void UnregisterCustomErrorHandlerForChannel(const std::string& a_channel, int32_t a_status, C* a_object,
                                                     M a_method) {
    if (Event<>* errors = ErrorsOf(a_channel, a_status)) errors->Remove(a_object, a_method);
  }
  static void RegisterCustomErrorHandlerForChannel(const std::string& a_channel, int32_t a_status,
                                                   void (*a_function)()) {
    if (Event<>* errors = ErrorsOf(a_channel, a_status)) errors->Add(a_function);
  }
  static void UnregisterCustomErrorHandlerForChannel(const std::string& a_channel, int32_t a_status,
                                                     void (*a_function)()) {
    if (Event<>* errors = ErrorsOf(a_channel, a_status)) errors->Remove(a_function);
  }
  static void HandleChatError(int32_t a_statusCode);
  static bool ShouldCheckForChatAvailability();  // true five minutes after the chat was disabled

  // --- Sending messages ---
  static bool CanSendChatMessage(const std::string& a_channel);
  // a_onFailed is called if the message was refused, or if there was no response and no poll has returned it.
  static void SendChatMessage(const std::string& a_channel, const std::string& a_text,
                              const std::function<void()>& a_onFailed = nullptr);
  // Token requests and messages of attackers begin with "$". To tell them apart, each "$" in a player's chat message is
  // doubled for sending.
  static std::string SanitizeMessage(const std::string& a_text);
  static std::string DesanitizeMessage(const std::string& a_text);
  // Does nothing if the message was already sent.
  static void SendTokenRequestMessage(const std::string& a_requestID);
  // Sends the message of the player's token request if the guild chat has loaded and does not contain it.
  static void RestoreTokenRequestMessage(const std::string& a_requestID);
  static void SendLevelUpMessage();
  static void SendGainedNewCitizenMessage(const UnitTemplate& a_unit);
  static void SendGainedNewTowerMessage(const TowerDataTemplate& a_tower);
  static void SendMemberPromotedMessage(const std::string& a_channel, const std::string& a_memberName,
                                        GuildMemberRole a_role);
  static void SendGameEventMessage(const std::string& a_channel, GameEventType a_type,
                                   const EventArguments& a_arguments);

  // --- Messages of attackers ---
  static void SendPVPMessage(int32_t a_messageID, const std::string& a_playerID, const std::string& a_battleID);
  static void SendPVPMessage(const std::string& a_message, const std::string& a_playerID,
                             const std::string& a_battleID);
  static void UpdateDirectMessages();
  // Returns the message that the attacker left after the battle, or an empty string. If a_isPreGenerated is set to
  // true, the result is the number of a predefined message.
  static std::string GetPVPMessage(const std::string& a_battleGuid, bool& a_isPreGenerated);

 private:
  using Channels = std::map<std::string, Ref<ChannelEntry>>;  // all channels that have been polled, by name

  static Channels& PollingChannels();
  static Ref<ChannelEntry> Find(const std::string& a_channel);               // may be null
  static Event<>* ErrorsOf(const std::string& a_channel, int32_t a_status);  // null if the channel is unknown
  static Routine InitChatCR(std::function<void(const std::string&)> a_onReceivedChannel);
  static void InitChatCallback(bool a_success, int32_t a_status, Ref<Chat::ChannelGroup> a_channels,
                               const std::function<void(const std::string&)>& a_onReceivedChannel);
  static std::string ChooseChannel();
  static Routine PollChannelCR(std::string a_channel);
  static void PollChannelCallback(bool a_success, int32_t a_status, Messages a_messages, const std::string& a_channel);
  static void ReadMessages(ChannelEntry& a_entry, Messages& a_messages, const std::string& a_channel);
  static void OnDisabled();

  static void SendMessageInternal(const std::string& a_channel, const std::string& a_wireText, bool a_isSystem,
                                  const std::function<void()>& a_onFailed = nullptr);
  static void PostTokenRequest(const std::string& a_channel, const std::string& a_text, int a_retries);
  static void ProcessGameEventMessage(const Chat::Message& a_message, const std::string& a_channel);
  static void SendNote(const std::string& a_text, const std::string& a_playerID);

  static std::string s_defaultChatChannel;
  static Ref<Chat::ChannelGroup> s_channels;
  static DateTime m_lastChatServiceCheckTime;
  static Messages m_directMessages;
};
QORV_ENUM(QorvChat::GameEventType)

}  // namespace qorv
