#include "services/friends/CloseFriendsManager.h"

#include "foundation/types/Describe.h"
#include "net/QVServiceClient.h"

namespace qorv {

QORV_DESCRIBE(CloseFriendsManager) {}

void CloseFriendsManager::AcceptCloseFriendInvite(const std::string&, const std::string&) {}
void CloseFriendsManager::NotifyReceiverOfFriendRequest(const std::string&) {}

void CloseFriendsManager::ConfirmCloseFriendInvite(const std::string& a_inviteTargetID, const std::string& a_inviteID,
                                                   std::function<void()> a_onConfirmed) {
  QVServiceClient::Request(
      "CloseFriendsAPI/ConfirmCloseFriendInvite", {{"a_inviteTargetID", a_inviteTargetID}, {"a_inviteID", a_inviteID}},
      [a_inviteTargetID, a_onConfirmed](const QVServiceClient::ServiceResponse* a_response) {
        if (!a_response || a_response->StatusCode != QVServiceClient::OK) return;
        QVServiceClient::Request("CloseFriendsAPI/SendCloseFriendAcceptInvitePN", {{"a_friendID", a_inviteTargetID}});
        if (a_onConfirmed) a_onConfirmed();
      });
}

}  // namespace qorv
