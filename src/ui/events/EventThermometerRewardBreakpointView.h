// One breakpoint on the bar of a live event: its part of the bar, its value, and the rewards that wait there.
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
  int32_t Index = 0;  // of the breakpoint, as the owner says

  // Adds the rewards of the breakpoint: whoever fills a view again calls ResetPanel before. Both may be none.
  void UpdateView(BreakpointState a_state, float a_progress, Ref<RewardBreakpoint> a_rewardBreakpoint,
                  Ref<RewardBreakpointDisplay> a_breakpointDisplay);
  void SetCollected();
  void SetComplete();
  void ResetPanel();
  void UpdateFillAmount(float a_fillPercent);
  void SetFillColor(Color a_color);

  int32_t Value() const { return m_value; }
  BreakpointState State() const { return m_state; }
  // The one that says how a collection is shown; may be none.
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

  // Set in the tree; the bar and the banner may be missing.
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
