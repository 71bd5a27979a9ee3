#include "ui/mailbox/MailboxPanel.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "services/mailbox/MailboxManager.h"

namespace qorv {

QORV_DESCRIBE(MailboxPanel) {}

MailboxPanel* MailboxPanel::Instance() {
  return nullptr;
}
bool MailboxPanel::HasActions() {
  return MailboxManager::HasInstance() && MailboxManager::Instance()->HasUnreadMail();
}

void MailboxPanel::OpenFriendRequest(const std::string& /*a_playerHandleID*/) {
  NotBuilt("MailboxPanel::OpenFriendRequest");
}
void MailboxPanel::OpenGuildRequest(const std::string& /*a_playerHandleID*/) {
  NotBuilt("MailboxPanel::OpenGuildRequest");
}

}  // namespace qorv
