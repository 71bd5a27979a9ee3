#include "services/mailbox/MailFactory.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(MailFactory) {}
QORV_DESCRIBE(MailFactory::MessageData) {
  type.In<MailFactory>();
}
QORV_DESCRIBE(MailFactory::OfflineMessage) {
  type.In<MailFactory>();
}
QORV_DESCRIBE(MailFactory::OnlineMessage) {
  type.In<MailFactory>();
}
QORV_DESCRIBE(MailFactory::AutomaticMessage) {
  type.In<MailFactory>();
}

}  // namespace qorv
