// What the game server tells of a player's close friends: his few places with a bar of rewards each, and the bar over
// all of them. CloseFriendsManager reads it anew after each change.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "foundation/json/QorvTime.h"
#include "foundation/types/Enums.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

class RewardProgressBarInstance;

// A place: free, open for whoever was invited, or held by a friend.
class SlotDisplayData final : public Object {
  QORV_TYPE(SlotDisplayData, Object)
 public:
  SlotDisplayData();
  ~SlotDisplayData() override;

  std::string m_handleID;  // empty while nobody has taken an invitation by link
  Enums::CloseFriendSlotState m_state = Enums::CloseFriendSlotState::Empty;
  QorvTime m_inviteExpireTime;
  Ref<RewardProgressBarInstance> m_rewardProgressBar;  // may be none
  std::map<Enums::RTYPE, int32_t> m_currencyPool;
  std::string m_townName;
  int32_t m_townLevel = 0;
  int32_t m_pvpRank = 0;
  int32_t m_slotIndex = 0;
  bool m_inviter = false;  // the player has invited him
  std::string m_inviteID;
  InterfaceRef<IAuthUser> m_user;  // does not come from the server; none for somebody whom the services do not know
};

class BenefitDisplayData final : public Object {
  QORV_TYPE(BenefitDisplayData, Object)
 public:
  std::string ToString() const override;

  int32_t m_completionCount = 0;
  int32_t m_chainIndex = 0;
  QorvTime m_chainResetTime;
};

// Somebody who was a close friend.
class SuspendedCloseFriendData final : public Object {
  QORV_TYPE(SuspendedCloseFriendData, Object)
 public:
  std::string ToString() const override;

  std::string m_handleID;
  int32_t m_medalCount = 0;
};

class CloseFriendsDisplayData final : public Object {
  QORV_TYPE(CloseFriendsDisplayData, Object)
 public:
  static constexpr int32_t GLOBAL_PROGRESSBAR_SLOT_INDEX = -1;  // in place of a slot's
  static constexpr int32_t MAX_ACTIVE_SLOTS = 4;

  CloseFriendsDisplayData();
  ~CloseFriendsDisplayData() override;

  Ref<RewardProgressBarInstance> m_globalProgressBar;  // may be none
  std::vector<Ref<SlotDisplayData>> m_slots;
  std::map<int32_t, Ref<BenefitDisplayData>> m_benefits;  // by their templates
  std::vector<int32_t> m_emptySlotIndices;
  std::vector<std::string> m_completedCloseFriends;  // handle ids
  std::vector<Ref<SuspendedCloseFriendData>> m_suspendedCloseFriends;
};

}  // namespace qorv
