// The few friends who share rewards, and the invitations to become one.
#pragma once

#include <string>

#include "platform/instances/Singleton.h"

namespace qorv {

class CloseFriendsManager final : public Singleton<CloseFriendsManager> {
  QORV_TYPE(CloseFriendsManager, Singleton<CloseFriendsManager>)
 public:
  // The server checks the invitation.
  void AcceptCloseFriendInvite(const std::string& a_inviteSourceID, const std::string& a_inviteID);
};

}  // namespace qorv
