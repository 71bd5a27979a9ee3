// The details of an event with a progress bar. The bar has a segment for each breakpoint, with its rewards, which are
// collected here. With m_onlyShowCurrentTier, it shows one tier of breakpoints at a time. With m_onlyShowBestRewardWon,
// this is the popup for collecting the rewards of a tiered spender event.
#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "ui/events/ActiveEventEntry.h"

namespace qorv {

class EventAnimationHelper;
class EventDescriptionPanel;
class EventThermometerRewardBreakpointView;
class EventUIOpenedTimerHelper;
class LocalizationText;
class LocalizedText;
class QorvEventComponentData;
class QorvEventThermometerComponentInstance;
class RewardProgressBarInstance;

class ThermometerEventDetailsPanel final : public ActiveEventEntry {
  QORV_TYPE(ThermometerEventDetailsPanel, ActiveEventEntry)
 public:
  static Event<> OnRewardCollected;

  ThermometerEventDetailsPanel();
  ~ThermometerEventDetailsPanel() override;

  void Init(Ref<QorvEventInstance> a_eventInstance, ActiveEventsUI* a_parentUI) override;
  // a_component: null for the first component of the event
  void Init(Ref<QorvEventInstance> a_eventInstance, QorvEventComponentData* a_component, ActiveEventsUI* a_parentUI);
  // a_thermometer: null if the progress bar belongs to a market
  void Init(Ref<QorvEventInstance> a_eventInstance, QorvEventThermometerComponentInstance* a_thermometer,
            RewardProgressBarInstance* a_progressBar);

  void RefreshView() override;
  void Animator_OnChangeTiers();
  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  using Segment = EventThermometerRewardBreakpointView;
  using Breakpoints = std::vector<Ref<RewardProgressBarTemplate::RewardBreakpoint>>;

  RewardProgressBarInstance* Bar();
  void RefreshAfterReload();
  void CreateSegments();
  void CreateSegment(int32_t a_index);
  void ShowActivities();
  void UpdateView();
  void FillSegments(const Breakpoints& a_breakpoints, int32_t a_progress);
  void FillSegment(Segment& a_segment, int32_t a_breakpoint, float a_fill);
  void UpdateVisible(int32_t a_startBreakpoint);
  void UpdateNextUncollectedReward();
  Routine FillCR();
  int32_t GetNextBreakPointTier() const;

  void CollectBreakPointReward(Segment* a_breakpointView);
  void OnCollected(Segment& a_breakpointView);
  void ShowNextReward();
  Routine ChangeTiersCR();

  // Set by the .tree file. Most may be null.
  Ref<SceneObject> m_progressbarGO;
  Ref<Segment> m_segmentTemplate;  // inactive
  Ref<LocalizedText> m_nextGoalValueText;
  Ref<LocalizedText> m_totalProgressValueText;
  Ref<EventUIOpenedTimerHelper> m_timerHelper;
  bool m_onlyShowCurrentTier = false;
  int32_t m_numPerTier = 4;  // breakpoints per tier
  Ref<LocalizedText> m_tierText;
  bool m_onlyShowBestRewardWon = false;  // for the popup: shows only one segment, with the next reward to collect
  Ref<Animator> m_panelAnimator;
  Ref<EventAnimationHelper> m_animHelper;
  int32_t m_activityEntryTID = 0;
  Ref<SceneObject> m_activityEntryParent;
  Ref<LocalizationText> m_collectRewardError;

  std::vector<Ref<Segment>> m_segments;
  std::vector<Ref<EventDescriptionPanel>> m_activityViews;
  Ref<QorvEventThermometerComponentInstance> m_thermometerComponentInstance;
  Ref<RewardProgressBarInstance> m_progressBar;
  int32_t m_previousBreakpoint = -1;  // the first breakpoint of the tier that was shown last
  RoutineHandle m_fillCR;
};

}  // namespace qorv
