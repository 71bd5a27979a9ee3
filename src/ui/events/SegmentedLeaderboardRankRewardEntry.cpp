#include "ui/events/SegmentedLeaderboardRankRewardEntry.h"

#include <ranges>

#include "assets/AssetCacher.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/safes/SafeManager.h"
#include "ui/base/UIUtils.h"
#include "ui/events/EventBreakpointRewardEntry.h"
#include "ui/safes/RewardToken.h"

namespace qorv {

QORV_DESCRIBE(SegmentedLeaderboardRankRewardEntry) {
  QORV_FIELDS(m_placeText, m_rewardEntryTID, m_rewardEntryAttachParent);
}

SegmentedLeaderboardRankRewardEntry::SegmentedLeaderboardRankRewardEntry() = default;
SegmentedLeaderboardRankRewardEntry::~SegmentedLeaderboardRankRewardEntry() = default;

void SegmentedLeaderboardRankRewardEntry::UpdateView(
    const RewardProgressBarTemplate::RewardBreakpoint& a_rewardBreakpoint, BreakpointState a_state,
    int32_t a_lastValue) {
  ShowRanks(a_lastValue == -1 ? a_rewardBreakpoint.m_value : a_lastValue + 1, a_rewardBreakpoint.m_value);
  for (const Ref<EventBreakpointRewardEntry>& reward : m_rewardEntries) {
    reward->Owner().SetActive(false);
    Destroy(&reward->Owner());
  }
  m_rewardEntries.clear();
  for (const int32_t safe : std::views::reverse(a_rewardBreakpoint.m_rewardIDs)) {
    m_primarySafeTemplate = SafeManager::Find(safe);
    AddRewards(a_state);
  }
  // There is only room for one entry per safe.
  for (size_t i = a_rewardBreakpoint.m_rewardIDs.size(); i < m_rewardEntries.size(); ++i) {
    m_rewardEntries[i]->Owner().SetActive(false);
  }
}

void SegmentedLeaderboardRankRewardEntry::ShowRanks(int32_t a_first, int32_t a_last) {
  const LocSettings& texts = LocSettings::Current();
  LocalizationText* last = texts.GetNthText(a_last);
  if (a_first == a_last) return UIUtils::SetText(m_placeText, last);
  UIUtils::SetText(m_placeText, texts.NumberRange());
  UIUtils::SetMadlibArgs(m_placeText, "MIN", Value(a_first), false);
  UIUtils::SetMadlibArgs(m_placeText, "MAX", Value(last ? last->Text() : ""), true);
}

// Blocks of tokens are shown individually instead of the safe that contains them.
void SegmentedLeaderboardRankRewardEntry::AddRewards(BreakpointState a_state) {
  bool hasBlocks = false;
  const size_t count = m_primarySafeTemplate ? m_primarySafeTemplate->LootTableIDs.size() : 0;
  for (size_t i = 0; i < count; ++i) {
    const Ref<SafeTemplate::LootEntry>& entry = m_primarySafeTemplate->LootTableIDs[i];
    if (!entry || !RewardToken::IsBlock(*entry)) continue;
    CreateRewardEntry(a_state, m_primarySafeTemplate, true, static_cast<int32_t>(i));
    hasBlocks = true;
  }
  if (!hasBlocks) CreateRewardEntry(a_state, m_primarySafeTemplate, false, -1);
}

EventBreakpointRewardEntry* SegmentedLeaderboardRankRewardEntry::CreateRewardEntry(BreakpointState a_state,
                                                                                   const Ref<SafeTemplate>& a_safe,
                                                                                   bool a_isTokenBlock,
                                                                                   int32_t a_lootEntryIndex) {
  auto* reward = AssetCacher::Get().InstantiateComponent<EventBreakpointRewardEntry>(m_rewardEntryTID,
                                                                                     m_rewardEntryAttachParent.Get());
  if (!reward) return nullptr;
  m_rewardEntries.push_back(reward);
  if (a_isTokenBlock) {
    reward->UpdateView(a_state, a_safe, true, a_lootEntryIndex);
  } else {
    reward->UpdateView(a_state, a_safe);
  }
  reward->SetCollected();
  return reward;
}

}  // namespace qorv
