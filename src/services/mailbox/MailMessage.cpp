#include "services/mailbox/MailMessage.h"

#include <stdexcept>

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "foundation/text/Letters.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Mailbox::Attachment) {
  type.Namespace("Platform.Mailbox");
}
QORV_DESCRIBE_ENUM(Mailbox::Message::DeletionMode) {
  type.In<Mailbox::Message>();
  QORV_MEMBERS(Mailbox::Message::DeletionMode, CLIENT_IGNORED_ALL, CLIENT_IGNORED_NONE, DELETE_BY_CLIENT_REQUIRED);
}
QORV_DESCRIBE(Mailbox::Message) {
  type.Namespace("Platform.Mailbox");
}

namespace Mailbox {

static constexpr char c_consumed[] = "consumed";
static constexpr char c_action[] = "action";

// --- Attachments ---

Attachment::Attachment(std::string a_action, std::optional<std::vector<Json>> a_json, bool a_consumed)
    : Action(std::move(a_action)), Consumed(a_consumed), JSON(std::move(a_json)) {}

static std::optional<std::vector<Json>> PayloadIn(const Json& a_action) {
  if (a_action.IsObject()) return std::vector{a_action};
  if (!a_action.IsArray()) return std::nullopt;
  std::vector<Json> payload;
  for (const Json& object : a_action.Items()) {
    if (!object.IsObject()) return std::nullopt;
    payload.push_back(object);
  }
  return payload;
}

// In the JSON, "consumed" can come before or after the actions.
Attachment::List Attachment::CreateAttachmentListFromJson(const Json& a_message) {
  const Json& actions = a_message[c_action];
  const Json& consumed = actions[c_consumed];
  if (actions.Find(c_consumed) && !consumed.IsObject()) return {};
  List list;
  for (const JsonMember& action : actions.Members()) {
    if (action.name == c_consumed) continue;
    std::optional<std::vector<Json>> payload = PayloadIn(action.value);
    if (!payload) return {};
    const Json* mark = consumed.Find(action.name);
    if (!mark) continue;
    const std::optional<bool> isConsumed = mark->AsBool();
    if (!isConsumed) return {};
    list.push_back(New<Attachment>(action.name, std::move(payload), *isConsumed));
  }
  return list;
}

Json Attachment::GetJSONForSend(const List& a_attachments) {
  Json consumed = Json::Object();
  for (const Ref<Attachment>& attachment : a_attachments) consumed.Set(attachment->Action, attachment->Consumed);
  Json actions = Json::Object({{c_consumed, consumed}});
  for (const Ref<Attachment>& attachment : a_attachments) {
    if (!attachment->JSON) continue;
    actions.Set(attachment->Action,
                attachment->JSON->size() == 1 ? attachment->JSON->front() : Json::Array(*attachment->JSON));
  }
  return actions;
}

// --- Messages ---

// Returns 0 if the value is missing. Throws if it is not a number or out of range.
template <class T>
static T NumberIn(const Json& a_record, const char* a_name) {
  const Json& value = a_record[a_name];
  if (value.IsNull()) return 0;
  const std::optional<int64_t> number = value.AsInt64();
  if (!number || !std::in_range<T>(*number)) throw std::invalid_argument(a_name);
  return static_cast<T>(*number);
}

Ref<Message> Message::CreateMessageFromJson(const Json& a_record) {
  if (!a_record.IsObject()) return nullptr;
  const auto textIn = [&](const char* a_name) { return a_record[a_name].AsText().value_or(""); };
  const auto message = New<Message>();
  message->Category = textIn("category");
  message->Unread = EqualsIgnoreCase(textIn("unread"), "true");
  message->HighPriority = textIn("priority") == "high";
  message->CreateTime = textIn("createTime");
  message->Key = textIn("messageKey");
  message->Sender = textIn("sender");
  message->Subject = textIn("subject");
  message->Body = textIn("body");
  message->Icon = textIn("icon");
  message->Attachments = Attachment::CreateAttachmentListFromJson(a_record);
  const Json& extra = a_record["extra"];
  if (!extra.IsNull()) message->Extra = extra;
  try {
    message->DeleteMode = DeletionMode(NumberIn<int32_t>(a_record, "deleteMode"));
    message->ExpirationTime = NumberIn<uint64_t>(a_record, "expirationTime");
    message->DaysUntilExpiration = NumberIn<int32_t>(a_record, "daysUntilExpiration");
  } catch (const std::invalid_argument&) {
    return nullptr;
  }
  return extra.IsNull() || extra.IsObject() ? message : nullptr;
}

static Json TextOrNull(const std::string& a_text) {
  return a_text.empty() ? Json() : Json(a_text);
}

Json Message::GetJSONBasic() const {
  Json record =
      Json::Object({{"sender", TextOrNull(Sender)}, {"subject", TextOrNull(Subject)}, {"body", TextOrNull(Body)}});
  if (!Icon.empty()) record.Set("icon", Icon);
  if (!Attachments.empty()) record.Set(c_action, Attachment::GetJSONForSend(Attachments));
  return record;
}
std::string Message::GetJSONForSend() const {
  return GetJSONBasic().ToText();
}
std::string Message::GetFullJSON() const {
  Json record = GetJSONBasic();
  record.Set("category", TextOrNull(Category));
  record.Set("unread", Unread ? "true" : "false");
  record.Set("priority", HighPriority ? "high" : "low");
  record.Set("deleteMode", static_cast<int32_t>(DeleteMode));
  record.Set("createTime", TextOrNull(CreateTime));
  record.Set("expirationTime", ExpirationTime);
  record.Set("daysUntilExpiration", DaysUntilExpiration);
  record.Set("messageKey", TextOrNull(Key));
  record.Set("extra", Extra.value_or(Json()));
  return record.ToText();
}

// --- Push notifications ---

std::string Message::GetPushNotificationMessageID(const std::string& a_appID) const {
  constexpr const char* CONTENT_ROOT = "/Mobile Client PN/";
  return PushNotificationContent ? CONTENT_ROOT + a_appID + "/" + PushNotificationContent->m_contentName : "";
}
std::string Message::GetPushNotificationReplacements() const {
  if (!PushNotificationContent) return "";
  Json replacements = Json::Object();
  for (const auto& [token, value] : PushNotificationContent->m_contentReplacements) replacements.Set(token, value);
  return replacements.ToText();
}

// Each line has the form "name:content name:title:body:token:token".
static std::map<std::string, Message::PNContent> LoadContent() {
  std::map<std::string, Message::PNContent> contents;
  const Ref<TextResource> resource = Content::Load<TextResource>("MailboxContent");
  if (!resource) return contents;
  for (const std::string& line : String_Extension::Split(std::string(resource->Text()), "\n")) {
    const std::vector<std::string> parts = String_Extension::Split(line.substr(0, line.find('\r')), ":");
    if (parts.size() < 4) continue;
    Message::PNContent content{parts[0], parts[1], parts[2], parts[3], {}};
    for (size_t i = 4; i < parts.size(); ++i) content.m_contentReplacements[parts[i]] = "";
    contents.emplace(parts[0], std::move(content));
  }
  return contents;
}

std::optional<Message::PNContent> Message::PNContent::GetContentCopy(const std::string& a_name) {
  static const std::map<std::string, PNContent> sm_content = LoadContent();
  const auto found = sm_content.find(a_name);
  return found == sm_content.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace Mailbox
}  // namespace qorv
