#include "ui/events/EventLeaderboardRewardPanel.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/world/events/QorvEventComponentTemplate.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/events/LiveEvents.h"
#include "ui/safes/RewardToken.h"

namespace qorv {

QORV_DESCRIBE(EventLeaderboardRewardPanel) {
  QORV_FIELDS(m_safeIcon, m_rewardParent, m_tokenRewardEntryTID, m_blockTokenRewardEntryTID);
}

EventLeaderboardRewardPanel::EventLeaderboardRewardPanel() = default;
EventLeaderboardRewardPanel::~EventLeaderboardRewardPanel() = default;

void EventLeaderboardRewardPanel::Init(const QorvEventInstance& a_instance,
                                       const RewardProgressBarTemplate::RewardBreakpoint& a_breakpoint) {
  const Ref<QorvEventLeaderboardComponentInstance> part = LiveEvents::LeaderboardOf(a_instance);
  if (!part || !part->Template() || part->Template()->m_rankBreakpoints.empty()) return;
  const SafeTemplate* safe =
      a_breakpoint.m_rewardIDs.empty() ? nullptr : SafeManager::Find(a_breakpoint.m_rewardIDs.back());
  if (safe) SetBestReward(*safe);
}

void EventLeaderboardRewardPanel::SetBestReward(const SafeTemplate& a_safeTemplate) {
  const bool hasToken = RewardToken::AddFirst(
      a_safeTemplate, {m_tokenRewardEntryTID, m_blockTokenRewardEntryTID, m_rewardParent.Get(), TokenSize::Medium});
  UIUtils::SetActive(m_safeIcon, !hasToken);
  if (!hasToken) SpriteDisplayData::UpdateImage(m_safeIcon, a_safeTemplate.GetIcon());
}

}  // namespace qorv
