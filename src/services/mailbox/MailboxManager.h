// The player's mailbox. Checks for new mail regularly, and stores the entries and their senders. It also contains
// entries that exist only on this device: friend requests, gifts of friends, and purchases that can be collected.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"
#include "services/mailbox/MailFactory.h"
#include "services/mailbox/MailboxCache.h"

namespace qorv {

class IAuthUser;
class LocalizationText;
class LogSubSystem;
class PlayerData;
class RecurringWebRequest;
class Routine;

class MailboxManager : public MonoSingleton<MailboxManager>, public IMailboxManager {
  QORV_TYPE(MailboxManager, MonoSingleton<MailboxManager>)
 public:
  using Entries = std::vector<Ref<MailFactory::MessageData>>;
  using Senders = std::map<std::string, InterfaceRef<IAuthUser>>;  // by handle id; null until loaded
  // Gets whether the message was sent, and the recipients that were not found.
  using SendMessageCallback = std::function<void(bool, const std::vector<std::string>&)>;

  static constexpr float NEW_MAIL_CHECK_TIMER = 10;  // seconds
  static LogSubSystem& SubSys;

  ~MailboxManager() override;
  bool DestroyGameObjectOnQuit() const override { return false; }

  Event<> OnMailRead;                          // raised after all mail was marked as read
  Event<> OnMailRetrieved;                     // raised after a download, when the senders have been loaded
  Event<const std::string&> OnMessageDeleted;  // with the key of the message
  Event<const std::string&> OnNotCollected;    // with the key of the message; raised after a failure

  const Ref<LocalizationText>& MsgTextFriendRequest() const { return m_msgTextFriendRequest; }
  const Ref<LocalizationText>& MsgTextGeneric() const { return m_msgTextGeneric; }
  const Ref<LocalizationText>& MsgTextGift() const { return m_msgTextGift; }
  const Ref<LocalizationText>& MsgTextSocialGift() const { return m_msgTextSocialGift; }

  void Init() override;  // must be called for each account
  void Flush();          // removes all entries except the current account's purchases
  void DownloadMail();
  void PauseMailCheck();
  void ResumeMailCheck() { DownloadMail(); }

  bool IsReachable() const { return CheckNewMailOnly; }  // the latest download has succeeded
  bool HasMail() const { return !m_mail.empty(); }
  bool Holds(const std::string& a_key) const;
  bool HasUnreadMail() const;
  Entries Mail() const { return m_mail; }
  IAuthUser* GetSender(const std::string& a_id) const;  // null until loaded
  virtual const std::vector<std::string>& ViewedMail() const = 0;
  virtual void SetViewedMail(std::vector<std::string> a_keys) = 0;
  void MarkAllAsRead();

  // Does nothing if an entry with the same key exists. If a_sender is null, the known sender is kept.
  void AddMessage(Ref<MailFactory::MessageData> a_data, InterfaceRef<IAuthUser> a_sender);
  void CollectMessage(const std::string& a_key, bool a_silent);  // a_silent: show no message after a failure
  // Ends the collection of an entry whose IsPending is true. If a_isDone is false, the entry returns to the mailbox.
  void FinishCollecting(const Ref<MailFactory::MessageData>& a_entry, bool a_isDone);
  // If a screen listens to OnNotCollected, shows that the mail service cannot be reached, or that the player has
  // collected the entry on another device. Raises OnNotCollected.
  void TellNotCollected(const MailFactory::MessageData& a_entry);
  bool DeleteMessage(const std::string& a_key);  // returns false if the entry cannot be deleted

  void SendCustomerSupportNotice(IAuthUser* a_toUser, const std::string& a_subject, const std::string& a_body,
                                 const std::vector<Ref<SocialGift>>& a_gifts, SendMessageCallback a_callback);
  void SendPNMessage(IAuthUser* a_toUser, const std::string& a_contentName,
                     const std::vector<std::pair<std::string, std::string>>& a_replacements);

  virtual void DisplayMessage(LocalizationText& a_text) = 0;

  void OnCreateInstance() override;
  void OnStarted() override;

 protected:
  MailboxManager();
  // a_onRemoved gets whether the message was also deleted at the mail service. It is not called if the key is unknown.
  void RemoveMessage(const std::string& a_key, std::function<void(bool)> a_onRemoved);
  // Removes an entry from the mailbox so that it can be collected. a_onClaimed gets true if that succeeded, and must
  // then call Collect. It gets false if the message could not be deleted at the mail service, and is not called if the
  // entry no longer exists.
  void ClaimMessage(const Ref<MailFactory::MessageData>& a_entry, std::function<void(bool)> a_onClaimed);
  void SendMessage(const Ref<Mailbox::Message>& a_message, IAuthUser* a_toUser, SendMessageCallback a_callback);

 private:
  static Routine CheckMailCR(Ref<MailboxManager> a_self);
  void StartDownload();
  void RemoveMissing(const std::vector<Ref<Mailbox::Message>>& a_all);
  void ProcessDownloadedMessages(bool a_success, std::vector<Ref<Mailbox::Message>> a_messages);
  void ProcessMessage(const Ref<Mailbox::Message>& a_message);
  void Store(Ref<MailFactory::MessageData> a_data);
  void LoadSenders();
  void OnSendersLoaded();
  Entries::iterator Find(const std::string& a_key);
  void RemoveAll(const std::function<bool(const MailFactory::MessageData&)>& a_isGone);
  void StoreCopies(const MailFactory::MessageData& a_claimed);

  void OnBlockListUpdated();
  static Routine RemoveBlockedMailCR(Ref<MailboxManager> a_self);
  void OnFriendListUpdated();
  void OnFriendRequestsUpdated();

  // Set by the .tree file.
  bool m_showFriendRequestsInMailbox = false;
  bool m_showSocialGiftsInMailbox = false;
  Ref<LocalizationText> m_msgTextFriendRequest;
  Ref<LocalizationText> m_msgTextGeneric;
  Ref<LocalizationText> m_msgTextGift;
  Ref<LocalizationText> m_msgTextNetworkUnavailable;
  Ref<LocalizationText> m_msgTextSocialGift;

  Entries m_mail;  // in the order of arrival
  std::vector<Ref<Mailbox::Message>> m_pendingMessages;
  Senders m_senders;
  Ref<MailFactory> m_mailFactory;
  Ref<RecurringWebRequest> m_recurringMailCheck;
  bool CheckNewMailOnly = false;
  bool m_misses = false;                          // a message could not be deleted; the next check must load all mail
  Ref<PlayerData> m_player;                       // at the last check
  std::set<std::string> m_removed;                // keys of deleted messages; a running download may still contain them
  std::map<std::string, std::string> m_addedFor;  // account ids by the keys of entries that were added by AddMessage
  // Mails that are being collected and whose NeedsCopy is true. They are deleted at the service first, so they are
  // stored on the device until the game server has processed them.
  Mailbox::LocalCache m_collecting{"MailboxCollecting_"};
};

}  // namespace qorv
