// The best of what a rank wins on the board of a live event: a token when its safe holds a certain one, else the safe.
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
  // Set in the tree.
  Ref<Picture> m_safeIcon;
  Ref<SceneObject> m_rewardParent;
  int32_t m_tokenRewardEntryTID = 0;
  int32_t m_blockTokenRewardEntryTID = 0;
};

}  // namespace qorv
