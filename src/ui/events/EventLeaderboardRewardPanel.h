// Shows the best reward for a rank on an event's leaderboard: the first tokens that the safe contains, or the safe
// itself if it contains none.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"

namespace qorv {

class Picture;
class QorvEventInstance;
class SafeTemplate;

class EventLeaderboardRewardPanel final : public Component {
  QORV_TYPE(EventLeaderboardRewardPanel, Component)
 public:
  EventLeaderboardRewardPanel();
  ~EventLeaderboardRewardPanel() override;

  void Init(const QorvEventInstance& a_instance, const RewardProgressBarTemplate::RewardBreakpoint& a_breakpoint);
  void SetBestReward(const SafeTemplate& a_safeTemplate);

 private:
  // Set by the .tree file.
  Ref<Picture> m_safeIcon;
  Ref<SceneObject> m_rewardParent;
  int32_t m_tokenRewardEntryTID = 0;
  int32_t m_blockTokenRewardEntryTID = 0;
};

}  // namespace qorv
