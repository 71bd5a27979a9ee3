// How an event in which players compete has ended: the first ranks, the player's own, and his reward, which he collects
// here. The town's home screen opens it once for each event.
#pragma once

#include <cstdint>
#include <memory>

#include "foundation/math/Vectors.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Button;
class EventLeaderboardRewardPanel;
class Leaderboard;
class LootTableRewards;
class Picture;
class QorvEventInstance;
class QorvEventLeaderboardComponentInstance;
class SafeTemplate;
class SegmentedLeaderboardParticipantEntry;
class Visual;

class EventLeaderboardPopupRewardUI final : public QorvBaseUI {
  QORV_TYPE(EventLeaderboardPopupRewardUI, QorvBaseUI)
 public:
  EventLeaderboardPopupRewardUI();
  ~EventLeaderboardPopupRewardUI() override;

  void Init(Ref<Leaderboard> a_leaderboard, Ref<QorvEventLeaderboardComponentInstance> a_leaderboardInstance);
  void OnCloseButton() { BaseClose(true); }
  void OnCollectButton();
  // True when a reveal or a shower has begun.
  bool ProcessCollectedLootTableRewards(const Ref<LootTableRewards>& a_rewards, const Ref<SafeTemplate>& a_safeTemplate,
                                        Vector3 a_showerEmitPos);

 private:
  Ref<QorvEventLeaderboardComponentInstance> Part() const;  // as it stands now; may be none
  int32_t FindPlayerRank() const;                           // -1 without one
  void ShowReward();
  void UpdatePlayerEntry();
  void CreateTopEntries();

  // Set in the tree.
  Ref<Visual> m_titleText;
  Ref<Visual> m_descText;
  Ref<Picture> m_bannerImage;
  int32_t m_topRankEntryTID = 0;
  Ref<SceneObject> m_topRankParent;
  int32_t m_numberOfTopRanksShown = 3;
  Ref<Button> m_collectButton;
  Ref<EventLeaderboardRewardPanel> m_rewardPanel;
  Ref<SegmentedLeaderboardParticipantEntry> m_playerEntry;  // may be none

  Ref<QorvEventInstance> m_event;
  int32_t m_componentID = 0;
  Ref<RewardProgressBarTemplate::RewardBreakpoint> m_breakpoint;  // of the player's rank; may be none
  Ref<Leaderboard> m_leaderboard;
  std::weak_ptr<void> m_collecting;  // as long as somebody may answer
};

}  // namespace qorv
