// A breakpoint on the progress bar of a live event: its segment of the bar, its value and its rewards.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"

namespace qorv {

class Animator;
class EventBreakpointRewardEntry;
class LocalizedText;
class QVImage;
class SafeTemplate;

class EventThermometerRewardBreakpointView final : public Component {
  QORV_TYPE(EventThermometerRewardBreakpointView, Component)
 public:
  using BreakpointState = RewardProgressBarInstance::BreakpointState;
  using RewardBreakpoint = RewardProgressBarTemplate::RewardBreakpoint;
  using RewardBreakpointDisplay = RewardProgressBarTemplate::RewardBreakpointDisplay;

  EventThermometerRewardBreakpointView();
  ~EventThermometerRewardBreakpointView() override;

  Event<EventThermometerRewardBreakpointView*> del_OnCollectClicked;
  int32_t Index = 0;  // index of the breakpoint, set by the owner

  // Adds the rewards of the breakpoint. If the view was filled before, ResetPanel must be called first. Both references
  // may be null.
  void UpdateView(BreakpointState a_state, float a_progress, Ref<RewardBreakpoint> a_rewardBreakpoint,
                  Ref<RewardBreakpointDisplay> a_breakpointDisplay);
  void SetCollected();
  void SetComplete();
  void ResetPanel();
  void UpdateFillAmount(float a_fillPercent);
  void SetFillColor(Color a_color);

  int32_t Value() const { return m_value; }
  BreakpointState State() const { return m_state; }
  // The safe that determines how the collected rewards are shown; may be null.
  Ref<qorv::SafeTemplate> SafeTemplate() const;

  void CollectSafeReward(EventBreakpointRewardEntry* a_rewardEntry);
  void OnCollectButtonClicked();

  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  void ShowBanner();
  void AddRewards(int32_t a_safeID);
  EventBreakpointRewardEntry* CreateRewardEntry();
  void ShowState(bool a_isReady, bool a_isCollected);

  // Set by the .tree file. The bar and the banner may be null.
  Ref<Animator> m_rewardAnimator;
  Ref<QVImage> m_fill;
  Ref<LocalizedText> m_valueText;
  Ref<LocalizedText> m_valueCompleteText;
  int32_t m_rewardEntryTID = 0;
  Ref<SceneObject> m_rewardEntryAttachParent;
  Ref<SceneObject> m_bannerParent;
  Ref<LocalizedText> m_bannerText;

  int32_t m_value = 0;
  BreakpointState m_state = BreakpointState::NotComplete;
  std::vector<Ref<EventBreakpointRewardEntry>> m_rewardEntries;
  Ref<RewardBreakpointDisplay> m_rewardBreakpointDisplay;
};

}  // namespace qorv
