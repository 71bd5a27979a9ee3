// The client of the chat service: lists channels, gets and posts messages, and reports players. It stores no messages;
// QorvChat does. Each callback is called once, in a later frame, unless Initialize is called before that.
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
  static constexpr int32_t MAX_MESSAGE_LENGTH = 200;  // the service rejects longer messages
  static constexpr const char* RUNNABLE_NAME = "ChatClient";
  static LogSubSystem& SubSys;

  // Error codes of the service. Callbacks also get 0 for success, and -1 if there was no valid response.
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
  // The ChannelGroup is null if the response cannot be read.
  using ListChannelsCallback = std::function<void(bool a_success, int32_t a_statusCode, Ref<ChannelGroup>)>;
  using GetMessagesCallback = std::function<void(bool a_success, int32_t a_statusCode, const Messages&)>;
  // a_recipient is null unless the message was sent to a single player.
  using PostMessageCallback = std::function<void(
      bool a_success, int32_t a_statusCode, const std::string& a_externalMessageId, Ref<PlayerHandle> a_recipient)>;
  using ReportUserCallback = std::function<void(bool a_success, int32_t a_statusCode)>;

  // Must be called after ClientConfig has loaded. Cancels pending requests without calling their callbacks.
  void Initialize();

  void GetChannelListing(ListChannelsCallback a_callback);
  // Gets messages newer than the given times: those of the channel, and direct messages to the player.
  void GetMessages(std::optional<std::string> a_channel, std::optional<DateTime> a_lastChannelTime,
                   std::optional<DateTime> a_lastTellTime, std::optional<int32_t> a_maxMessages,
                   GetMessagesCallback a_callback);
  // If a_channel is empty, the message is sent only to the player a_playerId.
  void PostMessage(const std::string& a_channel, const std::string& a_playerId, const std::string& a_message,
                   bool a_isSystemMessage, PostMessageCallback a_callback);
  void ReportUserMessage(const std::string& a_externalMessageId, const std::string& a_reason,
                         const std::string& a_comment, ReportUserCallback a_callback);

 private:
  // a_reply is JSON null if there was no valid response.
  using Answered = std::function<void(bool a_success, int32_t a_statusCode, const Json& a_reply)>;
  static Routine RequestCR(std::string a_url, std::string a_cid, WebForm a_form, Answered a_answered);
  void Request(const char* a_method, const std::string& a_cid, WebForm a_form, Answered a_answered) const;

  std::string m_serverBaseURL;
};
}  // namespace Chat
QORV_ENUM(Chat::Client::ChatError)

}  // namespace qorv
