// The end of a reveal: everything that came out of the safes, in its order.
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
  void FadeItemsOut();  // the screen begins to fade
  void OnExit();        // it closes at home
  void ExitSummary();

  void OnDestroyed() override;

 private:
  void CreateRewardEntries();
  void FitGrid();
  Routine ShowEntriesCR();  // one by one

  // Set in the tree.
  Ref<CellLayout> m_rewardSummaryGrid;
  int32_t m_rewardSummaryEntryTID = 0;
  Ref<Animator> m_animator;

  Ref<SafeOpenUI> m_parent;
  std::vector<Ref<LootTableReward>> m_lootTableRewards;
  std::vector<Ref<RewardSummaryEntry>> m_rewardSummaryRewardEntries;
};

}  // namespace qorv
