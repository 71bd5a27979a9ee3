// Commands for close friends: invitations, rewards and the current state. Friends are identified by their displayed
// names, unless stated otherwise.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class CloseFriendCommands final : public Object {
  QORV_TYPE(CloseFriendCommands, Object)
 public:
  static void InviteCloseFriend(const std::string& a_inviteTargetName, int32_t a_slotIndex, bool a_isNewUser);
  static void AcceptCloseFriendInvite(const std::string& a_inviteSourceName, const std::string& a_inviteID);
  static void CancelCloseFriendInvite(const std::string& a_inviteID);
  static void RemoveCloseFriend(const std::string& a_friendName);
  static void SendCloseFriendNotification(const std::string& a_friendID);  // the friend's handle id
  static void CollectCloseFriendReward(int32_t a_slotIndex, int32_t a_breakpointIndex);
  static void CollectCurrencyFromCloseFriendPool(int32_t a_slotIndex);
  static void DisplayCloseFriendsData();
  static void DisplayCloseFriendsDataForPlayer(const std::string& a_playerName);
  static void AdvanceCloseFriendSlotProgressBar(int32_t a_slotIndex, int32_t a_amount);
};

}  // namespace qorv
