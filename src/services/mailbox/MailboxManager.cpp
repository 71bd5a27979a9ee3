#include "services/mailbox/MailboxManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/routines/Routine.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/Reachability.h"
#include "net/RecurringWebRequest.h"
#include "net/ServerActionManager.h"
#include "platform/instances/CoreManagers.h"
#include "platform/tasks/Runnable.h"
#include "platform/types/TypeExtension.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/friends/SocialGift.h"
#include "services/login/LoginIDs.h"
#include "services/mailbox/MailboxClient.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/ClientPort.h"
#include "store/purchases/Creator.h"
#include "store/purchases/TransactionReceiptDB.h"

namespace qorv {

QORV_DESCRIBE(MailboxManager) {
  type.Implements<IMailboxManager>();
  QORV_FIELDS(m_showFriendRequestsInMailbox, m_showSocialGiftsInMailbox, m_msgTextFriendRequest, m_msgTextGeneric,
              m_msgTextGift, m_msgTextNetworkUnavailable, m_msgTextSocialGift);
}

using MessageData = MailFactory::MessageData;

LogSubSystem& MailboxManager::SubSys = LogSubSystem::Create("MAILBOX", LogLevel::All);

MailboxManager::MailboxManager() = default;
MailboxManager::~MailboxManager() = default;

void MailboxManager::OnCreateInstance() {
  m_mailFactory = As<MailFactory>(TypeExtension::FindDerivedType(MailFactory::StaticType()).Create());
}
void MailboxManager::OnStarted() {
  LocalPlayerHandle::OnBlockListUpdated.Add(this, &MailboxManager::OnBlockListUpdated);
  LocalPlayerHandle::OnFriendListUpdated.Add(this, &MailboxManager::OnFriendListUpdated);
  LocalPlayerHandle::OnFriendRequestsUpdated.Add(this, &MailboxManager::OnFriendRequestsUpdated);
}

void MailboxManager::Init() {
  // These mails were being collected when the program ended. They replace messages of another account.
  m_pendingMessages = m_collecting.GetEntries(LoginIDs::CID());
  m_removed.clear();
  Flush();
  Mailbox::Client::Get().Initialize();
  for (const OwedProduct& product : TransactionReceiptDB::Get().GetOwed()) {
    // The program ended before the mail was deleted or before its goods were granted. Owed goods are requested
    // separately, so the mail can be deleted.
    if (!product.mailKey.empty() && m_removed.insert(product.mailKey).second) {
      Mailbox::Client::Get().DeleteMessage(product.mailKey, nullptr);
    }
  }
  DownloadMail();
  OnBlockListUpdated();
  OnFriendListUpdated();
  OnFriendRequestsUpdated();
}

void MailboxManager::Flush() {
  const std::string cid = LoginIDs::CID();
  std::erase_if(m_mail, [&](const Ref<MessageData>& a_entry) {
    const auto added = m_addedFor.find(a_entry->Key());
    const bool waits = As<MailFactory::OfflineMessage>(a_entry) && !As<MailFactory::FriendMessage>(a_entry);
    return !waits || added == m_addedFor.end() || added->second != cid;
  });
  m_senders.clear();
  CheckNewMailOnly = false;
}

// --- Downloads ---

void MailboxManager::DownloadMail() {
  if (!m_recurringMailCheck) {
    m_recurringMailCheck = New<RecurringWebRequest>(
        NEW_MAIL_CHECK_TIMER * 1000, [this] { return CheckMailCR(this); }, "RecurringMailCheck");
  }
  if (!m_recurringMailCheck->IsRunning()) m_recurringMailCheck->Start();
}
void MailboxManager::PauseMailCheck() {
  if (m_recurringMailCheck) m_recurringMailCheck->Stop();
}

// Only starts the download, without waiting for it.
Routine MailboxManager::CheckMailCR(Ref<MailboxManager> a_self) {
  a_self->StartDownload();
  co_await NextFrame();
}

// If the player was loaded again, another device may have read or collected some of the mail.
void MailboxManager::StartDownload() {
  const Ref<PlayerData> player(PlayerData::Current());
  const bool isReloaded = std::exchange(m_player, player) != player;
  const bool onlyNew = !std::exchange(m_misses, false) && CheckNewMailOnly && !isReloaded;
  Mailbox::Client::Get().GetMail(
      [self = Ref<MailboxManager>(this), onlyNew](bool a_success, const Mailbox::Client::Messages& a_messages) {
        if (!self) return;
        if (a_success && !onlyNew) self->RemoveMissing(a_messages);
        self->ProcessDownloadedMessages(a_success, a_messages);
      },
      {.onlyUnread = onlyNew, .markAllRead = true});
}

static bool HasOwedGifts(const MessageData& a_entry) {
  return std::ranges::any_of(TransactionReceiptDB::Get().GetOwed(),
                             [&](const OwedProduct& a_gift) { return a_gift.mailKey == a_entry.Key(); });
}

// Removes mail that another device has deleted. Mail that was deleted by this device and could not be collected stays.
void MailboxManager::RemoveMissing(const std::vector<Ref<Mailbox::Message>>& a_all) {
  std::erase_if(m_mail, [&](const Ref<MessageData>& a_entry) {
    const std::string& key = a_entry->Key();
    return dynamic_cast<const MailFactory::OnlineMessage*>(a_entry.Get()) && !HasOwedGifts(*a_entry) &&
           !m_collecting.GetMessage(LoginIDs::CID(), key) &&
           std::ranges::none_of(a_all, [&](const Ref<Mailbox::Message>& a_mail) { return a_mail->Key == key; });
  });
}

void MailboxManager::ProcessDownloadedMessages(bool a_success, std::vector<Ref<Mailbox::Message>> a_messages) {
  CheckNewMailOnly = a_success;
  if (!a_success) return;
  std::ranges::move(std::exchange(m_pendingMessages, {}), std::back_inserter(a_messages));
  for (const Ref<Mailbox::Message>& message : a_messages) {
    try {
      ProcessMessage(message);
    } catch (const std::exception& error) {
      log::Final(SubSys.Error() + "Mail " + message->Key + " is left out: " + LogText(error));
    }
  }
  LoadSenders();
}

void MailboxManager::ProcessMessage(const Ref<Mailbox::Message>& a_message) {
  using Result = Mailbox::Client::AutomaticResult;
  if (m_removed.contains(a_message->Key)) return;
  const Result result = Mailbox::Client::Get().HandleAutomaticMessage(*a_message);
  if (result == Result::Handled) return;
  const Ref<MessageData> data = result == Result::NotHandled ? m_mailFactory->ExtractMessageData(*a_message) : nullptr;
  data ? Store(data) : m_pendingMessages.push_back(a_message);
}

MailboxManager::Entries::iterator MailboxManager::Find(const std::string& a_key) {
  return std::ranges::find(m_mail, a_key, [](const Ref<MessageData>& a_entry) { return a_entry->Key(); });
}

void MailboxManager::Store(Ref<MessageData> a_data) {
  if (!a_data->Sender().empty()) m_senders.try_emplace(a_data->Sender());
  const auto known = Find(a_data->Key());
  known == m_mail.end() ? m_mail.push_back(std::move(a_data)) : void(*known = std::move(a_data));
}

static InterfaceRef<IAuthUser> AuthUser(const InterfaceRef<IPlatformUserProfile>& a_user) {
  auto* user = As<IAuthUser>(a_user.Holder());
  return user ? InterfaceRef<IAuthUser>(a_user.Holder(), user) : nullptr;
}

void MailboxManager::LoadSenders() {
  std::vector<std::string> ids;
  for (const auto& [id, user] : m_senders) ids.push_back(id);
  IUserManager* users = CoreManagers::UserManager();
  if (ids.empty() || !users) return OnSendersLoaded();
  users->LoadUsers(ids, [self = Ref<MailboxManager>(this)](const PlatformUsers& a_users) {
    if (!self) return;
    for (const InterfaceRef<IPlatformUserProfile>& user : a_users) {
      const InterfaceRef<IAuthUser> sender = AuthUser(user);
      if (sender && sender->playerHandle()) self->m_senders[sender->playerHandle()->id()] = sender;
    }
    self->OnSendersLoaded();
  });
}
void MailboxManager::OnSendersLoaded() {
  MailFactory::CollectAutomaticMessages();
  OnMailRetrieved.Raise();
}

// --- Entries ---

bool MailboxManager::Holds(const std::string& a_key) const {
  return std::ranges::any_of(m_mail, [&](const Ref<MessageData>& a_entry) { return a_entry->Key() == a_key; });
}
bool MailboxManager::HasUnreadMail() const {
  const std::vector<std::string>& viewed = ViewedMail();
  return std::ranges::any_of(m_mail, [&](const Ref<MessageData>& a_entry) {
    return !a_entry->IsHidden() && std::ranges::find(viewed, a_entry->Key()) == viewed.end();
  });
}
void MailboxManager::MarkAllAsRead() {
  std::vector<std::string> keys;
  for (const Ref<MessageData>& entry : m_mail) {
    if (!entry->IsHidden()) keys.push_back(entry->Key());
  }
  SetViewedMail(std::move(keys));
  OnMailRead.Raise();
}

IAuthUser* MailboxManager::GetSender(const std::string& a_id) const {
  const auto found = m_senders.find(a_id);
  return found == m_senders.end() ? nullptr : found->second.Get();
}

void MailboxManager::AddMessage(Ref<MessageData> a_data, InterfaceRef<IAuthUser> a_sender) {
  if (!a_data || Find(a_data->Key()) != m_mail.end()) return;
  m_addedFor[a_data->Key()] = LoginIDs::CID();
  if (a_sender && !a_data->Sender().empty()) m_senders[a_data->Sender()] = std::move(a_sender);
  m_mail.push_back(std::move(a_data));
}

// Tries to delete the message twice, because the first response may get lost. If the service still has the message, the
// next check downloads it again.
void MailboxManager::RemoveMessage(const std::string& a_key, std::function<void(bool)> a_onRemoved) {
  const auto found = Find(a_key);
  if (found == m_mail.end()) return;
  const std::string key = a_key;  // copied: a_key may be a reference into the entry
  const Ref<MessageData> entry = *found;
  m_mail.erase(found);
  // Without a_onRemoved, the message is not being collected. It must not return at the next start.
  if (!a_onRemoved) m_collecting.DeleteMessage(LoginIDs::CID(), key);
  OnMessageDeleted.Raise(key);
  // The service has already deleted the message if the entry has returned because it could not be collected.
  if (As<MailFactory::OfflineMessage>(entry) || !m_removed.insert(key).second) {
    if (a_onRemoved) a_onRemoved(true);
    return;
  }
  Mailbox::Client& client = Mailbox::Client::Get();
  const auto report = [self = Ref<MailboxManager>(this), a_onRemoved](bool a_isDeleted, const std::string& a_deleted) {
    if (!a_isDeleted && self && !Mailbox::Client::Get().IsDeletedElsewhere(a_deleted)) {
      self->m_removed.erase(a_deleted);
      self->m_misses = true;
    }
    if (a_onRemoved) a_onRemoved(a_isDeleted);
  };
  client.DeleteMessage(key, [report](bool a_isDeleted, const std::string& a_deleted) {
    if (a_isDeleted || Mailbox::Client::Get().IsDeletedElsewhere(a_deleted)) return report(a_isDeleted, a_deleted);
    Mailbox::Client::Get().DeleteMessage(a_deleted, report);
  });
}

// Records the gifts of a mail as owed, before the mail is deleted. Gifts that the game server grants remain owed until
// it has done so; RemoveOwedGifts removes the others, or all of them.
static void RecordOwedGifts(const MessageData& a_entry) {
  const auto* notice = dynamic_cast<const MailFactory::CustomerSupportMessage*>(&a_entry);
  for (const Ref<SocialGift>& gift : notice ? notice->Gifts() : std::vector<Ref<SocialGift>>()) {
    TransactionReceiptDB::Get().AddOwed({a_entry.Key(), gift->SKU(), gift->Quantity(), "", a_entry.Key()});
  }
}
static void RemoveOwedGifts(const MessageData& a_entry, bool a_all) {
  const auto* notice = dynamic_cast<const MailFactory::CustomerSupportMessage*>(&a_entry);
  for (const Ref<SocialGift>& gift : notice ? notice->Gifts() : std::vector<Ref<SocialGift>>()) {
    const auto* creator = Factory::ItemFactory().GetCreator<Creator>(gift->SKU());
    if (a_all || !creator || !creator->UsesServer()) TransactionReceiptDB::Get().RemoveOwed(a_entry.Key(), gift->SKU());
  }
}

// Stores the claimed mail on the device if it needs a copy. Automatic mails are collected one directly after the other,
// so the first of them also stores the others. This writes the file only once.
void MailboxManager::StoreCopies(const MessageData& a_claimed) {
  const std::string account = LoginIDs::CID();
  const auto* claimed = dynamic_cast<const MailFactory::OnlineMessage*>(&a_claimed);
  if (!claimed || !claimed->NeedsCopy() || m_collecting.GetMessage(account, claimed->Key())) return;
  m_collecting.Put(account, claimed->Source());
  const bool isAutomatic = dynamic_cast<const MailFactory::AutomaticMessage*>(claimed) != nullptr;
  for (const Ref<MessageData>& entry : m_mail) {
    const auto* other = dynamic_cast<const MailFactory::AutomaticMessage*>(entry.Get());
    if (isAutomatic && other && other->NeedsCopy()) m_collecting.Put(account, other->Source());
  }
  m_collecting.SaveCurrentList();
}

void MailboxManager::ClaimMessage(const Ref<MessageData>& a_entry, std::function<void(bool)> a_onClaimed) {
  if (!Holds(a_entry->Key())) return;
  const bool needsService = !As<MailFactory::OfflineMessage>(a_entry);
  if (needsService && !IsFullConnection(Reachability::CurrentStatus())) return a_onClaimed(false);
  // If the disk is full, the entry is collected anyway.
  Guarded(this, "recording the gifts of a mail", [&] { RecordOwedGifts(*a_entry); });
  StoreCopies(*a_entry);
  const auto onRemoved = [self = Ref<MailboxManager>(this), a_entry, a_onClaimed](bool a_isRemoved) {
    // Without a response, the mail may still have been deleted, but its effect must not get lost.
    if (!a_isRemoved) self->FinishCollecting(a_entry, false);
    a_onClaimed(a_isRemoved);
    if (!a_isRemoved) return;
    RemoveOwedGifts(*a_entry, false);
    if (!a_entry->IsPending) self->FinishCollecting(a_entry, true);
  };
  RemoveMessage(a_entry->Key(), onRemoved);
}
void MailboxManager::FinishCollecting(const Ref<MessageData>& a_entry, bool a_isDone) {
  const std::string account = LoginIDs::CID();
  const bool isCollectedElsewhere = Mailbox::Client::Get().IsDeletedElsewhere(a_entry->Key());
  if (isCollectedElsewhere) RemoveOwedGifts(*a_entry, true);
  if (a_isDone || isCollectedElsewhere) {
    m_collecting.DeleteMessage(account, a_entry->Key());
  } else if (m_collecting.GetMessage(account, a_entry->Key()) || HasOwedGifts(*a_entry)) {
    AddMessage(a_entry, nullptr);
  }
}
void MailboxManager::CollectMessage(const std::string& a_key, bool a_silent) {
  const auto found = Find(a_key);
  if (found == m_mail.end()) return;
  ClaimMessage(*found, [self = Ref<MailboxManager>(this), entry = *found, a_silent](bool a_isClaimed) {
    if (a_isClaimed) return entry->Collect();
    if (!a_silent && self) self->TellNotCollected(*entry);
  });
}
void MailboxManager::TellNotCollected(const MessageData& a_entry) {
  // If the letters have been closed meanwhile, the message could cover a fight.
  const bool isOpen = OnNotCollected.Has();
  if (Mailbox::Client::Get().IsDeletedElsewhere(a_entry.Key())) {
    // The goods are missing in this device's copy of the player.
    ServerActionManager* actions = isOpen ? ServerActionManager::Instance() : nullptr;
    actions ? actions->Disconnected(ServerActionManager::ConnectionProblem::SyncError, "MailboxManager")
            : ClientPort::Get().ReloadWhenIdle();
  } else if (m_msgTextNetworkUnavailable && isOpen) {
    DisplayMessage(*m_msgTextNetworkUnavailable);
  }
  OnNotCollected.Raise(a_entry.Key());
}

bool MailboxManager::DeleteMessage(const std::string& a_key) {
  const auto found = Find(a_key);
  if (found == m_mail.end()) return true;
  if (!Ref<MessageData>(*found)->OnDelete()) return false;
  RemoveMessage(a_key, nullptr);
  return true;
}

void MailboxManager::RemoveAll(const std::function<bool(const MessageData&)>& a_isGone) {
  for (const Ref<MessageData>& entry : Entries(m_mail)) {
    if (a_isGone(*entry)) RemoveMessage(entry->Key(), nullptr);
  }
}

// --- Sending messages ---

void MailboxManager::SendMessage(const Ref<Mailbox::Message>& a_message, IAuthUser* a_toUser,
                                 SendMessageCallback a_callback) {
  if (!a_message) return;
  if (!a_toUser) {
    if (a_callback) a_callback(false, {});
    return;
  }
  if (!a_toUser->playerHandle()) throw std::invalid_argument("a_toUser must have a PlayerHandle");
  Mailbox::Client::Get().SendMessage(*a_message, {a_toUser->playerHandle()->id()}, std::move(a_callback));
}

void MailboxManager::SendCustomerSupportNotice(IAuthUser* a_toUser, const std::string& a_subject,
                                               const std::string& a_body, const std::vector<Ref<SocialGift>>& a_gifts,
                                               SendMessageCallback a_callback) {
  SendMessage(MailFactory::CreateCustomerSupportNotice(a_subject, a_body, a_gifts), a_toUser, std::move(a_callback));
}
void MailboxManager::SendPNMessage(IAuthUser* a_toUser, const std::string& a_contentName,
                                   const std::vector<std::pair<std::string, std::string>>& a_replacements) {
  SendMessage(MailFactory::CreatePNMessage(a_contentName, a_replacements), a_toUser, nullptr);
}

// --- Friends ---

using Relationship = LocalPlayerHandle::Relationship;

static bool IsAmong(const PlatformUsers& a_users, const std::string& a_id) {
  return std::ranges::any_of(
      a_users, [&](const InterfaceRef<IPlatformUserProfile>& a_user) { return a_user && a_user->id() == a_id; });
}

void MailboxManager::OnBlockListUpdated() {
  Runnable::Run(RemoveBlockedMailCR(this), "RemoveBlockedMail");
}
// Waits until the service has answered, because a refused block is listed until then and must not delete mails.
Routine MailboxManager::RemoveBlockedMailCR(Ref<MailboxManager> a_self) {
  co_await While([] { return LocalPlayerHandle::PauseRelationshipPolling::IsPaused(); });
  LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  if (!player) co_return;
  player->LoadUsersByRelationship(Relationship::BlockedUser, [a_self](const PlatformUsers& a_blocked) {
    if (a_self) a_self->RemoveAll([&](const MessageData& a_entry) { return IsAmong(a_blocked, a_entry.Sender()); });
  });
}

void MailboxManager::OnFriendListUpdated() {
  LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  if (!player || !m_showSocialGiftsInMailbox) return;
  const auto isGift = [](const MessageData& a_entry) {
    return a_entry.Key().starts_with(MailFactory::SocialGiftReceipt::KEY_PREFIX);
  };
  if (player->SocialGifts().empty()) return RemoveAll(isGift);
  player->LoadUsersByRelationship(
      Relationship::Friend, [self = Ref<MailboxManager>(this), isGift](const PlatformUsers& a_friends) {
        const LocalPlayerHandle* receiver = QorvUserManager::LocalPlayerHandle();
        if (!self || !receiver) return;
        self->RemoveAll([&](const MessageData& a_entry) {
          return isGift(a_entry) &&
                 (!IsAmong(a_friends, a_entry.Sender()) || !receiver->HasGift(self->GetSender(a_entry.Sender())));
        });
        for (const InterfaceRef<IPlatformUserProfile>& user : a_friends) {
          const InterfaceRef<IAuthUser> giver = AuthUser(user);
          if (giver && receiver->HasGift(giver.Get()))
            self->AddMessage(New<MailFactory::SocialGiftReceipt>(*giver), giver);
        }
      });
}

void MailboxManager::OnFriendRequestsUpdated() {
  LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  if (!player || !m_showFriendRequestsInMailbox) return;
  player->LoadUsersByRelationship(Relationship::FriendRequest, [self = Ref<MailboxManager>(this)](
                                                                   const PlatformUsers& a_askers) {
    const LocalPlayerHandle* asked = QorvUserManager::LocalPlayerHandle();
    if (!self || !asked) return;
    self->RemoveAll([&](const MessageData& a_entry) {
      return a_entry.Key().starts_with(MailFactory::FriendRequest::KEY_PREFIX) && !IsAmong(a_askers, a_entry.Sender());
    });
    for (const InterfaceRef<IPlatformUserProfile>& user : a_askers) {
      const InterfaceRef<IAuthUser> asker = AuthUser(user);
      if (asker && asked->HasFriendRequest(asker.Get())) {  // false if the player has answered the request meanwhile
        self->AddMessage(New<MailFactory::FriendRequest>(*asker), asker);
      }
    }
  });
}

}  // namespace qorv
