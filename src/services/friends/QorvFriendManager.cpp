#include "services/friends/QorvFriendManager.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "services/friends/SocialGift.h"

namespace qorv {

QORV_DESCRIBE(QorvFriendManager) {
  type.Implements<IFriendManager>();
}

void QorvFriendManager::GetFriendTown(IAuthUser* /*a_user*/, bool /*a_isGuildMate*/) {
  NotBuilt("QorvFriendManager::GetFriendTown");
}

void QorvFriendManager::NotifyGiftsReceived(const std::string& /*a_title*/, const std::string& /*a_body*/,
                                            const std::vector<Ref<SocialGift>>& /*a_gifts*/) {
  if (GiftsReceived) GiftsReceived();
}

}  // namespace qorv
