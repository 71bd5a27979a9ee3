// The player's progress on a reward bar: the points, the activities that earn them, and which breakpoints were reached
// and collected. Live events and close friends have such bars.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/rewards/GrantRewardLists.h"

namespace qorv {

class RewardProgressBarTemplate;
class RewardProgressTracker;

class RewardProgressBarInstance : public Object {
  QORV_TYPE(RewardProgressBarInstance, Object)
 public:
  enum class BreakpointState : int32_t { NotComplete, Complete, Collected };
  using States = std::vector<BreakpointState>;
  using CompletedBreakpoints = std::map<int32_t, std::vector<int32_t>>;  // indices of breakpoints, by bar
  static LogSubSystem& SubSys;

  class ActivityInstance : public Object, public IProgressContainer {
    QORV_TYPE(ActivityInstance, Object)
   public:
    ActivityInstance() = default;
    explicit ActivityInstance(int32_t a_id) : m_id(a_id) {}
    explicit ActivityInstance(QSJsonReader& a_reader);
    ~ActivityInstance() override;
    int32_t Progress() const override { return m_progress; }
    void SetProgress(int32_t a_progress) override;  // notifies the tracker

    int32_t m_id = 0;
    int32_t m_progress = 0;
    int32_t m_completionCount = 0;
    Ref<RewardProgressTracker> m_tracker;  // may be null
  };
  // Progress that was made in an activity.
  struct ActivityChange {
    int32_t ActivityID = 0;
    int32_t Amount = 0;
  };
  using ActivityChanges = std::vector<ActivityChange>;

  RewardProgressBarInstance();
  explicit RewardProgressBarInstance(QSJsonReader& a_reader);
  RewardProgressBarInstance(int32_t a_templateID, int32_t a_progress);  // no breakpoint is marked as reached
  RewardProgressBarInstance(int32_t a_templateID, int32_t a_progress, States a_states);
  ~RewardProgressBarInstance() override;
  Ref<RewardProgressBarInstance> Clone() const;
  void OnPostLoad();  // adapts the bar to its current template

  RewardProgressBarTemplate* Template() const;  // may return null
  int32_t TemplateID() const { return m_rewardProgressBarTID; }
  int32_t Progress() const { return m_progress; }
  int32_t Version() const { return m_version; }
  int32_t BreakpointCount() const { return static_cast<int32_t>(m_breakpointStates.size()); }

  // a_completedBreakpoints receives the breakpoints that were reached and may be null. a_eventId is the template id of
  // the live event, or -1 if there is none.
  void ProcessEvent(ServerShared::EventParticipant& a_participant, FixedValue a_multiplier,
                    CompletedBreakpoints* a_completedBreakpoints, int32_t a_eventId);

  // Applies the changes that a tracker has recorded. Afterwards the list contains only those that had an effect.
  void ApplyActivityChanges(ActivityChanges& a_changes, CompletedBreakpoints* a_completedBreakpoints,
                            float a_multiplier);
  void SetRewardProgressTracker(Ref<RewardProgressTracker> a_tracker);
  RewardProgressTracker* Tracker() const { return m_tracker.Get(); }

  BreakpointState GetBreakpointState(int32_t a_index) const;  // NotComplete for an invalid index
  void SetBreakpointCollected(int32_t a_index, const std::function<void()>& a_onCollected);
  bool HasCollectedAnyRewards() const;
  bool HasCollectedAllRewards() const;

  ActivityInstance* LookupActivityByName(std::string_view a_name) const;
  ActivityInstance* LookupActivityByID(int32_t a_id) const;
  int32_t GetActivityCompletionCount(std::string_view a_name) const;
  void ResetActivity(std::string_view a_name);
  std::string ToString() const override;

  // Arguments: the template id of the live event, the points that an activity has added (may be 0), and the source of
  // the activity.
  static Event<int32_t, int32_t, Enums::ActivitySource> OnAddEventProgress;

 private:
  void SyncWithTemplate();
  void SetState(int32_t a_index, BreakpointState a_state);
  void CheckGoal(const Object& a_activity, ActivityInstance& a_instance, FixedValue a_multiplier);
  void ReportReached(int32_t a_startIndex, CompletedBreakpoints* a_completedBreakpoints, int32_t a_eventId);

  int32_t m_rewardProgressBarTID = 0;
  int32_t m_progress = 0;
  std::vector<Ref<ActivityInstance>> m_activities;
  States m_breakpointStates;
  int32_t m_version = 0;
  mutable Ref<RewardProgressBarTemplate> m_template;
  Ref<RewardProgressTracker> m_tracker;  // may be null
};
QORV_ENUM(RewardProgressBarInstance::BreakpointState)

// Records the progress in a bar's activities, so that it can be applied again to another copy of the bar.
class RewardProgressTracker : public Object {
  QORV_TYPE(RewardProgressTracker, Object)
 public:
  bool HasChanges() const { return !m_changes.empty(); }
  void TrackActivityChange(RewardProgressBarInstance::ActivityChange a_change) { m_changes.push_back(a_change); }
  void ApplyActivityChanges(RewardProgressBarInstance& a_progressBar,
                            RewardProgressBarInstance::CompletedBreakpoints* a_completedBreakpoints,
                            float a_multiplier) {
    a_progressBar.ApplyActivityChanges(m_changes, a_completedBreakpoints, a_multiplier);
  }

 private:
  RewardProgressBarInstance::ActivityChanges m_changes;
};

class LootTableRewards;

// The server's reply when the player collects rewards of a breakpoint or a leaderboard.
class CollectProgressBarRewardResponse : public Object {
  QORV_TYPE(CollectProgressBarRewardResponse, Object)
 public:
  CollectProgressBarRewardResponse();
  ~CollectProgressBarRewardResponse() override;
  RewardLists Lists() const;

  std::vector<Ref<LootTableRewards>> m_rewards;  // one for each of m_rewardIDs
  std::vector<int32_t> m_rewardIDs;
};

}  // namespace qorv
