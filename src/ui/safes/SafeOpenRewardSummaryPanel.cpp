#include "ui/safes/SafeOpenRewardSummaryPanel.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "ui/base/UIUtils.h"
#include "ui/safes/RewardSummaryEntry.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

QORV_DESCRIBE(SafeOpenRewardSummaryPanel) {
  QORV_FIELDS(m_rewardSummaryGrid, m_rewardSummaryEntryTID, m_animator);
  QORV_METHODS(OnSummaryClicked);
}

constexpr size_t c_longestLine = 4;       // more rewards are split into two lines
constexpr float c_secondsBetween = 0.1f;  // delay before the next reward appears
constexpr float c_longestShow = 1;
constexpr float c_largest = 1.2f;

SafeOpenRewardSummaryPanel::SafeOpenRewardSummaryPanel() = default;
SafeOpenRewardSummaryPanel::~SafeOpenRewardSummaryPanel() = default;

void SafeOpenRewardSummaryPanel::Init(SafeOpenUI* a_parent, std::vector<Ref<LootTableReward>> a_rewards) {
  m_parent = a_parent;
  m_lootTableRewards = std::move(a_rewards);
  CreateRewardEntries();
}

void SafeOpenRewardSummaryPanel::CreateRewardEntries() {
  if (!m_rewardSummaryGrid) return;
  for (const Ref<LootTableReward>& reward : m_lootTableRewards) {
    auto* entry = AssetCacher::Get().InstantiateComponent<RewardSummaryEntry>(m_rewardSummaryEntryTID,
                                                                              &m_rewardSummaryGrid->Owner());
    if (!entry) continue;
    m_rewardSummaryRewardEntries.emplace_back(entry);
    entry->Init(reward);
  }
  const int lines = m_rewardSummaryRewardEntries.size() > c_longestLine ? 2 : 1;
  m_rewardSummaryGrid->SetFixed(m_rewardSummaryGrid->Fixed(), lines);
  FitGrid();
  Start(ShowEntriesCR());
}

// Scales the grid so that all rewards fit on the screen. A few rewards are enlarged.
void SafeOpenRewardSummaryPanel::FitGrid() {
  const int lines = m_rewardSummaryGrid->FixedCount();
  const int columns = (static_cast<int>(m_rewardSummaryRewardEntries.size()) + lines - 1) / lines;
  const Vector2 cell = m_rewardSummaryGrid->CellSize() + m_rewardSummaryGrid->Spacing();
  SceneObject& grid = m_rewardSummaryGrid->Owner();
  const ScreenRect& room = grid.MakeRect();
  const float widest = room.Width() / std::max(static_cast<float>(columns) * cell.x, 1.0f);
  const float highest = room.Height() / std::max(static_cast<float>(lines) * cell.y, 1.0f);
  grid.SetLocalScale(Vector3::One * std::min({c_largest, widest, highest}));
}

Routine SafeOpenRewardSummaryPanel::ShowEntriesCR() {
  // Ignores taps at first: a player who is still tapping to skip the reveal must not open a reward's details.
  constexpr float c_untilRead = 0.6f;
  SceneObject& grid = m_rewardSummaryGrid->Owner();
  FadeGroup* touch = grid.Get<FadeGroup>();
  if (!touch) touch = grid.Add<FadeGroup>();
  touch->SetBlocksHits(false);
  const auto count = static_cast<float>(m_rewardSummaryRewardEntries.size());
  const float between = std::min(c_secondsBetween, c_longestShow / std::max(count, 1.0f));
  for (size_t i = 0; i < m_rewardSummaryRewardEntries.size(); ++i) {
    co_await Seconds(between);
    const Ref<RewardSummaryEntry>& entry = m_rewardSummaryRewardEntries[i];
    if (entry) UIUtils::SetTrigger(entry->Get<Animator>(), "tShow");
  }
  co_await Seconds(c_untilRead);
  touch->SetBlocksHits(true);
}

void SafeOpenRewardSummaryPanel::OnSummaryClicked() {
  if (m_parent) m_parent->Animator_OnClick();
}

void SafeOpenRewardSummaryPanel::FadeItemsOut() {
  for (const Ref<RewardSummaryEntry>& entry : m_rewardSummaryRewardEntries) {
    if (entry) entry->TriggerTokenAnimation();
  }
}

void SafeOpenRewardSummaryPanel::OnExit() {
  for (const Ref<RewardSummaryEntry>& entry : m_rewardSummaryRewardEntries) {
    if (entry) entry->OnExit();
  }
}

void SafeOpenRewardSummaryPanel::ExitSummary() {
  UIUtils::SetTrigger(m_animator, "tHide");
}

void SafeOpenRewardSummaryPanel::OnDestroyed() {
  for (const Ref<RewardSummaryEntry>& entry : m_rewardSummaryRewardEntries) {
    if (entry) Destroy(&entry->Owner());
  }
  m_rewardSummaryRewardEntries.clear();
}

}  // namespace qorv
