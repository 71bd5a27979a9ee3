// The player's mailbox. It looks for mail from time to time, and keeps the entries with the players who sent them.
// Beside mail it holds what exists on this client only: friend requests, gifts of friends, and goods that wait to be
// collected.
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

namespace qorv {

class IAuthUser;
class LocalizationText;
class LogSubSystem;
class RecurringWebRequest;
class Routine;

class MailboxManager : public MonoSingleton<MailboxManager>, public IMailboxManager {
  QORV_TYPE(MailboxManager, MonoSingleton<MailboxManager>)
 public:
  using Entries = std::vector<Ref<MailFactory::MessageData>>;
  using Senders = std::map<std::string, InterfaceRef<IAuthUser>>;  // by handle id; none until loaded
  // Whether it was sent, and to whom it could not be.
  using SendMessageCallback = std::function<void(bool, const std::vector<std::string>&)>;

  static constexpr float NEW_MAIL_CHECK_TIMER = 10;  // seconds
  static LogSubSystem& SubSys;

  ~MailboxManager() override;
  bool DestroyGameObjectOnQuit() const override { return false; }

  Event<> OnMailRead;                          // all of it
  Event<> OnMailRetrieved;                     // the senders, too
  Event<const std::string&> OnMessageDeleted;  // with its key
  Event<const std::string&> OnNotCollected;    // with its key: the post did not come through

  const Ref<LocalizationText>& MsgTextFriendRequest() const { return m_msgTextFriendRequest; }
  const Ref<LocalizationText>& MsgTextGeneric() const { return m_msgTextGeneric; }
  const Ref<LocalizationText>& MsgTextGift() const { return m_msgTextGift; }
  const Ref<LocalizationText>& MsgTextSocialGift() const { return m_msgTextSocialGift; }

  void Init() override;  // again for each account
  void Flush();          // goods that wait for the player who is signed in stay
  void DownloadMail();
  void PauseMailCheck();
  void ResumeMailCheck() { DownloadMail(); }

  bool HasMail() const { return !m_mail.empty(); }
  bool Holds(const std::string& a_key) const;
  bool HasUnreadMail() const;
  Entries Mail() const { return m_mail; }
  IAuthUser* GetSender(const std::string& a_id) const;  // none until loaded
  virtual const std::vector<std::string>& ViewedMail() const = 0;
  virtual void SetViewedMail(std::vector<std::string> a_keys) = 0;
  void MarkAllAsRead();

  // One that is there already stays.
  void AddMessage(Ref<MailFactory::MessageData> a_data, InterfaceRef<IAuthUser> a_sender);
  void CollectMessage(const std::string& a_key, bool a_silent);  // a silent one shows no failure
  // That the post does not come through, and to whoever waits for the entry.
  void TellNotCollected(const MailFactory::MessageData& a_entry);
  bool DeleteMessage(const std::string& a_key);  // false: it stays

  void SendCustomerSupportNotice(IAuthUser* a_toUser, const std::string& a_subject, const std::string& a_body,
                                 const std::vector<Ref<SocialGift>>& a_gifts, SendMessageCallback a_callback);
  void SendPNMessage(IAuthUser* a_toUser, const std::string& a_contentName,
                     const std::vector<std::pair<std::string, std::string>>& a_replacements);

  virtual void DisplayMessage(LocalizationText& a_text) = 0;

  void OnCreateInstance() override;
  void OnStarted() override;
  void OnDestroyed() override;

 protected:
  MailboxManager();
  // a_onRemoved: whether the mail service has deleted it, too. Not called for an unknown one.
  void RemoveMessage(const std::string& a_key, std::function<void(bool)> a_onRemoved);
  // Takes an entry out of the mailbox to be collected. a_onTaken: whether it is out; then it collects. Not called for
  // one that is not there any more. Without a connection it stays.
  void Take(const Ref<MailFactory::MessageData>& a_entry, std::function<void(bool)> a_onTaken);
  void SendMessage(const Ref<Mailbox::Message>& a_message, IAuthUser* a_toUser, SendMessageCallback a_callback);

 private:
  static Routine CheckMailCR(Ref<MailboxManager> a_self);
  void StartDownload();
  void ProcessDownloadedMessages(bool a_success, std::vector<Ref<Mailbox::Message>> a_messages);
  void ProcessMessage(const Ref<Mailbox::Message>& a_message);
  void Store(Ref<MailFactory::MessageData> a_data);
  void LoadSenders();
  void OnSendersLoaded();
  Entries::iterator Find(const std::string& a_key);
  void RemoveAll(const std::function<bool(const MailFactory::MessageData&)>& a_isGone);

  void OnBlockListUpdated();
  void OnFriendListUpdated();
  void OnFriendRequestsUpdated();

  // Set in the tree.
  bool m_showFriendRequestsInMailbox = false;
  bool m_showSocialGiftsInMailbox = false;
  Ref<LocalizationText> m_msgTextFriendRequest;
  Ref<LocalizationText> m_msgTextGeneric;
  Ref<LocalizationText> m_msgTextGift;
  Ref<LocalizationText> m_msgTextNetworkUnavailable;
  Ref<LocalizationText> m_msgTextSocialGift;

  Entries m_mail;  // in the order of their arrival
  std::vector<Ref<Mailbox::Message>> m_pendingMessages;
  Senders m_senders;
  Ref<MailFactory> m_mailFactory;
  Ref<RecurringWebRequest> m_recurringMailCheck;
  bool CheckNewMailOnly = false;
  bool m_misses = false;                          // an entry that the service still has
  std::set<std::string> m_removed;                // of this account: a download that began before may bring them again
  std::map<std::string, std::string> m_addedFor;  // the accounts of what was added here
};

}  // namespace qorv
