#include "ui/events/ThermometerEventDetailsPanel.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/effects/AnimationEvents.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/world/events/QorvEventComponentTemplate.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/EventDescriptionPanel.h"
#include "ui/events/EventRewards.h"
#include "ui/events/EventThermometerRewardBreakpointView.h"
#include "ui/events/EventUIOpenedTimerHelper.h"
#include "ui/events/LiveEvents.h"
#include "ui/events/TieredSpenderEventTimer.h"
#include "ui/ranks/RankSettings.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

QORV_DESCRIBE(ThermometerEventDetailsPanel) {
  QORV_FIELDS(m_progressbarGO, m_segmentTemplate, m_nextGoalValueText, m_totalProgressValueText, m_timerHelper,
              m_onlyShowCurrentTier, m_numPerTier, m_tierText, m_onlyShowBestRewardWon, m_panelAnimator, m_animHelper,
              m_activityEntryTID, m_activityEntryParent, m_collectRewardError);
}

using BreakpointState = RewardProgressBarInstance::BreakpointState;

Event<> ThermometerEventDetailsPanel::OnRewardCollected;

ThermometerEventDetailsPanel::ThermometerEventDetailsPanel()
    : m_collectRewardError(New<LocalizationText>("Events", "CollectBreakpointRewardError")) {}
ThermometerEventDetailsPanel::~ThermometerEventDetailsPanel() = default;

void ThermometerEventDetailsPanel::Init(Ref<QorvEventInstance> a_eventInstance, ActiveEventsUI* a_parentUI) {
  Init(std::move(a_eventInstance), nullptr, a_parentUI);
}

void ThermometerEventDetailsPanel::Init(Ref<QorvEventInstance> a_eventInstance, QorvEventComponentData* a_component,
                                        ActiveEventsUI* a_parentUI) {
  m_thermometerComponentInstance = nullptr;
  m_progressBar = nullptr;
  ActiveEventEntry::Init(std::move(a_eventInstance), a_parentUI);
  if (!m_eventInstance) return;
  const QorvEventComponentData* part = a_component ? a_component : LiveEvents::FirstPart(*m_eventInstance);
  if (!part || part->m_componentType != QorvEventComponentData::ComponentType::Thermometer) return;
  auto* thermometer =
      LiveEvents::Find(&QorvEventData::m_activeThermometerContainer, *m_eventInstance, part->m_componentID);
  if (!thermometer) return;
  if (m_timerHelper) m_timerHelper->SetEventId(m_eventInstance->m_templateId);
  Init(m_eventInstance, thermometer, thermometer->m_progressBarInstance.Get());
}

void ThermometerEventDetailsPanel::Init(Ref<QorvEventInstance> a_eventInstance,
                                        QorvEventThermometerComponentInstance* a_thermometer,
                                        RewardProgressBarInstance* a_progressBar) {
  m_eventInstance = std::move(a_eventInstance);
  m_thermometerComponentInstance = a_thermometer;
  m_progressBar = a_progressBar;
  CreateSegments();
  ShowActivities();
  if (m_animHelper) m_animHelper->Init(this);
  UpdateView();
}

// Returns the progress bar from the current event data, which is replaced when it is synchronised with the server.
RewardProgressBarInstance* ThermometerEventDetailsPanel::Bar() {
  auto* newest = m_thermometerComponentInstance && m_eventInstance
                     ? LiveEvents::Find(&QorvEventData::m_activeThermometerContainer, *m_eventInstance,
                                        m_thermometerComponentInstance->m_componentId)
                     : nullptr;
  if (newest) {
    m_thermometerComponentInstance = newest;
    m_progressBar = newest->m_progressBarInstance;
  }
  return m_progressBar.Get();
}

// Also called when the event is boosted, and when it ends.
void ThermometerEventDetailsPanel::RefreshView() {
  ActiveEventEntry::RefreshView();
  if (m_progressBar) ShowActivities();
}
void ThermometerEventDetailsPanel::OnCreated() {
  if (TownClientManager* town = TownClientManager::Instance()) {
    town->OnPlayerReloadedEvent.AddWhileRunning(this, &Self::RefreshAfterReload);
  }
}
// Called when the player was loaded again. He may have collected rewards on another device.
void ThermometerEventDetailsPanel::RefreshAfterReload() {
  if (m_onlyShowBestRewardWon) return ShowNextReward();
  RefreshView();
  UpdateView();
}
// The tier may have changed while the panel was inactive.
void ThermometerEventDetailsPanel::OnEnabled() {
  ActiveEventEntry::OnEnabled();
  if (m_progressBar && !m_onlyShowBestRewardWon) UpdateVisible(-1);
}

// Breaks reference cycles: the segments refer to this panel.
void ThermometerEventDetailsPanel::OnDestroyed() {
  m_segments.clear();
}

