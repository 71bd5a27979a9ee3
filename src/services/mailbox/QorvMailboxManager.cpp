#include "services/mailbox/QorvMailboxManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvMailboxManager) {}

}  // namespace qorv
