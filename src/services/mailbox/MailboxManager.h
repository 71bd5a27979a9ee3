// The player's mailbox. It looks for mail from time to time, and keeps the entries with the players who sent them.
// Beside mail it holds what exists on this client only: friend requests, gifts of friends, and goods that wait to be
// collected.
#pragma once

#include <functional>
#include <map>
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
class SocialGift;

class MailboxManager : public MonoSingleton<MailboxManager>, public IMailboxManager {
  QORV_TYPE(MailboxManager, MonoSingleton<MailboxManager>)
 public:
  using Entries = std::vector<Ref<MailFactory::MessageData>>;
  using Senders = std::map<std::string, InterfaceRef<IAuthUser>>;  // by handle id; none until loaded
  // Whether it was sent, and to whom.
  using SendMessageCallback = std::function<void(bool, const std::vector<std::string>&)>;

  ~MailboxManager() override;
  bool DestroyGameObjectOnQuit() const override { return false; }

  Event<> OnMailRead;                          // all of it
  Event<> OnMailRetrieved;                     // the senders, too
  Event<const std::string&> OnMessageDeleted;  // with its key

  void Init() override;  // again for each account
  void Flush();
  void DownloadMail();
  void PauseMailCheck();
  void ResumeMailCheck();

  bool HasMail() const;
  bool HasUnreadMail() const;
  Entries Mail() const;
  IAuthUser* GetSender(const std::string& a_id) const;  // none until loaded
  virtual const std::vector<std::string>& ViewedMail() const = 0;
  virtual void SetViewedMail(std::vector<std::string> a_keys) = 0;
  void MarkAllAsRead();

  // One that is there already stays.
  void AddMessage(Ref<MailFactory::MessageData> a_data, InterfaceRef<IAuthUser> a_sender);
  void CollectMessage(const std::string& a_key, bool a_silent);  // a silent one shows no failure
  void DeleteMessage(const std::string& a_key);

  void SendCustomerSupportNotice(IAuthUser* a_toUser, const std::string& a_subject, const std::string& a_body,
                                 const std::vector<Ref<SocialGift>>& a_gifts, SendMessageCallback a_callback);
  void SendPNMessage(IAuthUser* a_toUser, const std::string& a_contentName,
                     const std::vector<std::pair<std::string, std::string>>& a_replacements);

  virtual void DisplayMessage(LocalizationText& a_text) = 0;

 protected:
  MailboxManager();
  // a_onRemoved: whether the mail service has deleted it, too. Not called for an unknown one.
  void RemoveMessage(const std::string& a_key, std::function<void(bool)> a_onRemoved);
};

}  // namespace qorv
