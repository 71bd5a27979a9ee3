// Speaks with the chat service: lists the channels, gets and posts messages, reports them. It keeps nothing; QorvChat
// does. Each call answers once, in a later frame.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platform/instances/Singleton.h"
#include "services/chat/ChatRecords.h"

namespace qorv {

class Json;
class LogSubSystem;
class Routine;
class WebForm;

namespace Chat {

class Client final : public Singleton<Client> {
  QORV_TYPE(Client, Singleton<Client>)
 public:
  static constexpr char ESCAPE_CHARACTER = '$';
  static constexpr int32_t MAX_MESSAGE_LENGTH = 200;  // the service refuses longer ones
  static constexpr const char* RUNNABLE_NAME = "ChatClient";
  static LogSubSystem& SubSys;

  // 0 is success, -1 no answer.
  enum class ChatError : int32_t {
    ASCII_REQUIRED = 103,
    INVALID_UTF8 = 104,
    MESSAGE_TOO_LONG = 106,
    POSITIVE_INTEGER_REQUIRED = 113,
    INVALID_CHANNEL = 201,
    DISABLED = 222,
    DISABLED_CHANNEL = 400,
    MODERATION_FAILURE_BAD_PARSE = 1011,
    MODERATION_FAILURE_BAD_RESPONSE = 1012,
    MODERATION_NOT_ENABLED = 1013,
    MODERATION_NO_RESPONSE = 1014,
    MODERATION_CONNECTION_ERROR = 1025,
    TARGET_BLOCKED = 2401,
    CANNOT_SEND_TO_SELF = 2404,
    MUTED = 2601,
    NOT_CHANNEL_MEMBER = 2602,
  };

  using Messages = std::vector<Ref<Message>>;
  // May give no group.
  using ListChannelsCallback = std::function<void(bool a_success, int32_t a_statusCode, Ref<ChannelGroup>)>;
  using GetMessagesCallback = std::function<void(bool a_success, int32_t a_statusCode, const Messages&)>;
  // The recipient is told of messages to a single player.
  using PostMessageCallback = std::function<void(
      bool a_success, int32_t a_statusCode, const std::string& a_externalMessageId, Ref<PlayerHandle> a_recipient)>;
  using ReportUserCallback = std::function<void(bool a_success, int32_t a_statusCode)>;

  // Once the configuration is known. Calls that are on their way are never answered.
  void Initialize();

  void GetChannelListing(ListChannelsCallback a_callback);
  // What is newer than the times: of a channel, and of what was said to the player alone.
  void GetMessages(std::optional<std::string> a_channel, std::optional<DateTime> a_lastChannelTime,
                   std::optional<DateTime> a_lastTellTime, std::optional<int32_t> a_maxMessages,
                   GetMessagesCallback a_callback);
  // Without a channel to that player alone.
  void PostMessage(const std::string& a_channel, const std::string& a_playerId, const std::string& a_message,
                   bool a_isSystemMessage, PostMessageCallback a_callback);
  void ReportUserMessage(const std::string& a_externalMessageId, const std::string& a_reason,
                         const std::string& a_comment, ReportUserCallback a_callback);

 private:
  // Gets the reply; null without one that can be read.
  using Answered = std::function<void(bool a_success, int32_t a_statusCode, const Json& a_reply)>;
  static Routine RequestCR(std::string a_url, std::string a_cid, WebForm a_form, Answered a_answered);
  void Request(const char* a_method, const std::string& a_cid, WebForm a_form, Answered a_answered) const;

  std::string m_serverBaseURL;
};
}  // namespace Chat
QORV_ENUM(Chat::Client::ChatError)

}  // namespace qorv
