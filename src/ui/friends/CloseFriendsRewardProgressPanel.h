// One reward on the shared progress bar of all close friends.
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

  int32_t index = 0;  // index of the breakpoint

  void Init(CloseFriendsUI* a_screen) { m_closeFriends = a_screen; }
  void UpdateView(BreakpointState a_state, const RewardProgressBarTemplate::RewardBreakpoint& a_breakpoint);
  void SetAsCollected();
  // Shows the reward in the given objects instead of its own. Meant for the last reward of a bar.
  void SetAlternateRewardDisplay(const Ref<SceneObject>& a_reward, const Ref<Picture>& a_icon,
                                 const Ref<SceneObject>& a_collected);
  BreakpointState state() const { return m_state; }

  void ShowRewardDetails();
  void CollectSafeReward();

 private:
  // Set by the .tree file.
  Ref<SceneObject> m_glow;
  Ref<Picture> m_fill;
  Ref<SceneObject> m_rewardGO;
  Ref<SceneObject> m_rewardCollectedGO;
  Ref<Picture> m_rewardIcon;
  Ref<SceneObject> m_collectButtonGO;
  Ref<SceneObject> m_tokenIcon;
  Ref<SceneObject> m_tokenRarityBG;

  CloseFriendsUI* m_closeFriends = nullptr;  // a parent in the scene, so it outlives this object
  BreakpointState m_state = BreakpointState::NotComplete;
  Ref<SafeTemplate> m_safeTemplate;  // null if there is no reward
  bool m_isFinal = false;
};

}  // namespace qorv
