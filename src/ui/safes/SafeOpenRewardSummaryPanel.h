// The summary at the end of SafeOpenUI: all rewards in the order in which they were revealed.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class CellLayout;
class LootTableReward;
class RewardSummaryEntry;
class SafeOpenUI;

class SafeOpenRewardSummaryPanel final : public Component {
  QORV_TYPE(SafeOpenRewardSummaryPanel, Component)
 public:
  SafeOpenRewardSummaryPanel();
  ~SafeOpenRewardSummaryPanel() override;

  void Init(SafeOpenUI* a_parent, std::vector<Ref<LootTableReward>> a_rewards);
  const std::vector<Ref<RewardSummaryEntry>>& Entries() const { return m_rewardSummaryRewardEntries; }

  void OnSummaryClicked();
  void FadeItemsOut();  // called when the fade-out starts
  void OnExit();        // called when the screen closes in the player's town
  void ExitSummary();

  void OnDestroyed() override;

 private:
  void CreateRewardEntries();
  void FitGrid();
  Routine ShowEntriesCR();  // one by one

  // Set by the .tree file.
  Ref<CellLayout> m_rewardSummaryGrid;
  int32_t m_rewardSummaryEntryTID = 0;
  Ref<Animator> m_animator;

  Ref<SafeOpenUI> m_parent;
  std::vector<Ref<LootTableReward>> m_lootTableRewards;
  std::vector<Ref<RewardSummaryEntry>> m_rewardSummaryRewardEntries;
};

}  // namespace qorv
