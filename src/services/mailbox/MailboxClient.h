// The client of the mail service. Callbacks are called later, on the main thread. Messages that the client must store
// are moved into a local cache when they are downloaded; all other functions look there first.
//
// Messages of the category "automatic" are processed without the player. Handlers carry out the actions, each one at
// most once until the program ends. When all actions have been carried out, the message is deleted.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <tuple>
#include <vector>

#include "engine/routines/Routine.h"
#include "net/QVWWW.h"
#include "platform/instances/Singleton.h"
#include "services/mailbox/MailboxCache.h"

namespace qorv {

class LogSubSystem;

namespace Mailbox {

class Client final : public Singleton<Client> {
  QORV_TYPE(Client, Singleton<Client>)
 public:
  static LogSubSystem& SubSys;

  enum class AutomaticResult : int32_t { NotHandled, Handled, Error };

  // Selects the messages to load.
  struct Filter {
    std::string text = "";
    bool onlyUnread = false;
    bool onlyHighPriority = false;
    bool includeContent = true;
    bool includeAutomatic = true;
    bool markAllRead = false;
  };
  using Messages = std::vector<Ref<Message>>;
  using ReceivedMailCallback = std::function<void(bool a_success, const Messages&)>;
  using ReceivedMessageCallback = std::function<void(bool a_success, const Ref<Message>&)>;
  using SendMessageCallback = std::function<void(bool a_success, const std::vector<std::string>& a_unresolved)>;
  using DeleteMessageCallback = std::function<void(bool a_success, const std::string& a_key)>;
  using ConsumeActionCallback =
      std::function<void(bool a_success, const std::string& a_key, const std::string& a_action)>;
  using ProcessAutomaticCallback = std::function<void(bool a_success)>;
  using AttachmentHandler = std::function<bool(const Attachment&)>;  // returns true if the action was carried out

  Client();

  // Must be called when an account signs in. Cancels requests of the previous account without calling their callbacks.
  void Initialize();
  const std::string& GetAppID() const { return m_appID; }

  // Messages that this download has moved into the cache are in the list twice, as the same object.
  void GetMail(ReceivedMailCallback a_callback, const Filter& a_filter);
  void GetMessage(ReceivedMessageCallback a_callback, const std::string& a_key);
  void SendMessage(const Message& a_message, const std::vector<std::string>& a_recipients,
                   SendMessageCallback a_callback);
  void DeleteMessage(const std::string& a_key, DeleteMessageCallback a_callback);
  // Returns true after DeleteMessage has failed because the player has deleted the message on another device.
  bool IsDeletedElsewhere(const std::string& a_key) const { return m_deletedElsewhere.contains(a_key); }
  void ConsumeAction(const std::string& a_key, const std::string& a_action, ConsumeActionCallback a_callback);

  void AddAutomaticActionHandler(const std::string& a_action, AttachmentHandler a_handler);
  void ClearAutomaticActionHandlers(const std::string& a_action) { m_automaticHandlers.erase(a_action); }
  // Returns false if it is already running.
  bool ProcessAutomaticMail(ProcessAutomaticCallback a_callback);
  AutomaticResult HandleAutomaticMessage(const Message& a_message);

 private:
  Ref<QVWWW::Request> Post(const std::string& a_method, WebForm a_form) const;
  static Routine GetMailCR(Ref<Client> a_self, ReceivedMailCallback a_callback, Filter a_filter);
  static Routine MoveToCacheCR(Ref<Client> a_self, std::string a_cid, std::shared_ptr<Messages> a_result);
  static Routine GetMessageCR(Ref<Client> a_self, ReceivedMessageCallback a_callback, std::string a_key);
  static Routine SendMessageCR(Ref<QVWWW::Request> a_request, std::vector<std::string> a_recipients,
                               SendMessageCallback a_callback);
  static Routine DeleteMessageCR(Ref<Client> a_self, std::string a_key, DeleteMessageCallback a_callback);
  static Routine ConsumeActionCR(Ref<Client> a_self, std::string a_key, std::string a_action,
                                 ConsumeActionCallback a_callback);
  bool ConsumeCached(Message& a_message, const std::string& a_action);

  std::string m_appID;
  std::string m_serverBaseURL;
  ProcessAutomaticCallback m_automaticCallback;
  std::map<std::string, std::vector<AttachmentHandler>> m_automaticHandlers;  // by action
  std::set<std::tuple<std::string, std::string, std::string>> m_carriedOut;   // account, message, action
  std::set<std::string> m_deletedElsewhere;                                   // message keys
  LocalCache m_localCache;
};

}  // namespace Mailbox
QORV_ENUM(Mailbox::Client::AutomaticResult)

}  // namespace qorv
