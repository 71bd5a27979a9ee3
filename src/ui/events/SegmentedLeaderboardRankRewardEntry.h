// The rewards for a tier of ranks on an event's leaderboard.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"

namespace qorv {

class EventBreakpointRewardEntry;
class SafeTemplate;
class Visual;

class SegmentedLeaderboardRankRewardEntry final : public Component {
  QORV_TYPE(SegmentedLeaderboardRankRewardEntry, Component)
 public:
  using BreakpointState = RewardProgressBarInstance::BreakpointState;

  SegmentedLeaderboardRankRewardEntry();
  ~SegmentedLeaderboardRankRewardEntry() override;

  // a_lastValue: the last rank of the previous tier; -1 for the first tier
  void UpdateView(const RewardProgressBarTemplate::RewardBreakpoint& a_rewardBreakpoint, BreakpointState a_state,
                  int32_t a_lastValue);
  EventBreakpointRewardEntry* CreateRewardEntry(BreakpointState a_state, const Ref<SafeTemplate>& a_safe,
                                                bool a_isTokenBlock, int32_t a_lootEntryIndex);
  const Ref<SafeTemplate>& safeTemplate() const { return m_primarySafeTemplate; }  // may be null

 private:
  void ShowRanks(int32_t a_first, int32_t a_last);
  void AddRewards(BreakpointState a_state);

  // Set by the .tree file.
  Ref<Visual> m_placeText;
  int32_t m_rewardEntryTID = 0;
  Ref<SceneObject> m_rewardEntryAttachParent;

  std::vector<Ref<EventBreakpointRewardEntry>> m_rewardEntries;
  Ref<SafeTemplate> m_primarySafeTemplate;
};

}  // namespace qorv
