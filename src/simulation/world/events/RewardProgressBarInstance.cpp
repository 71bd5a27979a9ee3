/*
 * Tracks how far a player has filled a reward progress bar. Activities gather progress of their
 * own, and each time one reaches its goal, it adds points to the bar, which completes the
 * breakpoints it passes. Progress comes in through ProcessEvent, which runs the rules of the
 * activities, or through ApplyActivityChanges, which applies recorded amounts. Both note the
 * breakpoint index first, let CheckGoal convert progress to points, and then have ReportReached
 * handle the breakpoints in between. Goals, values and rewards come from the template, to which
 * OnPostLoad adapts loaded data.
 */
#include "simulation/world/events/RewardProgressBarInstance.h"

#include <algorithm>
#include <set>

#include <fmt/format.h>

#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"

namespace qorv {

using Activity = RewardProgressBarTemplate::Activity;
using ActivityInstance = RewardProgressBarInstance::ActivityInstance;
using BreakpointState = RewardProgressBarInstance::BreakpointState;

QORV_DESCRIBE_ENUM(RewardProgressBarInstance::BreakpointState) {
  type.In<RewardProgressBarInstance>();
  QORV_MEMBERS(RewardProgressBarInstance::BreakpointState, NotComplete, Complete, Collected);
}
// The short JSON names are paired with the full member names, which are also accepted when
// reading. OnPostLoad runs after a read, since the data may come from a different version of the
// template.
QORV_DESCRIBE(RewardProgressBarInstance) {
  type.With(New<JsonOptIn>());
  type.Add("m_rewardProgressBarTID", &Self::m_rewardProgressBarTID).JsonName("TID").AlsoRead("m_rewardProgressBarTID");
  type.Add("m_progress", &Self::m_progress).JsonName("PRG").AlsoRead("m_progress");
  type.Add("m_activities", &Self::m_activities).JsonName("ACT").AlsoRead("m_activities");
  type.Add("m_breakpointStates", &Self::m_breakpointStates).JsonName("BRK").AlsoRead("m_breakpointStates");
  type.Add("m_version", &Self::m_version).JsonName("VER").AlsoRead("m_version");
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>()).With(New<NotInRecord>());
}
QORV_DESCRIBE(RewardProgressBarInstance::ActivityInstance) {
  type.In<RewardProgressBarInstance>();
  type.Implements<IProgressContainer>();
  type.With(New<JsonOptIn>());
  type.Add("m_id", &Self::m_id).JsonName("ID").AlsoRead("m_id");
  type.Add("m_progress", &Self::m_progress).JsonName("PRG").AlsoRead("m_progress");
  type.Add("m_completionCount", &Self::m_completionCount).JsonName("CCT").AlsoRead("m_completionCount");
}
QORV_DESCRIBE(RewardProgressTracker) {}
QORV_DESCRIBE(CollectProgressBarRewardResponse) {
  QORV_FIELDS(m_rewards, m_rewardIDs);
}

CollectProgressBarRewardResponse::CollectProgressBarRewardResponse() = default;
CollectProgressBarRewardResponse::~CollectProgressBarRewardResponse() = default;

// Pairs ids and rewards by position and stops at the shorter list: three ids with two rewards give
// two pairs.
RewardLists CollectProgressBarRewardResponse::Lists() const {
  RewardLists lists;
  for (size_t i = 0; i < std::min(m_rewardIDs.size(), m_rewards.size()); ++i) {
    lists.emplace_back(m_rewardIDs[i], m_rewards[i].Get());
  }
  return lists;
}

LogSubSystem& RewardProgressBarInstance::SubSys = LogSubSystem::Create("RewardProgressBarInstance", LogLevel::All);
Event<int32_t, int32_t, Enums::ActivitySource> RewardProgressBarInstance::OnAddEventProgress;

RewardProgressBarInstance::RewardProgressBarInstance() = default;
RewardProgressBarInstance::~RewardProgressBarInstance() = default;

