// A message of the mail service and its attachments. There are three JSON formats: that of received messages, that of
// sent messages, and that of messages in the local cache. CreateMessageFromJson reads the first and the last.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/Json.h"

namespace qorv {
namespace Mailbox {

// An action of a message, with its name and its parameters.
class Attachment final : public Object {
  QORV_TYPE(Attachment, Object)
 public:
  using List = std::vector<Ref<Attachment>>;

  Attachment(std::string a_action, std::optional<std::vector<Json>> a_json, bool a_consumed);

  // Returns an empty list if the message has no actions, or an invalid one. Actions that are not listed in "consumed"
  // are skipped.
  static List CreateAttachmentListFromJson(const Json& a_message);
  static Json GetJSONForSend(const List& a_attachments);

  std::string Action;
  bool Consumed = false;  // true if the action has been carried out
  std::optional<std::vector<Json>> JSON;
};

class Message final : public Object {
  QORV_TYPE(Message, Object)
 public:
  static constexpr const char* AUTOMATIC_CATEGORY = "automatic";
  enum class DeletionMode : int32_t { CLIENT_IGNORED_ALL, CLIENT_IGNORED_NONE, DELETE_BY_CLIENT_REQUIRED };

  // The push notification that is shown when the message arrives.
  struct PNContent {
    std::string m_name;
    std::string m_contentName;  // name at the notification service
    std::string m_contentTitle;
    std::string m_contentBody;
    std::map<std::string, std::string> m_contentReplacements;

    // Looks up the text resource "MailboxContent".
    static std::optional<PNContent> GetContentCopy(const std::string& a_name);
  };

  static Ref<Message> CreateMessageFromJson(const Json& a_record);  // null if the record is invalid
  std::string GetJSONForSend() const;
  std::string GetFullJSON() const;

  // True if the client must store the message and delete it at the service.
  bool IsClientOnly() const { return DeleteMode == DeletionMode::DELETE_BY_CLIENT_REQUIRED; }
  bool IsAutomatic() const { return Category == AUTOMATIC_CATEGORY; }
  std::string GetPushNotificationMessageID(const std::string& a_appID) const;
  std::string GetPushNotificationReplacements() const;

  std::string Category;
  bool Unread = false;
  bool HighPriority = false;
  DeletionMode DeleteMode = DeletionMode::CLIENT_IGNORED_ALL;
  std::string CreateTime;
  uint64_t ExpirationTime = 0;  // milliseconds since 1970; 0: never
  int32_t DaysUntilExpiration = 0;
  std::string Key;
  std::string Sender;  // a player's handle id
  std::string Subject;
  std::string Body;
  std::string Icon;
  Attachment::List Attachments;
  std::optional<Json> Extra;
  std::optional<PNContent> PushNotificationContent;  // never stored

 private:
  Json GetJSONBasic() const;
};

}  // namespace Mailbox
QORV_ENUM(Mailbox::Message::DeletionMode)

}  // namespace qorv
