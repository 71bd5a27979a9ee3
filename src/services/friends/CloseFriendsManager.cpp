#include "services/friends/CloseFriendsManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CloseFriendsManager) {}

void CloseFriendsManager::AcceptCloseFriendInvite(const std::string&, const std::string&) {}

}  // namespace qorv