// Starts a bar with one state for each breakpoint and one instance for each activity of the
// template. If the template is not found, only the id and the progress are set.
RewardProgressBarInstance::RewardProgressBarInstance(int32_t a_templateID, int32_t a_progress)
    : m_rewardProgressBarTID(a_templateID), m_progress(a_progress) {
  const RewardProgressBarTemplate* bar = Template();
  if (!bar) return;
  m_version = bar->m_version;
  m_breakpointStates.resize(bar->m_breakpoints.size());
  for (const auto& activity : bar->m_activities) m_activities.push_back(New<ActivityInstance>(activity->GetID()));
}

// Takes the states as given and adds no activities. Copying the template's version keeps
// SyncWithTemplate from treating these states as outdated and rebuilding them.
RewardProgressBarInstance::RewardProgressBarInstance(int32_t a_templateID, int32_t a_progress, States a_states)
    : m_rewardProgressBarTID(a_templateID), m_progress(a_progress), m_breakpointStates(std::move(a_states)) {
  if (Template()) m_version = Template()->m_version;
}

ActivityInstance::~ActivityInstance() = default;

void ActivityInstance::SetProgress(int32_t a_progress) {
  // Reports the difference, so it must run before m_progress is overwritten: going from 3 to 5
  // reports 2.
  if (m_tracker) m_tracker->TrackActivityChange({m_id, a_progress - m_progress});
  m_progress = a_progress;
}