// --- Content ---

void ThermometerEventDetailsPanel::CreateSegments() {
  if (!m_segmentTemplate) return;
  const int32_t count = m_onlyShowBestRewardWon ? 1 : m_progressBar ? m_progressBar->BreakpointCount() : 0;
  for (; int32_t(m_segments.size()) > count; m_segments.pop_back()) Destroy(&m_segments.back()->Owner());
  m_segmentTemplate->Owner().SetActive(true);
  for (int32_t index = int32_t(m_segments.size()); index < count; ++index) CreateSegment(index);
  m_segmentTemplate->Owner().SetActive(false);
}

void ThermometerEventDetailsPanel::CreateSegment(int32_t a_index) {
  SceneObject& pattern = m_segmentTemplate->Owner();
  auto* segment = SceneObject::Clone(pattern, pattern.Parent())->Get<Segment>();
  segment->del_OnCollectClicked.Add(this, &Self::CollectBreakPointReward);
  segment->Index = a_index;
  m_segments.push_back(segment);
}

void ThermometerEventDetailsPanel::ShowActivities() {
  const RewardProgressBarInstance* bar = Bar();
  AssetCacher& cacher = AssetCacher::Get();
  if (m_activityEntryTID == 0 || !bar || !bar->Template()) return;
  for (const auto& view : m_activityViews) Destroy(&view->Owner());
  m_activityViews.clear();
  for (const auto& activity : bar->Template()->m_activities) {
    auto* view = cacher.InstantiateComponent<EventDescriptionPanel>(m_activityEntryTID, m_activityEntryParent.Get());
    if (!view) return;
    view->UpdateView(*activity, bar, ActivityMultiplier());
    view->SetStyle(m_activityViews.size() % 2 == 0);
    m_activityViews.push_back(view);
  }
}

// --- Progress bar ---

void ThermometerEventDetailsPanel::UpdateView() {
  const RewardProgressBarInstance* bar = Bar();
  UIUtils::SetActive(m_progressbarGO, bar != nullptr);
  if (!bar || !bar->Template()) return;
  if (!m_onlyShowBestRewardWon) FillSegments(bar->Template()->m_breakpoints, bar->Progress());
  UpdateVisible(-1);
}

void ThermometerEventDetailsPanel::FillSegments(const Breakpoints& a_breakpoints, int32_t a_progress) {
  int32_t previous = 0;
  for (size_t index = 0; index < std::min(m_segments.size(), a_breakpoints.size()); ++index) {
    const int32_t value = a_breakpoints[index]->m_value;
    float fill = value <= a_progress ? 1 : 0;
    if (value > a_progress && previous <= a_progress) {
      UIUtils::SetMadlibArgs(m_nextGoalValueText, "NUM", value, true);
      fill = float(a_progress - previous) / float(value - previous);
    }
    FillSegment(*m_segments[index], int32_t(index), fill);
    previous = value;
  }
  UIUtils::SetActive(m_nextGoalValueText, previous > a_progress);
}

void ThermometerEventDetailsPanel::FillSegment(Segment& a_segment, int32_t a_breakpoint, float a_fill) {
  const RewardProgressBarTemplate& kind = *m_progressBar->Template();
  a_segment.ResetPanel();
  a_segment.Index = a_breakpoint;
  a_segment.UpdateView(m_progressBar->GetBreakpointState(a_breakpoint), a_fill, kind.m_breakpoints[a_breakpoint],
                       kind.GetBreakpointDisplay(a_breakpoint));
  a_segment.SetFillColor(Color(GameSettings::Ranks().GetColorForBand(a_breakpoint / m_numPerTier)));
}

// a_startBreakpoint: -1 for the first tier with an uncollected reward
void ThermometerEventDetailsPanel::UpdateVisible(int32_t a_startBreakpoint) {
  const RewardProgressBarInstance* bar = Bar();
  if (!bar || !bar->Template() || bar->Template()->m_breakpoints.empty()) return;
  const auto& breakpoints = bar->Template()->m_breakpoints;
  const auto count = int32_t(breakpoints.size());
  const int32_t last = breakpoints.back()->m_value;
  int32_t max = last;
  int32_t start = a_startBreakpoint;
  if (m_onlyShowCurrentTier) {
    if (start == -1) start = GetNextBreakPointTier();
    if (start == -1) start = std::max(0, count - m_numPerTier);
    const int32_t end = start + m_numPerTier;
    for (int32_t index = 0; index < int32_t(m_segments.size()); ++index) {
      UIUtils::SetActive(m_segments[index], index >= start && index < end);
    }
    if (end < count) max = breakpoints[end - 1]->m_value;
  }
  if (m_onlyShowBestRewardWon) UpdateNextUncollectedReward();

  const RankSettings& ranks = GameSettings::Ranks();
  const int32_t tier = start / m_numPerTier;
  UIUtils::SetText(m_tierText, ranks.GetTierTextForBand(tier));
  if (m_tierText) m_tierText->SetColor(Color(ranks.GetColorForBand(tier)));
  UIUtils::SetMadlibArgs(m_totalProgressValueText, "CUR", std::min(bar->Progress(), last), false);
  UIUtils::SetMadlibArgs(m_totalProgressValueText, "MAX", max, true);
  m_previousBreakpoint = start;
}

