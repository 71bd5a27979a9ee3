#include "services/chat/GuildChatNotificationPoller.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(GuildChatNotificationPoller) {}

}  // namespace qorv