ActivityInstance::ActivityInstance(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

RewardProgressBarInstance::RewardProgressBarInstance(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

// Copies the activities one by one, so that progress on the copy leaves this bar untouched. The
// template is not copied, as Template() finds it again when needed.
Ref<RewardProgressBarInstance> RewardProgressBarInstance::Clone() const {
  const auto copy = New<RewardProgressBarInstance>();
  copy->m_rewardProgressBarTID = m_rewardProgressBarTID;
  copy->m_progress = m_progress;
  copy->m_version = m_version;
  copy->m_breakpointStates = m_breakpointStates;
  for (const auto& activity : m_activities) {
    copy->m_activities.push_back(New<ActivityInstance>(*activity));
    // Copying the activity also copied its tracker. Without this reset, changes to the copy would
    // be reported as if they were made to the original.
    copy->m_activities.back()->m_tracker = nullptr;
  }
  return copy;
}

RewardProgressBarTemplate* RewardProgressBarInstance::Template() const {
  // Only a successful lookup is kept. While the template is not found, each call tries again and
  // returns null, so callers have to check.
  if (!m_template) {
    m_template = RewardProgressBarManager::Get().FindRewardProgressBar(m_rewardProgressBarTID);
  }
  return m_template.Get();
}

// --- Adapting to the template ---

void RewardProgressBarInstance::OnPostLoad() {
  const RewardProgressBarTemplate* bar = Template();
  // Without a template there is nothing to compare with, so the loaded data stays as it is.
  // SyncWithTemplate relies on this check.
  if (!bar) return;
  // Drops activities that the template no longer has. The loop after it adds those that are new,
  // so that every template activity has an instance.
  std::erase_if(m_activities, [&](const Ref<ActivityInstance>& a_instance) {
    return std::ranges::none_of(bar->m_activities,
                                [&](const auto& a_activity) { return a_activity->GetID() == a_instance->m_id; });
  });
  for (const auto& activity : bar->m_activities) {
    if (!LookupActivityByID(activity->GetID())) m_activities.push_back(New<ActivityInstance>(activity->GetID()));
  }
  SyncWithTemplate();
}

// Requires a template. Makes the breakpoint states fit the template's list and the bar's current
// progress.
void RewardProgressBarInstance::SyncWithTemplate() {
  const RewardProgressBarTemplate& bar = *Template();
  // A higher template version means that the breakpoints may have changed, so the saved states can
  // no longer be matched to them by index.
  const bool isOutdated = m_version < bar.m_version;
  m_breakpointStates.resize(bar.m_breakpoints.size());
  for (size_t i = 0; i < m_breakpointStates.size(); ++i) {
    const RewardProgressBarTemplate::RewardBreakpoint& point = *bar.m_breakpoints[i];
    BreakpointState& state = m_breakpointStates[i];
    const bool isReached = point.m_value <= m_progress;
    // An outdated bar gets its states from its progress alone. With a progress of 50 and
    // breakpoints at 20, 50 and 80, the first two count as reached and the third does not. A
    // reached one without rewards goes straight to Collected.
    if (isOutdated) {
      const BreakpointState reached =
          point.m_rewardIDs.empty() ? BreakpointState::Collected : BreakpointState::Complete;
      state = isReached ? reached : BreakpointState::NotComplete;
    } else if (state == BreakpointState::Complete && !isReached) {
      // The version is current, but the progress is below the breakpoint's value, so the
      // completion is withdrawn. It is written directly because SetState refuses this step.
      state = BreakpointState::NotComplete;
    }
  }
  // The maximum keeps the version from going down if the template is older than the saved data.
  m_version = std::max(m_version, bar.m_version);
}

// --- Progress ---

void RewardProgressBarInstance::ProcessEvent(ServerShared::EventParticipant& a_participant, FixedValue a_multiplier,
                                             CompletedBreakpoints* a_completedBreakpoints, int32_t a_eventId) {
  const Ref<RewardProgressBarTemplate> bar(Template());
  if (!bar) return;
  // Must be taken before any activity runs, because ReportReached handles only the breakpoints
  // from this index on.
  const int32_t startIndex = bar->GetRewardBreakpointIndexForProgress(m_progress);
  for (const Ref<Activity>& activity : bar->m_activities) {
    const Ref<ActivityInstance> instance(LookupActivityByID(activity->GetID()));
    if (!instance) continue;
    const int32_t before = m_progress;
    if (activity->m_results) {
      // Each activity gets its own copy of the participant, so the data added for one does not
      // reach the results of the next. The added data carries the activity's instance, which lets
      // the results work on its progress.
      const Ref<ServerShared::EventParticipant> event = a_participant.Clone();
      event->AddData(New<MissionEventData>(instance.Get()));
      activity->m_results->RunResults(*event);
    }
    CheckGoal(*activity, *instance, a_multiplier);
    // Reports the bar points gained from this activity alone, which can be 0. An event id of -1
    // means that no live event is involved, so nothing is raised.
    if (a_eventId != -1) OnAddEventProgress.Raise(a_eventId, m_progress - before, activity->m_activitySource);
  }
  ReportReached(startIndex, a_completedBreakpoints, a_eventId);
}

// Reaches only the activities that the bar has now. One added later, as in OnPostLoad, has no
// tracker until this is called again.
void RewardProgressBarInstance::SetRewardProgressTracker(Ref<RewardProgressTracker> a_tracker) {
  m_tracker = std::move(a_tracker);
  for (const Ref<ActivityInstance>& activity : m_activities) activity->m_tracker = m_tracker;
}

// Applies recorded changes in order. On return, a_changes holds only those that took effect,
// without the ones for unknown activities or for activities that cannot continue.
void RewardProgressBarInstance::ApplyActivityChanges(ActivityChanges& a_changes,
                                                     CompletedBreakpoints* a_completedBreakpoints, float a_multiplier) {
  const Ref<RewardProgressBarTemplate> bar(Template());
  if (!bar) return;
  const int32_t startIndex = bar->GetRewardBreakpointIndexForProgress(m_progress);
  ActivityChanges applied;
  // Loops over a copy, because the bar's tracker may add to a_changes.
  for (const ActivityChange& change : ActivityChanges(a_changes)) {
    const auto activity = std::ranges::find(bar->m_activities, change.ActivityID, &Activity::GetID);
    ActivityInstance* instance = LookupActivityByID(change.ActivityID);
    if (activity == bar->m_activities.end() || !instance) continue;
    // Checked for each change and not once in advance, because an earlier change in the list may
    // have used up the last completion.
    if (!(*activity)->CanContinue(instance->m_completionCount)) continue;
    instance->SetProgress(instance->m_progress + change.Amount);
    CheckGoal(**activity, *instance, FixedValue(a_multiplier));
    applied.push_back(change);
  }
  // Passing -1 leaves out the analytics call for reached breakpoints.
  ReportReached(startIndex, a_completedBreakpoints, -1);
  // Replaces the whole list, including whatever the tracker added to it during the loop.
  a_changes = std::move(applied);
}

// Converts an activity's progress to bar points. a_activity must be an Activity, since the cast is
// not checked. The instance's progress is written directly, so the tracker sees the amounts added
// but not the reset after a goal.
void RewardProgressBarInstance::CheckGoal(const Object& a_activity, ActivityInstance& a_instance,
                                          FixedValue a_multiplier) {
  const auto& activity = static_cast<const Activity&>(a_activity);
  if (activity.m_goal <= 0) {
    // A goal of 0 would be reached again and again.
    static std::set<int32_t> s_reported;
    // The set is shared by all bars, so each activity id is logged once per run and not at every
    // event.
    if (s_reported.insert(a_instance.m_id).second) {
      log::Final(SubSys.Error() + "The event activity " + activity.m_debugName + " has no goal");
    }
    return;
  }
  if (a_instance.m_progress < activity.m_goal) return;
  // Computed in 64 bits so that the subtraction cannot overflow, and held at 0 if the count is
  // already above the limit.
  const int64_t left = std::max<int64_t>(0, int64_t{activity.CompletionLimit()} - a_instance.m_completionCount);
  // One large step can complete the goal several times. With a goal of 10, a progress of 25 and 5
  // completions left, times is 2 and a progress of 5 remains. If only 2 were left, the remainder
  // would be dropped.
  const int64_t times = std::min<int64_t>(a_instance.m_progress / activity.m_goal, left);
  // Converted to a whole number for one completion before it is multiplied by times, so two
  // completions at once give the same points as two in a row.
  const int64_t points = (FixedValue(static_cast<float>(activity.m_progressAmt)) * a_multiplier).ToInt();
  a_instance.m_completionCount += static_cast<int32_t>(times);
  a_instance.m_progress = times == left ? 0 : a_instance.m_progress % activity.m_goal;
  // The sum is made in 64 bits and clamped, so a huge gain stops at the largest int32_t instead of
  // wrapping to a negative progress.
  m_progress = static_cast<int32_t>(std::clamp<int64_t>(m_progress + times * points, INT32_MIN, INT32_MAX));
}

// Requires a template, which both callers have checked. Handles the indexes from a_startIndex up
// to, but not including, the one for the current progress: with 1 and 3, these are 1 and 2. If the
// progress did not pass a breakpoint, nothing happens.
void RewardProgressBarInstance::ReportReached(int32_t a_startIndex, CompletedBreakpoints* a_completedBreakpoints,
                                              int32_t a_eventId) {
  const RewardProgressBarTemplate& bar = *Template();
  const int32_t endIndex = bar.GetRewardBreakpointIndexForProgress(m_progress);
  for (int32_t i = a_startIndex; i < endIndex; ++i) {
    // Read before the state changes below, so that a breakpoint that was already complete is not
    // listed again.
    const BreakpointState before = GetBreakpointState(i);
    const bool hasRewards = !bar.m_breakpoints[static_cast<size_t>(i)]->m_rewardIDs.empty();
    if (hasRewards) {
      SetState(i, BreakpointState::Complete);
      if (a_eventId != -1) {
        // Analytics counts thresholds from 1, while the indexes here start at 0.
        AnalyticsPort::Get().EventThresholdReached(a_eventId, m_rewardProgressBarTID, i + 1);
      }
    } else if (i < BreakpointCount()) {
      // Written directly because SetState refuses to go from NotComplete to Collected. The range
      // check is needed since a bar built from given states can have fewer of them than the
      // template has breakpoints.
      m_breakpointStates[static_cast<size_t>(i)] = BreakpointState::Collected;  // there is nothing to collect
    }
    if (a_completedBreakpoints && before != BreakpointState::Complete) {
      (*a_completedBreakpoints)[m_rewardProgressBarTID].push_back(i);
    }
  }
}

// --- Breakpoints ---

// Only a breakpoint that was reached can be collected. A breakpoint that was reached stays so.
void RewardProgressBarInstance::SetState(int32_t a_index, BreakpointState a_state) {
  // An index out of range is ignored, so callers can pass template indexes even if the bar has
  // fewer states.
  if (a_index < 0 || a_index >= BreakpointCount()) return;
  BreakpointState& state = m_breakpointStates[static_cast<size_t>(a_index)];
  if (state == BreakpointState::NotComplete && a_state == BreakpointState::Collected) return;
  if (state == BreakpointState::Complete && a_state == BreakpointState::NotComplete) return;
  state = a_state;
}

BreakpointState RewardProgressBarInstance::GetBreakpointState(int32_t a_index) const {
  return a_index >= 0 && a_index < BreakpointCount() ? m_breakpointStates[static_cast<size_t>(a_index)]
                                                     : BreakpointState::NotComplete;
}

void RewardProgressBarInstance::SetBreakpointCollected(int32_t a_index, const std::function<void()>& a_onCollected) {
  SetState(a_index, BreakpointState::Collected);
  // Called whether or not SetState accepted the change.
  if (a_onCollected) a_onCollected();
}

bool RewardProgressBarInstance::HasCollectedAnyRewards() const {
  // Reached breakpoints without rewards count too, as they are marked as collected at once.
  return std::ranges::count(m_breakpointStates, BreakpointState::Collected) > 0;
}
bool RewardProgressBarInstance::HasCollectedAllRewards() const {
  // True for a bar without breakpoints, where both sides are 0.
  return std::ranges::count(m_breakpointStates, BreakpointState::Collected) == BreakpointCount();
}

// --- Activities ---

ActivityInstance* RewardProgressBarInstance::LookupActivityByID(int32_t a_id) const {
  // The pointer returned belongs to m_activities, so it must not be kept after the activity is
  // removed. Null means that the bar has no such activity.
  const auto found = std::ranges::find(m_activities, a_id, &ActivityInstance::m_id);
  return found == m_activities.end() ? nullptr : found->Get();
}

ActivityInstance* RewardProgressBarInstance::LookupActivityByName(std::string_view a_name) const {
  const RewardProgressBarTemplate* bar = Template();
  if (!bar) return nullptr;
  // Instances store only their id, so the name is first resolved through the template. The match
  // is exact, and the first activity with that name decides.
  for (const Ref<Activity>& activity : bar->m_activities) {
    if (activity->m_debugName == a_name) return LookupActivityByID(activity->GetID());
  }
  return nullptr;
}

int32_t RewardProgressBarInstance::GetActivityCompletionCount(std::string_view a_name) const {
  const ActivityInstance* activity = LookupActivityByName(a_name);
  // An unknown name gives 0, the same as an activity that was never completed.
  return activity ? activity->m_completionCount : 0;
}

void RewardProgressBarInstance::ResetActivity(std::string_view a_name) {
  ActivityInstance* activity = LookupActivityByName(a_name);
  // Makes all completions available again but keeps the points already added to the bar. The
  // tracker is not told, because SetProgress is bypassed.
  if (activity) activity->m_progress = activity->m_completionCount = 0;
}

std::string RewardProgressBarInstance::ToString() const {
  std::string states;
  // The separator goes in front of each state except the first, so the text has none at either
  // end.
  for (const BreakpointState state : m_breakpointStates) states += (states.empty() ? "" : "|") + Value(state).ToText();
  return fmt::format("TID:{} PRG:{} VER:{}\n{}", m_rewardProgressBarTID, m_progress, m_version, states);
}

}  // namespace qorv