int32_t ThermometerEventDetailsPanel::GetNextBreakPointTier() const {
  for (int32_t index = 0; index < int32_t(m_segments.size()); ++index) {
    if (m_segments[index]->State() != BreakpointState::Collected) return index - index % m_numPerTier;
  }
  return -1;
}

void ThermometerEventDetailsPanel::Animator_OnChangeTiers() {
  UpdateVisible(-1);
}

// --- Popup for tiered spender events ---

static int32_t FindUncollectedReward(const RewardProgressBarInstance& a_bar) {
  for (int32_t index = 0; index < a_bar.BreakpointCount(); ++index) {
    if (a_bar.GetBreakpointState(index) == BreakpointState::Complete) return index;
  }
  return -1;
}

void ThermometerEventDetailsPanel::UpdateNextUncollectedReward() {
  if (m_segments.empty()) return;
  const int32_t waiting = FindUncollectedReward(*m_progressBar);
  if (waiting >= 0) FillSegment(*m_segments[0], waiting, 0);
  m_fillCR.Stop();
  if (Owner().Shown()) m_fillCR = Start(FillCR());
}

Routine ThermometerEventDetailsPanel::FillCR() {
  m_segments[0]->UpdateFillAmount(0);
  co_await While([] { return SafeOpenUI::IsOpen(); });
  for (float share = 0; share < 1;) {
    co_await NextFrame();
    share = std::min(1.0f, share + Clock::Step());
    m_segments[0]->UpdateFillAmount(share * share * (3 - 2 * share));
  }
}

// --- Collecting rewards ---

void ThermometerEventDetailsPanel::CollectBreakPointReward(Segment* a_breakpointView) {
  Bar();
  if (!m_thermometerComponentInstance) return;
  // The popup closes when OpenMeteorUI hides it, so it is opened again afterwards.
  const auto onMeteor = [event = m_onlyShowBestRewardWon ? m_eventInstance : nullptr](bool a_isOpened) {
    if (event && !a_isOpened) TieredSpenderEventTimer::OpenPopup(event);
  };
  const auto onAnswer = [onMeteor, self = Ref(this), view = Ref(a_breakpointView),
                         safe = a_breakpointView->SafeTemplate(), from = Owner().Position(),
                         error = m_collectRewardError, sign = LoadingPopupUI::ShowWhileHeld()](const auto* a_rewards) {
    LoadingPopupUI::HideLoadingPopup();
    const Ref<LootTableRewards> rewards = EventRewards::Merge(a_rewards);
    if (!rewards) {
      QorvPlatformMessageBox::QorvOK(LocSettings::Current().Error(), error);
      return;
    }
    OnRewardCollected.Raise();
    EventRewards::Show(rewards, safe, from, self ? &self->Owner() : nullptr, onMeteor);
    if (self && view) self->OnCollected(*view);
  };
  m_thermometerComponentInstance->CollectBreakpoint(a_breakpointView->Index, onAnswer);
}

void ThermometerEventDetailsPanel::OnCollected(Segment& a_breakpointView) {
  a_breakpointView.SetCollected();
  if (m_onlyShowCurrentTier) {
    const bool isSameTier = m_previousBreakpoint == -1 || GetNextBreakPointTier() == m_previousBreakpoint;
    if (!m_panelAnimator || isSameTier) {
      UpdateVisible(-1);
    } else if (Owner().Shown()) {
      Start(ChangeTiersCR());
    }
  }
  if (m_onlyShowBestRewardWon) ShowNextReward();
  if (m_activeEventsUI && !EventHasUnclaimedRewards()) m_activeEventsUI->RemoveRewardsAvailableBanner(this);
}

// Closes the popup if there is none.
void ThermometerEventDetailsPanel::ShowNextReward() {
  if (EventHasUnclaimedRewards()) return UpdateVisible(-1);
  UIManager::Get().CloseUI(GameSettings::Screens().EventsTieredSpenderPopupUITID(), false);
}

Routine ThermometerEventDetailsPanel::ChangeTiersCR() {
  co_await While([] { return SafeOpenUI::IsOpen(); });
  UIUtils::SetTrigger(m_panelAnimator, "tNextTier");
}

}  // namespace qorv
