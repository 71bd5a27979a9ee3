#include "services/chat/ChatClient.h"

#include <map>
#include <ranges>

#include "foundation/logging/Log.h"
#include "foundation/text/JavaBool_Extension.h"
#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "net/ports/LoginIDsPort.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/PlayerHandle.h"
#include "services/login/ClientSocial.h"

namespace qorv::Chat {

LogSubSystem& Client::SubSys = LogSubSystem::Create("Chat", LogLevel::All);

void Client::Initialize() {
  Runnable::Cancel(RUNNABLE_NAME);
  m_serverBaseURL = ClientConfig::Get().GetVeskarURL("ChatService");
}

void Client::Request(const char* a_method, const std::string& a_cid, WebForm a_form, Answered a_answered) const {
  Runnable::Run(RequestCR(m_serverBaseURL + a_method, a_cid, std::move(a_form), std::move(a_answered)), RUNNABLE_NAME);
}

Routine Client::RequestCR(std::string a_url, std::string a_cid, WebForm a_form, Answered a_answered) {
  const Ref<QVWWW::Request> request = QVWWW::RequestContentsWithTransaction(a_url, a_cid, std::move(a_form));
  do {
    co_await NextFrame();
  } while (!request->isDone());
  const Json& reply = request->json();
  const int32_t status =
      request->Status() == QVWWW::Status::Success && reply.IsObject() ? reply["status"].AsInt().value_or(-1) : -1;
  a_answered(status == 0, status, reply);
}

static WebForm FormOf(const std::string& a_cid) {
  WebForm form;
  form.Add("cid", a_cid);
  return form;
}

void Client::GetChannelListing(ListChannelsCallback a_callback) {
  const std::string cid = LoginIDsPort::Get().CID();
  Request("listChannels", cid, FormOf(cid), [a_callback](bool a_success, int32_t a_status, const Json& a_reply) {
    a_callback(a_success, a_status, a_reply.IsObject() ? ChannelGroup::CreateChannelGroupFromJson(a_reply) : nullptr);
  });
}

// Loads the authors' user data in advance, for when the player opens their profiles.
static void LoadAuthors(const Client::Messages& a_messages) {
  std::map<std::string, Ref<PlayerHandle>> latest;
  for (const Ref<Message>& message : a_messages) {
    if (message->Author) latest[message->AuthorID] = message->Author;
  }
  const auto handles = std::views::values(latest);
  ClientSocial* social = ClientSocial::Active();
  if (social) social->LoadUsersByPlayerHandle({handles.begin(), handles.end()}, nullptr);
}

void Client::GetMessages(std::optional<std::string> a_channel, std::optional<DateTime> a_lastChannelTime,
                         std::optional<DateTime> a_lastTellTime, std::optional<int32_t> a_maxMessages,
                         GetMessagesCallback a_callback) {
  const std::string cid = LoginIDsPort::Get().CID();
  const auto milliseconds = [](const DateTime& a_time) { return std::to_string(a_time.ToUnixMilliseconds()); };
  WebForm form = FormOf(cid);
  if (a_channel) {
    form.Add("chatChannel", *a_channel);
    if (a_lastChannelTime) form.Add("channelLastSeenTime", milliseconds(*a_lastChannelTime));
  }
  if (a_lastTellTime) form.Add("tellLastSeenTime", milliseconds(*a_lastTellTime));
  if (a_maxMessages) form.Add("maxMessageCount", std::to_string(*a_maxMessages));
  Request("getMessages", cid, std::move(form), [a_callback](bool a_success, int32_t a_status, const Json& a_reply) {
    Messages messages;
    for (const Json& item : a_reply["messages"].Items()) {
      if (Ref<Message> message = Message::CreateMessageFromJson(item)) messages.push_back(std::move(message));
    }
    LoadAuthors(messages);
    a_callback(a_success, a_status, messages);
  });
}

void Client::PostMessage(const std::string& a_channel, const std::string& a_playerId, const std::string& a_message,
                         bool a_isSystemMessage, PostMessageCallback a_callback) {
  const std::string cid = LoginIDsPort::Get().CID();
  const bool isTell = a_channel.empty();
  WebForm form = FormOf(cid);
  form.Add("messageToPost", a_message);
  form.Add("systemMessage", JavaBool_Extension::ToJavaBool(a_isSystemMessage));
  form.Add(isTell ? "playerId" : "chatChannel", isTell ? a_playerId : a_channel);
  Request("postMessage", cid, std::move(form),
          [a_callback, isTell](bool a_success, int32_t a_status, const Json& a_reply) {
            const Ref<PlayerHandle> recipient =
                isTell && a_reply.IsObject() ? PlayerHandle::CreateFromJSON(a_reply) : nullptr;
            if (a_callback) {
              a_callback(a_success, a_status, a_reply["externalMessageId"].AsText().value_or(""), recipient);
            }
          });
}

void Client::ReportUserMessage(const std::string& a_externalMessageId, const std::string& a_reason,
                               const std::string& a_comment, ReportUserCallback a_callback) {
  const std::string cid = LoginIDsPort::Get().CID();
  WebForm form = FormOf(cid);
  form.Add("externalMessageId", a_externalMessageId);
  form.Add("reason", a_reason);
  form.Add("comment", a_comment);
  Request("reportUser", cid, std::move(form), [a_callback](bool a_success, int32_t a_status, const Json&) {
    if (a_callback) a_callback(a_success, a_status);
  });
}

}  // namespace qorv::Chat

namespace qorv {

QORV_DESCRIBE(Chat::Client) {
  type.Namespace("Platform.Chat");
}
QORV_DESCRIBE_ENUM(Chat::Client::ChatError) {
  QORV_MEMBERS(Chat::Client::ChatError, ASCII_REQUIRED, INVALID_UTF8, MESSAGE_TOO_LONG, POSITIVE_INTEGER_REQUIRED,
               INVALID_CHANNEL, DISABLED, DISABLED_CHANNEL, MODERATION_FAILURE_BAD_PARSE,
               MODERATION_FAILURE_BAD_RESPONSE, MODERATION_NOT_ENABLED, MODERATION_NO_RESPONSE,
               MODERATION_CONNECTION_ERROR, TARGET_BLOCKED, CANNOT_SEND_TO_SELF, MUTED, NOT_CHANNEL_MEMBER);
}

}  // namespace qorv
