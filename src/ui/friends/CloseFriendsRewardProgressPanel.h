// One reward on the bar over all close friends.
#pragma once

#include "engine/scene/Component.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"

namespace qorv {

class CloseFriendsUI;
class Picture;
class SafeTemplate;

class CloseFriendsRewardProgressPanel final : public Component {
  QORV_TYPE(CloseFriendsRewardProgressPanel, Component)
 public:
  using BreakpointState = RewardProgressBarInstance::BreakpointState;

  CloseFriendsRewardProgressPanel();
  ~CloseFriendsRewardProgressPanel() override;

  int32_t index = 0;  // of its breakpoint

  void Init(CloseFriendsUI* a_screen) { m_closeFriends = a_screen; }
  void UpdateView(BreakpointState a_state, const RewardProgressBarTemplate::RewardBreakpoint& a_breakpoint);
  void SetAsCollected();
  // Shows its reward elsewhere from now on: the last one of a bar.
  void SetAlternateRewardDisplay(const Ref<SceneObject>& a_reward, const Ref<Picture>& a_icon,
                                 const Ref<SceneObject>& a_collected);
  BreakpointState state() const { return m_state; }

  void ShowRewardDetails();
  void CollectSafeReward();

 private:
  // Set in the tree.
  Ref<SceneObject> m_glow;
  Ref<Picture> m_fill;
  Ref<SceneObject> m_rewardGO;
  Ref<SceneObject> m_rewardCollectedGO;
  Ref<Picture> m_rewardIcon;
  Ref<SceneObject> m_collectButtonGO;
  Ref<SceneObject> m_tokenIcon;
  Ref<SceneObject> m_tokenRarityBG;

  CloseFriendsUI* m_closeFriends = nullptr;  // above it in the tree
  BreakpointState m_state = BreakpointState::NotComplete;
  Ref<SafeTemplate> m_safeTemplate;  // may be none
  bool m_isFinal = false;
};

}  // namespace qorv
