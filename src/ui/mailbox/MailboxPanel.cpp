#include "ui/mailbox/MailboxPanel.h"

#include "services/mailbox/MailboxManager.h"

namespace qorv {

bool MailboxPanel::HasActions() {
  return MailboxManager::HasInstance() && MailboxManager::Instance()->HasUnreadMail();
}

}  // namespace qorv
