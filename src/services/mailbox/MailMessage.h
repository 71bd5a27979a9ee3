// A message of the mail service, with the actions that it brings. It has three forms in JSON: as the service tells it,
// as it is sent, and as the client keeps those that only it has; the first reads the last.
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

// An action of a message, by its name, with the objects that tell more.
class Attachment final : public Object {
  QORV_TYPE(Attachment, Object)
 public:
  using List = std::vector<Ref<Attachment>>;

  Attachment(std::string a_action, std::optional<std::vector<Json>> a_json, bool a_consumed);

  // Of a message; none when it has no actions or they are damaged. One that is not named below "consumed" is left out.
  static List CreateAttachmentListFromJson(const Json& a_message);
  static Json GetJSONForSend(const List& a_attachments);

  std::string Action;
  bool Consumed = false;  // it was carried out
  std::optional<std::vector<Json>> JSON;
};

class Message final : public Object {
  QORV_TYPE(Message, Object)
 public:
  static constexpr const char* AUTOMATIC_CATEGORY = "automatic";
  enum class DeletionMode : int32_t { CLIENT_IGNORED_ALL, CLIENT_IGNORED_NONE, DELETE_BY_CLIENT_REQUIRED };

  // What the notification service shows when the message arrives.
  struct PNContent {
    std::string m_name;
    std::string m_contentName;  // as that service knows it
    std::string m_contentTitle;
    std::string m_contentBody;
    std::map<std::string, std::string> m_contentReplacements;

    static std::optional<PNContent> GetContentCopy(const std::string& a_name);  // of those in "MailboxContent"
  };

  static Ref<Message> CreateMessageFromJson(const Json& a_record);  // none when it cannot be read
  std::string GetJSONForSend() const;
  std::string GetFullJSON() const;

  // The service has it deleted by the client, which keeps it.
  bool IsClientOnly() const { return DeleteMode == DeletionMode::DELETE_BY_CLIENT_REQUIRED; }
  bool IsAutomatic() const { return Category == AUTOMATIC_CATEGORY; }
  std::string GetPushNotificationMessageID(const std::string& a_appID) const;
  std::string GetPushNotificationReplacements() const;

  std::string Category;
  bool Unread = false;
  bool HighPriority = false;
  DeletionMode DeleteMode = DeletionMode::CLIENT_IGNORED_ALL;
  std::string CreateTime;
  uint64_t ExpirationTime = 0;  // in milliseconds since 1970; 0: never
  int32_t DaysUntilExpiration = 0;
  std::string Key;
  std::string Sender;  // the handle id of a player
  std::string Subject;
  std::string Body;
  std::string Icon;
  Attachment::List Attachments;
  std::optional<Json> Extra;
  std::optional<PNContent> PushNotificationContent;  // is never stored

 private:
  Json GetJSONBasic() const;
};

}  // namespace Mailbox
QORV_ENUM(Mailbox::Message::DeletionMode)

}  // namespace qorv
