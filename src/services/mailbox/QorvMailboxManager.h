// The game's mailbox manager.
#pragma once

#include "services/mailbox/MailboxManager.h"

namespace qorv {

class QorvMailboxManager final : public MailboxManager {
  QORV_TYPE(QorvMailboxManager, MailboxManager)
};

}  // namespace qorv
