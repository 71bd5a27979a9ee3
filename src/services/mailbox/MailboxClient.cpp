#include "services/mailbox/MailboxClient.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"
#include "platform/logging/LogNetworkReactor.h"
#include "platform/tasks/Runnable.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/currency/PurchaseInfo.h"

namespace qorv {

QORV_DESCRIBE_ENUM(Mailbox::Client::AutomaticResult) {
  type.In<Mailbox::Client>();
  QORV_MEMBERS(Mailbox::Client::AutomaticResult, NotHandled, Handled, Error);
}
QORV_DESCRIBE(Mailbox::Client) {
  type.Namespace("Platform.Mailbox");
}

namespace Mailbox {

LogSubSystem& Client::SubSys = LogSubSystem::Create("Mailbox", LogLevel::All);

static constexpr char RUNNABLE_NAME[] = "MailboxClient";

// --- Built-in handlers for automatic messages ---

static bool HandleCurrencyAdjustment(const Attachment& a_attachment) {
  const PurchaseInfo info(LedgerReason::CSR);
  for (const Json& payload : a_attachment.JSON.value_or(std::vector<Json>())) {
    for (const JsonMember& change : payload.Members()) {
      Currency* currency = Exchange::GetCurrency(change.name);
      Decimal amount;
      if (!currency || !Decimal::TryParse(change.value.AsDigits().value_or(""), amount)) continue;
      amount < Decimal(0) ? currency->Subtract(amount, &info) : currency->Add(amount, &info);
    }
  }
  return true;
}

static bool HandleLogLevel(const Attachment& a_attachment) {
  const auto reactor = As<LogNetworkReactor>(log::Reactor::Find("LogNetwork"));
  if (!reactor) return false;
  for (const Json& payload : a_attachment.JSON.value_or(std::vector<Json>())) reactor->AddPersistedLogLevel(payload);
  return true;
}

Client::Client() {
  AddAutomaticActionHandler("currencyAdjustment", &HandleCurrencyAdjustment);
  AddAutomaticActionHandler("logLevel", &HandleLogLevel);
}

void Client::Initialize() {
  Runnable::Cancel(RUNNABLE_NAME);
  m_appID = ClientConfig::Get().Get("AppID");
  m_serverBaseURL = ClientConfig::Get().GetVeskarURL("MailboxService");
  m_automaticCallback = nullptr;
}

// --- Requests ---

Ref<QVWWW::Request> Client::Post(const std::string& a_method, WebForm a_form) const {
  return QVWWW::RequestContentsWithTransaction(m_serverBaseURL + a_method, LoginIDs::CID(), std::move(a_form));
}

// Returns nullopt if there was no valid response.
static std::optional<int32_t> StatusOf(const QVWWW::Request& a_request) {
  if (a_request.Status() != QVWWW::Status::Success || !a_request.json().IsObject()) return std::nullopt;
  return a_request.json()["status"].AsInt().value_or(-1);
}

void Client::GetMail(ReceivedMailCallback a_callback, const Filter& a_filter) {
  Runnable::Run(GetMailCR(this, std::move(a_callback), a_filter), RUNNABLE_NAME);
}

Routine Client::GetMailCR(Ref<Client> a_self, ReceivedMailCallback a_callback, Filter a_filter) {
  const std::string cid = LoginIDs::CID();
  WebForm form = LoginIDs::Form();
  if (!a_filter.includeContent) {
    form.Add("include", "category,priority,messageKey,subject,icon,sender,daysUntilExpiration,expirationTime");
  }
  if (!a_filter.text.empty()) form.Add("filter", a_filter.text);
  form.Add("showUnreadOnly", a_filter.onlyUnread ? "true" : "false");
  if (a_filter.onlyHighPriority) form.Add("priority", "high");
  if (a_filter.markAllRead) form.Add("markAsRead", "true");
  const Ref<QVWWW::Request> request = a_self->Post("getMessagesV2", std::move(form));
  co_await request;

  const bool isSuccess = StatusOf(*request) == 0;
  const auto result = std::make_shared<Messages>();
  if (isSuccess) {
    for (const Json& record : request->json()["result"].Items()) {
      const Ref<Message> message = Message::CreateMessageFromJson(record);
      const bool isWanted = message && (a_filter.includeAutomatic || !message->IsAutomatic());
      const bool isEmpty = message && message->Body.empty() && message->Attachments.empty();
      if (isWanted && !(message->IsClientOnly() && isEmpty)) result->push_back(message);
    }
    co_await Run(MoveToCacheCR(a_self, cid, result));
    for (const Ref<Message>& message : Messages(a_self->m_localCache.GetEntries(cid))) {
      const bool isFiltered = (a_filter.onlyUnread && !message->Unread) ||
                              (a_filter.onlyHighPriority && !message->HighPriority) ||
                              (!a_filter.includeAutomatic && message->IsAutomatic());
      if (isFiltered) continue;
      message->ExpirationTime = 0;
      message->DaysUntilExpiration = -1;
      result->push_back(message);
    }
  }
  if (a_callback) a_callback(isSuccess, *result);
}

// Moves messages that the client must store into the cache: saves them first, then deletes them at the service. If
// either step fails, the message is left for a later download.
Routine Client::MoveToCacheCR(Ref<Client> a_self, std::string a_cid, std::shared_ptr<Messages> a_result) {
  Messages moved = *a_result;
  std::erase_if(moved, [](const Ref<Message>& a_message) { return !a_message->IsClientOnly(); });
  if (moved.empty()) co_return;
  LocalCache& cache = a_self->m_localCache;
  std::map<std::string, Ref<Message>> known;  // cached before this download
  for (const Ref<Message>& message : moved) {
    known[message->Key] = cache.GetMessage(a_cid, message->Key);
    cache.Put(a_cid, message);
  }
  const bool isSaved = cache.SaveCurrentList();
  bool hasFailed = false;
  for (const Ref<Message>& message : moved) {
    bool isDeleted = false;
    if (isSaved) {
      WebForm form = LoginIDs::Form();
      form.Add("messageKey", message->Key);
      const Ref<QVWWW::Request> request = a_self->Post("deleteMessage", std::move(form));
      co_await request;
      isDeleted = StatusOf(*request) == 0;
    }
    if (isDeleted) continue;
    hasFailed = true;
    std::erase(*a_result, message);
    if (const Ref<Message>& before = known[message->Key]) {
      cache.Put(a_cid, before);
    } else {
      std::erase(cache.GetEntries(a_cid), message);
    }
  }
  if (hasFailed) cache.SaveCurrentList();
}

void Client::GetMessage(ReceivedMessageCallback a_callback, const std::string& a_key) {
  Runnable::Run(GetMessageCR(this, std::move(a_callback), a_key), RUNNABLE_NAME);
}
Routine Client::GetMessageCR(Ref<Client> a_self, ReceivedMessageCallback a_callback, std::string a_key) {
  Ref<Message> message = a_self->m_localCache.GetMessage(LoginIDs::CID(), a_key);
  if (message) {
    if (std::exchange(message->Unread, false)) a_self->m_localCache.SaveCurrentList();
    co_await NextFrame();
  } else {
    WebForm form = LoginIDs::Form();
    form.Add("messageKey", a_key);
    const Ref<QVWWW::Request> request = a_self->Post("getMessage", std::move(form));
    co_await request;
    if (StatusOf(*request) == 0) message = Message::CreateMessageFromJson(request->json()["result"]);
    if (message) message->Key = a_key;
  }
  const bool isSuccess = message != nullptr;
  if (a_callback) a_callback(isSuccess, isSuccess ? message : New<Message>());
}

void Client::SendMessage(const Message& a_message, const std::vector<std::string>& a_recipients,
                         SendMessageCallback a_callback) {
  std::string recipients;
  for (const std::string& recipient : a_recipients) recipients += (recipients.empty() ? "" : ",") + recipient;
  WebForm form = LoginIDs::Form();
  form.Add("authenticator", "ANONYMOUS");
  form.Add("recipientAccountIds", recipients);
  form.Add("data", a_message.GetJSONForSend());
  if (a_message.PushNotificationContent) {
    form.Add("pnMessageId", a_message.GetPushNotificationMessageID(m_appID));
    form.Add("pnTokens", a_message.GetPushNotificationReplacements());
  }
  Runnable::Run(SendMessageCR(Post("sendMessage", std::move(form)), a_recipients, std::move(a_callback)),
                RUNNABLE_NAME);
}
Routine Client::SendMessageCR(Ref<QVWWW::Request> a_request, std::vector<std::string> a_recipients,
                              SendMessageCallback a_callback) {
  constexpr int32_t c_unresolved = 212;
  co_await a_request;
  const std::optional<int32_t> status = StatusOf(*a_request);
  if (a_callback) a_callback(status == 0, status == c_unresolved ? a_recipients : std::vector<std::string>());
}

void Client::DeleteMessage(const std::string& a_key, DeleteMessageCallback a_callback) {
  Runnable::Run(DeleteMessageCR(this, a_key, std::move(a_callback)), RUNNABLE_NAME);
}
Routine Client::DeleteMessageCR(Ref<Client> a_self, std::string a_key, DeleteMessageCallback a_callback) {
  bool isDeleted = a_self->m_localCache.DeleteMessage(LoginIDs::CID(), a_key);
  if (isDeleted) {
    co_await NextFrame();
  } else {
    WebForm form = LoginIDs::Form();
    form.Add("messageKey", a_key);
    const Ref<QVWWW::Request> request = a_self->Post("deleteMessage", std::move(form));
    co_await request;
    constexpr int32_t c_deletedElsewhere = 213;
    const std::optional<int32_t> status = StatusOf(*request);
    isDeleted = status == 0;
    if (status == c_deletedElsewhere) a_self->m_deletedElsewhere.insert(a_key);
  }
  if (a_callback) a_callback(isDeleted, a_key);
}

void Client::ConsumeAction(const std::string& a_key, const std::string& a_action, ConsumeActionCallback a_callback) {
  Runnable::Run(ConsumeActionCR(this, a_key, a_action, std::move(a_callback)), RUNNABLE_NAME);
}
// A cached message must be changed before the first co_await. Otherwise, an automatic action could run twice during the
// download that contains it.
Routine Client::ConsumeActionCR(Ref<Client> a_self, std::string a_key, std::string a_action,
                                ConsumeActionCallback a_callback) {
  bool isConsumed = false;
  if (const Ref<Message> message = a_self->m_localCache.GetMessage(LoginIDs::CID(), a_key)) {
    isConsumed = a_self->ConsumeCached(*message, a_action);
    co_await NextFrame();
  } else {
    WebForm form = LoginIDs::Form();
    form.Add("messageKey", a_key);
    form.Add("confirm", a_action);
    const Ref<QVWWW::Request> request = a_self->Post("confirmAction", std::move(form));
    co_await request;
    isConsumed = StatusOf(*request) == 0;
  }
  if (a_callback) a_callback(isConsumed, a_key, a_action);
}
bool Client::ConsumeCached(Message& a_message, const std::string& a_action) {
  const auto found = std::ranges::find_if(a_message.Attachments, [&](const Ref<Attachment>& a_attachment) {
    return a_attachment->Action == a_action && !a_attachment->Consumed;
  });
  if (found == a_message.Attachments.end()) return false;
  (*found)->Consumed = true;
  m_localCache.SaveCurrentList();
  return true;
}

// --- Automatic messages ---

void Client::AddAutomaticActionHandler(const std::string& a_action, AttachmentHandler a_handler) {
  m_automaticHandlers[a_action].push_back(std::move(a_handler));
}

bool Client::ProcessAutomaticMail(ProcessAutomaticCallback a_callback) {
  if (!a_callback || m_automaticCallback) return false;
  m_automaticCallback = std::move(a_callback);
  const std::string filter = Json::Object({{"category", Message::AUTOMATIC_CATEGORY}}).ToText();
  GetMail(
      [this](bool a_success, const Messages& a_messages) {
        for (const Ref<Message>& message : a_messages) {
          a_success = HandleAutomaticMessage(*message) != AutomaticResult::Error && a_success;
        }
        if (const auto callback = std::exchange(m_automaticCallback, nullptr)) callback(a_success);
      },
      {.text = filter});
  return true;
}

Client::AutomaticResult Client::HandleAutomaticMessage(const Message& a_message) {
  if (a_message.Attachments.empty() || !a_message.IsAutomatic()) return AutomaticResult::NotHandled;
  bool isComplete = true;
  bool hasError = false;
  for (const Ref<Attachment>& attachment : Attachment::List(a_message.Attachments)) {
    const std::tuple mark(LoginIDs::CID(), a_message.Key, attachment->Action);
    if (attachment->Consumed || m_carriedOut.contains(mark)) continue;
    const auto handlers = m_automaticHandlers.find(attachment->Action);
    const bool isKnown = handlers != m_automaticHandlers.end();
    const bool isDone = isKnown && std::ranges::all_of(std::vector(handlers->second),
                                                       [&](const auto& a_handler) { return a_handler(*attachment); });
    hasError = hasError || (isKnown && !isDone);
    isComplete = isComplete && isDone;
    if (!isDone) continue;
    m_carriedOut.insert(mark);
    ConsumeAction(a_message.Key, attachment->Action, nullptr);
  }
  if (isComplete) {
    DeleteMessage(a_message.Key, nullptr);
    return AutomaticResult::Handled;
  }
  return hasError ? AutomaticResult::Error : AutomaticResult::NotHandled;
}

}  // namespace Mailbox
}  // namespace qorv
