// The client of the mail service. Every answer comes later, in the main thread. Messages that the service has the
// client keep are moved into its cache with the download that brings them, and all else looks there first.
//
// Mail of the category "automatic" is for programs: handlers carry out what it brings, each once in a run, and it goes.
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

  // What is asked for. A callback may be empty.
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
  using AttachmentHandler = std::function<bool(const Attachment&)>;  // whether it was carried out

  Client();

  // For the account that is signed in. What is under way for another one never reports.
  void Initialize();
  const std::string& GetAppID() const { return m_appID; }

  // A message that was moved into the cache is in the list twice, as one object.
  void GetMail(ReceivedMailCallback a_callback, const Filter& a_filter);
  void GetMessage(ReceivedMessageCallback a_callback, const std::string& a_key);
  void SendMessage(const Message& a_message, const std::vector<std::string>& a_recipients,
                   SendMessageCallback a_callback);
  void DeleteMessage(const std::string& a_key, DeleteMessageCallback a_callback);
  void ConsumeAction(const std::string& a_key, const std::string& a_action, ConsumeActionCallback a_callback);

  void AddAutomaticActionHandler(const std::string& a_action, AttachmentHandler a_handler);
  void ClearAutomaticActionHandlers(const std::string& a_action) { m_automaticHandlers.erase(a_action); }
  // False while one is under way.
  bool ProcessAutomaticMail(ProcessAutomaticCallback a_callback);
  AutomaticResult HandleAutomaticMessage(const Message& a_message);

 private:
  Ref<QVWWW::Request> Post(const std::string& a_method, WebForm a_form) const;
  static Routine GetMailCR(Ref<Client> a_self, ReceivedMailCallback a_callback, Filter a_filter);
  static Routine TakeOverCR(Ref<Client> a_self, std::string a_cid, std::shared_ptr<Messages> a_result);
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
  std::map<std::string, std::vector<AttachmentHandler>> m_automaticHandlers;  // by actions
  std::set<std::tuple<std::string, std::string, std::string>> m_carriedOut;   // account, message, action
  LocalCache m_localCache;
};

}  // namespace Mailbox
QORV_ENUM(Mailbox::Client::AutomaticResult)

}  // namespace qorv
