#include "services/friends/QorvFriendManager.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvFriendManager) {
  type.Implements<IFriendManager>();
}

void QorvFriendManager::GetFriendTown(IAuthUser* /*a_user*/, bool /*a_isGuildMate*/) {
  NotBuilt("QorvFriendManager::GetFriendTown");
}

}  // namespace qorv
