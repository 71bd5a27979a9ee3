#include "services/friends/CloseFriendsDisplayData.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "simulation/world/events/RewardProgressBarInstance.h"

namespace qorv {

QORV_DESCRIBE(SlotDisplayData) {
  QORV_FIELDS(m_handleID, m_state, m_inviteExpireTime, m_rewardProgressBar, m_currencyPool, m_townName, m_townLevel,
              m_pvpRank, m_slotIndex, m_inviter, m_inviteID);
}
QORV_DESCRIBE(BenefitDisplayData) {
  QORV_FIELDS(m_completionCount, m_chainIndex, m_chainResetTime);
}
QORV_DESCRIBE(SuspendedCloseFriendData) {
  QORV_FIELDS(m_handleID, m_medalCount);
}
QORV_DESCRIBE(CloseFriendsDisplayData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_globalProgressBar, m_slots, m_benefits, m_emptySlotIndices, m_completedCloseFriends,
              m_suspendedCloseFriends);
}

SlotDisplayData::SlotDisplayData() = default;
SlotDisplayData::~SlotDisplayData() = default;
CloseFriendsDisplayData::CloseFriendsDisplayData() = default;
CloseFriendsDisplayData::~CloseFriendsDisplayData() = default;

std::string BenefitDisplayData::ToString() const {
  return Fill("[CCT:{0} CI:{1} CRT{2}]", m_completionCount, m_chainIndex, m_chainResetTime.AsDateTime().ToText());
}
std::string SuspendedCloseFriendData::ToString() const {
  return Fill("[{0}|{1}]", m_handleID, m_medalCount);
}

}  // namespace qorv
