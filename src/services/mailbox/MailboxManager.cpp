#include "services/mailbox/MailboxManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(MailboxManager) {
  type.Implements<IMailboxManager>();
}

void MailboxManager::Init() {}

void MailboxManager::PauseMailCheck() {}

void MailboxManager::ResumeMailCheck() {}

}  // namespace qorv
