// The details of an event in which players compete for ranks: what earns points, the board, and what each tier of ranks
// wins. When the event has ended it shows how the player did, and he collects his reward.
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
  // a_component: none for the first part of the event.
  void Init(Ref<QorvEventInstance> a_eventInstance, const QorvEventComponentData* a_component,
            ActiveEventsUI* a_parentUI);
  void RefreshView() override;
  void Clear() override;
  void UpdateLeaderboardsAndRewards();
  void UpdateRewards(const Tiers& a_rewardBreakpoints);

  void ShowRewardDetails(int32_t a_index);  // of a tier
  void CollectPrize();
  void OnCreated() override;
  // True when a reveal or a shower has begun.
  bool ProcessCollectedLootTableRewards(const Ref<LootTableRewards>& a_rewards, const Ref<SafeTemplate>& a_safeTemplate,
                                        Vector3 a_showerEmitPos);

 private:
  Ref<QorvEventLeaderboardComponentInstance> Part() const;  // as it stands now; may be none
  void ShowNewRanks();
  void AddActivities();
  void HideTiers(size_t a_first);
  void EnlargeWonTier(size_t a_index);
  void ShowResult(int32_t a_rank, bool a_hasWon, bool a_isCollected);

  // Set in the tree. There is a row for each tier.
  Ref<SceneObject> m_loadingSpinner;
  Ref<SceneObject> m_checkBackLaterErrorGO;
  std::vector<Ref<SegmentedLeaderboardRankRewardEntry>> m_rankRewards;
  Ref<SegmentedLeaderboardLoader> m_leaderboardLoader;
  Ref<EventUIOpenedTimerHelper> m_timerHelper;  // may be none
  float m_wonRewardHeight = 160;
  Ref<ColumnLayout> m_rankRewardsLayoutGroup;
  std::vector<Ref<SizeHint>> m_rankRewardsLayoutElements;
  Ref<SceneObject> m_resultPanelGO;
  Ref<Visual> m_resultText;
  Ref<SceneObject> m_noRewardGO;
  Ref<SceneObject> m_collectButtonGO;
  int32_t m_activityEntryTID = 0;
  Ref<SceneObject> m_activityEntryParent;

  int32_t m_componentID = 0;  // 0 before the event is known
  size_t m_rewardEarnedIndex = 0;
  std::weak_ptr<void> m_collecting;  // as long as somebody may answer
};

}  // namespace qorv
