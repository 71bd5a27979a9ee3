// The player's mailbox. It looks for mail from time to time.
#pragma once

#include <string>

#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"

namespace qorv {

class MailboxManager : public MonoSingleton<MailboxManager>, public IMailboxManager {
  QORV_TYPE(MailboxManager, MonoSingleton<MailboxManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return false; }

  Event<> OnMailRead;
  Event<> OnMailRetrieved;
  Event<const std::string&> OnMessageDeleted;  // with its key

  void Init() override;
  void PauseMailCheck();
  void ResumeMailCheck();
  bool HasMail() const { return false; }
  bool HasUnreadMail() const { return false; }
};

}  // namespace qorv
