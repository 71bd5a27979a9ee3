#include "ui/events/SegmentedLeaderboardEventDetailsPanel.h"

#include "assets/AssetCacher.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/SizeHint.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/world/events/QorvEventComponentTemplate.h"
#include "simulation/world/events/WorldEventClient.h"
#include "ui/base/UIUtils.h"
#include "ui/events/EventDescriptionPanel.h"
#include "ui/events/EventRewards.h"
#include "ui/events/EventUIOpenedTimerHelper.h"
#include "ui/events/LiveEvents.h"
#include "ui/events/SegmentedLeaderboardLoader.h"
#include "ui/events/SegmentedLeaderboardParticipantEntry.h"
#include "ui/events/SegmentedLeaderboardRankRewardEntry.h"
#include "ui/safes/SafeDetailsUI.h"

namespace qorv {

QORV_DESCRIBE(SegmentedLeaderboardEventDetailsPanel) {
  QORV_FIELDS(m_loadingSpinner, m_checkBackLaterErrorGO, m_rankRewards, m_leaderboardLoader, m_timerHelper,
              m_wonRewardHeight, m_rankRewardsLayoutGroup, m_rankRewardsLayoutElements, m_resultPanelGO, m_resultText,
              m_noRewardGO, m_collectButtonGO, m_activityEntryTID, m_activityEntryParent);
  QORV_METHODS(ShowRewardDetails, CollectPrize);
}

SegmentedLeaderboardEventDetailsPanel::SegmentedLeaderboardEventDetailsPanel() = default;
SegmentedLeaderboardEventDetailsPanel::~SegmentedLeaderboardEventDetailsPanel() = default;

// --- Event ---

void SegmentedLeaderboardEventDetailsPanel::Init(Ref<QorvEventInstance> a_eventInstance, ActiveEventsUI* a_parentUI) {
  Init(std::move(a_eventInstance), nullptr, a_parentUI);
}
void SegmentedLeaderboardEventDetailsPanel::Init(Ref<QorvEventInstance> a_eventInstance,
                                                 const QorvEventComponentData* a_component,
                                                 ActiveEventsUI* a_parentUI) {
  Clear();
  ActiveEventEntry::Init(std::move(a_eventInstance), a_parentUI);
  if (!a_component && m_eventInstance) a_component = LiveEvents::FirstPart(*m_eventInstance);
  if (!a_component || a_component->m_componentType != QorvEventComponentData::ComponentType::Leaderboard) return;
  m_componentID = a_component->m_componentID;
  if (!Part()) return;
  UpdateLeaderboardsAndRewards();
  AddActivities();
  if (m_timerHelper) m_timerHelper->SetEventId(m_eventInstance->m_templateId);
}

// The ranks can change while the panel is open, and change for the last time when the event ends.
void SegmentedLeaderboardEventDetailsPanel::OnCreated() {
  WorldEventClient::OnLeaderboardsUpdated.AddWhileRunning(this, &Self::ShowNewRanks);
}
void SegmentedLeaderboardEventDetailsPanel::ShowNewRanks() {
  const Ref<QorvEventLeaderboardComponentInstance> part = Part();
  if (part && part->GetLeaderboard()) UpdateLeaderboardsAndRewards();  // otherwise the old ranks stay visible
}

void SegmentedLeaderboardEventDetailsPanel::Clear() {
  ActiveEventEntry::Clear();
  m_componentID = 0;
  UIUtils::SetActive(m_loadingSpinner, false);
  HideTiers(0);
}
void SegmentedLeaderboardEventDetailsPanel::RefreshView() {
  ActiveEventEntry::RefreshView();
  UpdateLeaderboardsAndRewards();
}

Ref<QorvEventLeaderboardComponentInstance> SegmentedLeaderboardEventDetailsPanel::Part() const {
  if (!m_eventInstance || m_componentID == 0) return nullptr;
  return LiveEvents::Find(&QorvEventData::m_activeLeaderboardContainer, *m_eventInstance, m_componentID);
}

void SegmentedLeaderboardEventDetailsPanel::AddActivities() {
  const Ref<RewardProgressBarInstance> points = Part()->m_progressBarInstance;
  if (m_activityEntryTID == 0 || !points || !points->Template()) return;
  bool isEven = true;
  for (const Ref<RewardProgressBarTemplate::Activity>& activity : points->Template()->m_activities) {
    auto* row =
        AssetCacher::Get().InstantiateComponent<EventDescriptionPanel>(m_activityEntryTID, m_activityEntryParent.Get());
    if (!row) return;
    row->UpdateView(*activity, points.Get(), ActivityMultiplier());
    row->SetStyle(isEven);
    isEven = !isEven;
  }
}

// --- Leaderboard and tiers ---

void SegmentedLeaderboardEventDetailsPanel::UpdateLeaderboardsAndRewards() {
  const Ref<QorvEventLeaderboardComponentInstance> part = Part();
  if (!part || !m_leaderboardLoader) return;
  UIUtils::SetActive(m_loadingSpinner, true);
  UIUtils::SetActive(m_checkBackLaterErrorGO, false);
  const auto onShown = [this] {
    UIUtils::SetActive(m_loadingSpinner, false);
    const Ref<QorvEventLeaderboardComponentInstance> now = Part();
    if (now && now->Template()) UpdateRewards(now->Template()->m_rankBreakpoints);
  };
  const auto onFailed = [this] {
    UIUtils::SetActive(m_loadingSpinner, false);
    HideTiers(0);
    UIUtils::SetActive(m_checkBackLaterErrorGO, true);
  };
  m_leaderboardLoader->LoadLeaderboards(*part, onShown, onFailed);
}

void SegmentedLeaderboardEventDetailsPanel::HideTiers(size_t a_first) {
  for (size_t i = a_first; i < m_rankRewards.size(); ++i) UIUtils::SetActive(m_rankRewards[i], false);
}

void SegmentedLeaderboardEventDetailsPanel::UpdateRewards(const Tiers& a_rewardBreakpoints) {
  using enum RewardProgressBarInstance::BreakpointState;
  const SegmentedLeaderboardParticipantEntry* player = m_leaderboardLoader->playerEntry();
  const int32_t rank = player ? player->score() : -1;
  const Ref<QorvEventLeaderboardComponentInstance> part = Part();
  const bool isCollected = part && part->m_collectedRewards;
  const auto state = !m_isInGracePeriod ? NotComplete : isCollected ? Collected : Complete;

  // A player without a rank (-1) gets the reward of the first tier.
  bool hasWon = false;
  int32_t lastValue = -1;
  const size_t count = std::min(a_rewardBreakpoints.size(), m_rankRewards.size());
  for (size_t i = 0; i < count; ++i) {
    const RewardProgressBarTemplate::RewardBreakpoint& tier = *a_rewardBreakpoints[i];
    m_rankRewards[i]->UpdateView(tier, state, lastValue);
    lastValue = tier.m_value;
    const bool isWon = m_isInGracePeriod && !hasWon && tier.m_value >= rank;
    if (isWon) EnlargeWonTier(i);
    UIUtils::SetActive(m_rankRewards[i], isWon || !m_isInGracePeriod);
    hasWon = hasWon || isWon;
  }
  HideTiers(count);
  if (m_isInGracePeriod) ShowResult(rank, hasWon, isCollected);
}

void SegmentedLeaderboardEventDetailsPanel::EnlargeWonTier(size_t a_index) {
  m_rewardEarnedIndex = a_index;
  if (m_rankRewardsLayoutGroup) m_rankRewardsLayoutGroup->SetDrivesHeight(false);
  if (a_index < m_rankRewardsLayoutElements.size()) UIUtils::SetEnabled(m_rankRewardsLayoutElements[a_index], false);
  m_rankRewards[a_index]->Get<ScreenRect>()->SetSize(Axis::Vertical, m_wonRewardHeight);
}

void SegmentedLeaderboardEventDetailsPanel::ShowResult(int32_t a_rank, bool a_hasWon, bool a_isCollected) {
  UIUtils::SetActive(m_resultPanelGO, true);
  const Value place = a_rank > 0 ? Value(a_rank) : Value("–");
  UIUtils::SetMadlibArgs(m_resultText, LocSettings::GENERIC_MESSAGE_MADLIB, place, true);
  UIUtils::SetActive(m_collectButtonGO, a_hasWon && !a_isCollected);
  UIUtils::SetActive(m_noRewardGO, !a_hasWon);
}

// --- Rewards ---

void SegmentedLeaderboardEventDetailsPanel::ShowRewardDetails(int32_t a_index) {
  const Ref<QorvEventLeaderboardComponentInstance> part = Part();
  if (!part || !part->Template() || a_index < 0) return;
  const Tiers& tiers = part->Template()->m_rankBreakpoints;
  const auto index = static_cast<size_t>(a_index);
  if (index >= tiers.size() || tiers[index]->m_rewardIDs.empty()) return;
  SafeTemplate* safe = SafeManager::Find(tiers[index]->m_rewardIDs.front());
  if (safe) SafeDetailsUI::Open(*safe, false);
}

void SegmentedLeaderboardEventDetailsPanel::CollectPrize() {
  const Ref<QorvEventLeaderboardComponentInstance> part = Part();
  if (!part || part->m_collectedRewards || !m_collecting.expired()) return;
  const auto collecting = std::make_shared<char>();
  m_collecting = collecting;
  LiveEvents::Newest(m_eventInstance)->SeenEventCompleted();
  const Ref<SafeTemplate> safe = m_rankRewards.at(m_rewardEarnedIndex)->safeTemplate();
  const Vector3 from = m_collectButtonGO ? m_collectButtonGO->Position() : Vector3();
  part->CollectReward([self = Ref(this), collecting, safe, from](const std::vector<Ref<LootTableRewards>>* a_rewards) {
    const Ref<LootTableRewards> rewards = EventRewards::Merge(a_rewards);
    if (!self) {  // the screen was closed, but the rewards must be shown
      EventRewards::Show(rewards, safe, from, nullptr);
      return;
    }
    self->ProcessCollectedLootTableRewards(rewards, safe, from);
    if (rewards) UIUtils::SetActive(self->m_collectButtonGO, false);
  });
}

bool SegmentedLeaderboardEventDetailsPanel::ProcessCollectedLootTableRewards(const Ref<LootTableRewards>& a_rewards,
                                                                             const Ref<SafeTemplate>& a_safeTemplate,
                                                                             Vector3 a_showerEmitPos) {
  return EventRewards::Show(a_rewards, a_safeTemplate, a_showerEmitPos, &Owner());
}

}  // namespace qorv
