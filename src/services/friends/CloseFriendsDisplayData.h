// A player's close friends, as sent by the game server: a few slots with a reward progress bar each, and a global
// progress bar. Screens request it again after each change (see CloseFriendsManager).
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

// A slot for a close friend: empty, reserved by an invitation, or taken.
class SlotDisplayData final : public Object {
  QORV_TYPE(SlotDisplayData, Object)
 public:
  SlotDisplayData();
  ~SlotDisplayData() override;

  std::string m_handleID;  // empty while nobody has accepted an invitation by link
  Enums::CloseFriendSlotState m_state = Enums::CloseFriendSlotState::Empty;
  QorvTime m_inviteExpireTime;
  Ref<RewardProgressBarInstance> m_rewardProgressBar;  // may be null
  std::map<Enums::RTYPE, int32_t> m_currencyPool;
  std::string m_townName;
  int32_t m_townLevel = 0;
  int32_t m_pvpRank = 0;
  int32_t m_slotIndex = 0;
  bool m_inviter = false;  // the player has invited this friend
  std::string m_inviteID;
  InterfaceRef<IAuthUser> m_user;  // set by CloseFriendsManager, not by the server; null if the user is unknown
};

class BenefitDisplayData final : public Object {
  QORV_TYPE(BenefitDisplayData, Object)
 public:
  std::string ToString() const override;

  int32_t m_completionCount = 0;
  int32_t m_chainIndex = 0;
  QorvTime m_chainResetTime;
};

// A former close friend.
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
  static constexpr int32_t GLOBAL_PROGRESSBAR_SLOT_INDEX = -1;  // used in place of a slot index
  static constexpr int32_t MAX_ACTIVE_SLOTS = 4;

  CloseFriendsDisplayData();
  ~CloseFriendsDisplayData() override;

  Ref<RewardProgressBarInstance> m_globalProgressBar;  // may be null
  std::vector<Ref<SlotDisplayData>> m_slots;
  std::map<int32_t, Ref<BenefitDisplayData>> m_benefits;  // by template id
  std::vector<int32_t> m_emptySlotIndices;
  std::vector<std::string> m_completedCloseFriends;  // handle ids
  std::vector<Ref<SuspendedCloseFriendData>> m_suspendedCloseFriends;
};

}  // namespace qorv
