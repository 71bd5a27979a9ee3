// The details of an event with a leaderboard: the activities that earn points, the leaderboard, and the rewards of each
// tier of ranks. After the event, it shows the player's result and lets the player collect the reward.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "foundation/math/Vectors.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "ui/events/ActiveEventEntry.h"

namespace qorv {

class ColumnLayout;
class EventUIOpenedTimerHelper;
class LootTableRewards;
class QorvEventComponentData;
class QorvEventLeaderboardComponentInstance;
class SafeTemplate;
class SegmentedLeaderboardLoader;
class SegmentedLeaderboardRankRewardEntry;
class SizeHint;
class Visual;

class SegmentedLeaderboardEventDetailsPanel final : public ActiveEventEntry {
  QORV_TYPE(SegmentedLeaderboardEventDetailsPanel, ActiveEventEntry)
 public:
  using Tiers = std::vector<Ref<RewardProgressBarTemplate::RewardBreakpoint>>;

  SegmentedLeaderboardEventDetailsPanel();
  ~SegmentedLeaderboardEventDetailsPanel() override;

  void Init(Ref<QorvEventInstance> a_eventInstance, ActiveEventsUI* a_parentUI) override;
  // a_component: null for the first component of the event
  void Init(Ref<QorvEventInstance> a_eventInstance, const QorvEventComponentData* a_component,
            ActiveEventsUI* a_parentUI);
  void RefreshView() override;
  void Clear() override;
  void UpdateLeaderboardsAndRewards();
  void UpdateRewards(const Tiers& a_rewardBreakpoints);

  void ShowRewardDetails(int32_t a_index);  // a_index: the tier
  void CollectPrize();
  void OnCreated() override;
  // Returns true if SafeOpenUI was opened or a resource flies to its bar.
  bool ProcessCollectedLootTableRewards(const Ref<LootTableRewards>& a_rewards, const Ref<SafeTemplate>& a_safeTemplate,
                                        Vector3 a_showerEmitPos);

 private:
  Ref<QorvEventLeaderboardComponentInstance> Part() const;  // from the current event data; may be null
  void ShowNewRanks();
  void AddActivities();
  void HideTiers(size_t a_first);
  void EnlargeWonTier(size_t a_index);
  void ShowResult(int32_t a_rank, bool a_hasWon, bool a_isCollected);

  // Set by the .tree file. The lists have one element per tier.
  Ref<SceneObject> m_loadingSpinner;
  Ref<SceneObject> m_checkBackLaterErrorGO;
  std::vector<Ref<SegmentedLeaderboardRankRewardEntry>> m_rankRewards;
  Ref<SegmentedLeaderboardLoader> m_leaderboardLoader;
  Ref<EventUIOpenedTimerHelper> m_timerHelper;  // may be null
  float m_wonRewardHeight = 160;
  Ref<ColumnLayout> m_rankRewardsLayoutGroup;
  std::vector<Ref<SizeHint>> m_rankRewardsLayoutElements;
  Ref<SceneObject> m_resultPanelGO;
  Ref<Visual> m_resultText;
  Ref<SceneObject> m_noRewardGO;
  Ref<SceneObject> m_collectButtonGO;
  int32_t m_activityEntryTID = 0;
  Ref<SceneObject> m_activityEntryParent;

  int32_t m_componentID = 0;  // 0 until Init has found the leaderboard
  size_t m_rewardEarnedIndex = 0;
  std::weak_ptr<void> m_collecting;  // valid while a request for the reward is pending
};

}  // namespace qorv
