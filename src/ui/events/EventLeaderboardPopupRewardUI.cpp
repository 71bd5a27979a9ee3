#include "ui/events/EventLeaderboardPopupRewardUI.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "services/friends/PlayerHandle.h"
#include "services/scores/Leaderboard.h"
#include "services/scores/ScoreData.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/world/events/QorvEventComponentTemplate.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/events/EventLeaderboardRewardPanel.h"
#include "ui/events/EventRewards.h"
#include "ui/events/LiveEvents.h"
#include "ui/events/SegmentedLeaderboardParticipantEntry.h"

namespace qorv {

QORV_DESCRIBE(EventLeaderboardPopupRewardUI) {
  QORV_FIELDS(m_titleText, m_descText, m_bannerImage, m_topRankEntryTID, m_topRankParent, m_numberOfTopRanksShown,
              m_collectButton, m_rewardPanel, m_playerEntry);
  QORV_METHODS(OnCloseButton, OnCollectButton);
}

EventLeaderboardPopupRewardUI::EventLeaderboardPopupRewardUI() = default;
EventLeaderboardPopupRewardUI::~EventLeaderboardPopupRewardUI() = default;

void EventLeaderboardPopupRewardUI::Init(Ref<Leaderboard> a_leaderboard,
                                         Ref<QorvEventLeaderboardComponentInstance> a_leaderboardInstance) {
  m_leaderboard = std::move(a_leaderboard);
  const QorvEventData* events = LiveEvents::Record();
  m_event =
      m_leaderboard && a_leaderboardInstance && events ? events->FindEventInstance(*a_leaderboardInstance) : nullptr;
  const QorvEventTemplate* content = m_event ? m_event->Template() : nullptr;
  if (!content) return BaseClose(true);
  m_componentID = a_leaderboardInstance->m_componentId;
  UIUtils::SetText(m_titleText, content->TitleText);
  UIUtils::SetText(m_descText, content->DescriptionText);
  SpriteDisplayData::UpdateImage(m_bannerImage, content->m_thumbnailTID);
  ShowReward();
  UpdatePlayerEntry();
  CreateTopEntries();
}

Ref<QorvEventLeaderboardComponentInstance> EventLeaderboardPopupRewardUI::Part() const {
  if (!m_event) return nullptr;
  return LiveEvents::Find(&QorvEventData::m_activeLeaderboardContainer, *m_event, m_componentID);
}

// The last score of a leaderboard is never shown.
static Leaderboard::Scores ShownScores(const Leaderboard& a_board) {
  Leaderboard::Scores scores = a_board.scores();
  if (!scores.empty()) scores.pop_back();
  return scores;
}

int32_t EventLeaderboardPopupRewardUI::FindPlayerRank() const {
  int32_t rank = -1;
  for (const Ref<ScoreData>& score : ShownScores(*m_leaderboard)) {
    if (score->IsLocalPlayerScore()) rank = score->rank();
  }
  return rank;
}

// A player without a rank (-1) gets the reward of the first tier.
void EventLeaderboardPopupRewardUI::ShowReward() {
  const Ref<QorvEventLeaderboardComponentInstance> part = Part();
  const int32_t rank = FindPlayerRank();
  m_breakpoint = nullptr;
  if (const QorvEventLeaderboardComponentTemplate* content = part ? part->Template() : nullptr) {
    const auto& tiers = content->m_rankBreakpoints;
    const auto won =
        std::ranges::find_if(tiers, [rank](const auto& a_tier) { return a_tier && a_tier->m_value >= rank; });
    if (won != tiers.end()) m_breakpoint = *won;
  }
  const bool isWaiting = m_breakpoint && !part->m_collectedRewards;
  UIUtils::SetActive(m_collectButton, isWaiting);
  UIUtils::SetActive(m_rewardPanel, isWaiting);
  if (isWaiting && m_rewardPanel) m_rewardPanel->Init(*m_event, *m_breakpoint);
}

void EventLeaderboardPopupRewardUI::UpdatePlayerEntry() {
  UIUtils::SetActive(m_playerEntry, false);
  for (const Ref<ScoreData>& score : ShownScores(*m_leaderboard)) {
    if (!m_playerEntry || !score->IsLocalPlayerScore()) continue;
    m_playerEntry->Owner().SetActive(true);
    m_playerEntry->UpdateView(score);
  }
}

void EventLeaderboardPopupRewardUI::CreateTopEntries() {
  Leaderboard::Scores first = ShownScores(*m_leaderboard);
  first.resize(std::min(first.size(), static_cast<size_t>(std::max(0, m_numberOfTopRanksShown))));
  for (const Ref<ScoreData>& score : first) {
    auto* row = AssetCacher::Get().InstantiateComponent<SegmentedLeaderboardParticipantEntry>(m_topRankEntryTID,
                                                                                              m_topRankParent.Get());
    if (row) row->UpdateView(score);
  }
}

// --- Collecting the reward ---

void EventLeaderboardPopupRewardUI::OnCollectButton() {
  const Ref<QorvEventLeaderboardComponentInstance> part = Part();
  if (!part || !m_breakpoint || part->m_collectedRewards || !m_collecting.expired()) return;
  const std::shared_ptr<void> collecting = LoadingPopupUI::ShowWhileHeld();
  m_collecting = collecting;
  const std::vector<int32_t>& safes = m_breakpoint->m_rewardIDs;
  const Ref<SafeTemplate> safe = safes.empty() ? nullptr : SafeManager::Find(safes.back());
  const Vector3 from = m_collectButton ? m_collectButton->Owner().Position() : Vector3();
  part->CollectReward([self = Ref(this), collecting, safe, from](const std::vector<Ref<LootTableRewards>>* a_rewards) {
    LoadingPopupUI::HideLoadingPopup();
    const Ref<LootTableRewards> rewards = EventRewards::Merge(a_rewards);
    if (!self) {  // the screen was closed, but the rewards must be shown
      EventRewards::Show(rewards, safe, from, nullptr);
      return;
    }
    self->ProcessCollectedLootTableRewards(rewards, safe, from);
    UIUtils::SetInteractive(self->m_collectButton, false);
    self->BaseClose(self->Owner().Active());  // without animation if OpenMeteorUI has hidden this screen
  });
}

bool EventLeaderboardPopupRewardUI::ProcessCollectedLootTableRewards(const Ref<LootTableRewards>& a_rewards,
                                                                     const Ref<SafeTemplate>& a_safeTemplate,
                                                                     Vector3 a_showerEmitPos) {
  return EventRewards::Show(a_rewards, a_safeTemplate, a_showerEmitPos, &Owner());
}

}  // namespace qorv
