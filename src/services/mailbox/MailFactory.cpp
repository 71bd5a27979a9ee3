#include "services/mailbox/MailFactory.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "platform/instances/CoreManagers.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/friends/SocialGift.h"
#include "services/mailbox/MailboxManager.h"
#include "simulation/ports/ClientPort.h"

namespace qorv {

QORV_DESCRIBE(MailFactory) {}
QORV_DESCRIBE(MailFactory::MessageData) {
  type.In<MailFactory>();
}
QORV_DESCRIBE(MailFactory::OfflineMessage) {
  type.In<MailFactory>();
}
QORV_DESCRIBE(MailFactory::FriendMessage) {
  type.In<MailFactory>();
}
QORV_DESCRIBE(MailFactory::FriendRequest) {
  type.In<MailFactory>();
}
QORV_DESCRIBE(MailFactory::SocialGiftReceipt) {
  type.In<MailFactory>();
}
QORV_DESCRIBE(MailFactory::OnlineMessage) {
  type.In<MailFactory>();
}
QORV_DESCRIBE(MailFactory::AutomaticMessage) {
  type.In<MailFactory>();
}
QORV_DESCRIBE(MailFactory::PNMessage) {
  type.In<MailFactory>();
}
QORV_DESCRIBE(MailFactory::CustomerSupportMessage) {
  type.In<MailFactory>();
}

static IAuthUser* SenderOf(const MailFactory::MessageData& a_entry) {
  const MailboxManager* mailbox = MailboxManager::Instance();
  return mailbox ? mailbox->GetSender(a_entry.Sender()) : nullptr;
}
static std::string KeyOf(const Ref<LocalizationText>& a_text) {
  return a_text ? a_text->SectionKey() : "";
}

// --- Friend requests and gifts of friends ---

std::string MailFactory::FriendRequest::CreateKey(const IPlatformUserProfile& a_user) {
  return KEY_PREFIX + a_user.id();
}
MailFactory::FriendRequest::FriendRequest(const IPlatformUserProfile& a_user)
    : FriendMessage(CreateKey(a_user), a_user.id(), KeyOf(MailboxManager::Get().MsgTextFriendRequest())) {}

void MailFactory::FriendRequest::Collect() {
  LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  if (!player) return;
  player->AcceptFriendRequest(SenderOf(*this), [self = Ref(this)](PlayerHandleResult a_result) {
    IUserManager* users = CoreManagers::UserManager();
    if (!users) return;
    if (a_result == PlayerHandleResult::Success) {
      users->NotifyFriendRequestAccepted();
    } else if (a_result == PlayerHandleResult::MaxFriendSlotsReached ||
               a_result == PlayerHandleResult::SenderNonExistent) {
      users->NotifyTooManyFriends();
    } else {
      MailboxManager::Get().TellNotCollected(*self);
    }
  });
}
bool MailFactory::FriendRequest::OnDelete() {
  if (LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle()) {
    player->DeclineFriendRequest(SenderOf(*this), nullptr);
  }
  return true;
}

std::string MailFactory::SocialGiftReceipt::CreateKey(const IPlatformUserProfile& a_user) {
  return KEY_PREFIX + a_user.id();
}
MailFactory::SocialGiftReceipt::SocialGiftReceipt(const IPlatformUserProfile& a_user)
    : FriendMessage(CreateKey(a_user), a_user.id(), KeyOf(MailboxManager::Get().MsgTextSocialGift())) {}

void MailFactory::SocialGiftReceipt::Collect() {
  LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  if (!player) return;
  player->CollectGifts(SenderOf(*this), [self = Ref<SocialGiftReceipt>(this)](PlayerHandleResult a_result) {
    self->OnGiftCollected.Raise(a_result == PlayerHandleResult::Success);
  });
}
bool MailFactory::SocialGiftReceipt::OnDelete() {
  log::Final(MailboxManager::SubSys.Error() + "Cannot delete SocialGifts");
  return false;
}

// --- Messages of the mail service ---

MailFactory::OnlineMessage::OnlineMessage(const Message& a_message)
    : MessageData(a_message.Key, a_message.Sender, a_message.Subject),
      m_source(const_cast<Message*>(&a_message)),
      m_expirationTime(DateTime::FromUnixMilliseconds(static_cast<double>(a_message.ExpirationTime))),
      m_body(a_message.Body) {}

bool MailFactory::OnlineMessage::Expires() const {
  return m_expirationTime != DateTime::FromUnixMilliseconds(0);
}

MailFactory::CustomerSupportMessage::CustomerSupportMessage(const Message& a_message) : OnlineMessage(a_message) {
  for (const Ref<Mailbox::Attachment>& attachment : a_message.Attachments) {
    for (const Json& payload : attachment->JSON.value_or(std::vector<Json>())) ReadGifts(attachment->Action, payload);
  }
}
MailFactory::CustomerSupportMessage::~CustomerSupportMessage() = default;

void MailFactory::CustomerSupportMessage::ReadGifts(const std::string& a_action, const Json& a_payload) {
  if (a_action == ACTION_GIFT_ITEMS) {
    const auto sku = a_payload["templateId"].AsText();
    const auto quantity = a_payload["quantity"].AsInt();
    if (sku && quantity) {
      AddGift(*sku, *quantity);
    } else {
      log::Final(MailboxManager::SubSys.Critical() + "Invalid items Format: [" + a_payload.ToText() + "]");
    }
  } else if (a_action == ACTION_GIFT || a_action == ACTION_GIFT_CURRENCY) {
    for (const JsonMember& gift : a_payload.Members()) {
      if (const auto quantity = gift.value.AsInt()) {
        AddGift(gift.name, *quantity);
      } else {
        log::Final(MailboxManager::SubSys.Critical() + "Invalid currency Format: [" +
                   Json::Object({{gift.name, gift.value}}).ToText() + "]");
      }
    }
  } else {
    log::Final(MailboxManager::SubSys.Critical() + "Unknown Gift Format: [" + a_payload.ToText() + "]");
  }
}

// Combines gifts of the same product, because the server grants each product of a mail only once.
void MailFactory::CustomerSupportMessage::AddGift(const std::string& a_sku, int32_t a_quantity) {
  const auto same = std::ranges::find(m_gifts, a_sku, &SocialGift::SKU);
  if (same == m_gifts.end()) return m_gifts.push_back(New<SocialGift>(a_sku, a_quantity));
  *same = New<SocialGift>(a_sku, (*same)->Quantity() + a_quantity);
}

void MailFactory::CustomerSupportMessage::Collect() {
  if (OnCollecting) OnCollecting();
  for (const Ref<SocialGift>& gift : m_gifts) gift->Collect("MailboxGift");
  if (IFriendManager* friends = CoreManagers::FriendManager()) friends->NotifyGiftsReceived(m_subject, m_body, m_gifts);
}

bool MailFactory::CustomerSupportMessage::IsHidden() const {
  IFriendManager* friends = CoreManagers::FriendManager();
  return friends && !m_gifts.empty() && std::ranges::none_of(m_gifts, [&](const Ref<SocialGift>& a_gift) {
           return friends->IsGiftValid(a_gift.Get());
         });
}

Ref<MailFactory::MessageData> MailFactory::ExtractMessageData(const Message& a_message) {
  if (a_message.Attachments.empty()) return New<CustomerSupportMessage>(a_message);
  const std::string& action = a_message.Attachments.front()->Action;
  if (action == ACTION_GIFT || action == ACTION_GIFT_CURRENCY || action == ACTION_GIFT_ITEMS) {
    return New<CustomerSupportMessage>(a_message);
  }
  if (action == ACTION_PN) return New<PNMessage>(a_message);
  return nullptr;
}

// --- Sending messages ---

Ref<Mailbox::Message> MailFactory::CreateMessage(const std::string& a_subject, const std::string& a_body,
                                                 const std::string& a_action, const std::vector<JsonMember>& a_fields) {
  const LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  if (!player) return nullptr;
  auto message = New<Message>();
  message->Sender = player->id();
  message->Subject = a_subject;
  message->Body = a_body;
  if (!a_action.empty()) {
    message->Attachments = {New<Mailbox::Attachment>(a_action, std::vector{Json::Object(a_fields)}, false)};
  }
  return message;
}

Ref<Mailbox::Message> MailFactory::CreatePendingPurcahseMessage(const std::string& a_subject,
                                                                const std::string& a_body) {
  return CreateMessage(a_subject, a_body, "QorvPendingPurchase", {});
}

Ref<Mailbox::Message> MailFactory::CreatePNMessage(const std::string& a_contentName,
                                                   const Replacements& a_replacements) {
  Ref<Message> message = CreateMessage("", "", ACTION_PN, {});
  if (!message) return nullptr;
  message->PushNotificationContent = Message::PNContent::GetContentCopy(a_contentName);
  if (!message->PushNotificationContent) return message;
  for (const auto& [token, value] : a_replacements) {
    message->PushNotificationContent->m_contentReplacements[token] = value;
  }
  return message;
}

Ref<Mailbox::Message> MailFactory::CreateCustomerSupportNotice(std::string a_subject, const std::string& a_body,
                                                               const std::vector<Ref<SocialGift>>& a_gifts) {
  std::vector<JsonMember> goods;
  for (const Ref<SocialGift>& gift : a_gifts) goods.push_back({gift->SKU(), gift->Quantity()});
  if (a_subject.empty() && !goods.empty()) a_subject = KeyOf(MailboxManager::Get().MsgTextGift());
  return CreateMessage(a_subject, a_body, ACTION_GIFT, goods);
}

void MailFactory::CollectAutomaticMessages() {
  // The player's data is about to be replaced, which would undo the effects.
  if (ClientPort::Get().ReconnectingPlayer() || !Account::IsSettled()) return;
  MailboxManager& mailbox = MailboxManager::Get();
  std::vector<std::string> keys;  // copied first: collecting changes the mailbox
  for (const Ref<MessageData>& entry : mailbox.Mail()) {
    if (As<AutomaticMessage>(entry)) keys.push_back(entry->Key());
  }
  for (const std::string& key : keys) mailbox.CollectMessage(key, true);
}

}  // namespace qorv
