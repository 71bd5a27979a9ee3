// The few friends who share rewards, and the invitations to become one.
#pragma once

#include <functional>
#include <string>

#include "platform/instances/Singleton.h"

namespace qorv {

class CloseFriendsManager final : public Singleton<CloseFriendsManager> {
  QORV_TYPE(CloseFriendsManager, Singleton<CloseFriendsManager>)
 public:
  // The server checks the invitation.
  void AcceptCloseFriendInvite(const std::string& a_inviteSourceID, const std::string& a_inviteID);
  // Whoever was invited has accepted. Tells him, once the server has confirmed it.
  void ConfirmCloseFriendInvite(const std::string& a_inviteTargetID, const std::string& a_inviteID,
                                std::function<void()> a_onConfirmed);
  // The player would like to be his friend.
  void NotifyReceiverOfFriendRequest(const std::string& a_friendID);
};

}  // namespace qorv
