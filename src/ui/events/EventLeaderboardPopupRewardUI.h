// Shows the final result of an event with a leaderboard: the top ranks, the player's own rank, and the reward, which is
// collected here. The town HUD opens it once per event.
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
  // Returns true if SafeOpenUI was opened or a resource flies to its bar.
  bool ProcessCollectedLootTableRewards(const Ref<LootTableRewards>& a_rewards, const Ref<SafeTemplate>& a_safeTemplate,
                                        Vector3 a_showerEmitPos);

 private:
  Ref<QorvEventLeaderboardComponentInstance> Part() const;  // from the current event data; may be null
  int32_t FindPlayerRank() const;                           // -1 if the player has no rank
  void ShowReward();
  void UpdatePlayerEntry();
  void CreateTopEntries();

  // Set by the .tree file.
  Ref<Visual> m_titleText;
  Ref<Visual> m_descText;
  Ref<Picture> m_bannerImage;
  int32_t m_topRankEntryTID = 0;
  Ref<SceneObject> m_topRankParent;
  int32_t m_numberOfTopRanksShown = 3;
  Ref<Button> m_collectButton;
  Ref<EventLeaderboardRewardPanel> m_rewardPanel;
  Ref<SegmentedLeaderboardParticipantEntry> m_playerEntry;  // may be null

  Ref<QorvEventInstance> m_event;
  int32_t m_componentID = 0;
  Ref<RewardProgressBarTemplate::RewardBreakpoint> m_breakpoint;  // the tier of the player's rank; may be null
  Ref<Leaderboard> m_leaderboard;
  std::weak_ptr<void> m_collecting;  // valid while a request for the reward is pending
};

}  // namespace qorv
