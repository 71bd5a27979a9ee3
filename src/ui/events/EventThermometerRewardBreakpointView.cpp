#include "ui/events/EventThermometerRewardBreakpointView.h"

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/economy/safes/SafeManager.h"
#include "ui/base/UIUtils.h"
#include "ui/events/EventBreakpointRewardEntry.h"
#include "ui/safes/RewardToken.h"
#include "ui/widgets/QVControls.h"

namespace qorv {

QORV_DESCRIBE(EventThermometerRewardBreakpointView) {
  QORV_FIELDS(m_rewardAnimator, m_fill, m_valueText, m_valueCompleteText, m_rewardEntryTID, m_rewardEntryAttachParent,
              m_bannerParent, m_bannerText);
  QORV_METHODS(OnCollectButtonClicked);
}

EventThermometerRewardBreakpointView::EventThermometerRewardBreakpointView() = default;
EventThermometerRewardBreakpointView::~EventThermometerRewardBreakpointView() = default;

// --- Content ---

void EventThermometerRewardBreakpointView::UpdateView(BreakpointState a_state, float a_progress,
                                                      Ref<RewardBreakpoint> a_rewardBreakpoint,
                                                      Ref<RewardBreakpointDisplay> a_breakpointDisplay) {
  m_state = a_state;
  m_rewardBreakpointDisplay = std::move(a_breakpointDisplay);
  ShowBanner();
  if (!a_rewardBreakpoint) {
    for (const auto& entry : m_rewardEntries) Destroy(&entry->Owner());
    m_rewardEntries.clear();
    return;
  }
  for (const int32_t safe : a_rewardBreakpoint->m_rewardIDs) AddRewards(safe);
  if (m_state == BreakpointState::Collected) {
    SetCollected();
  } else {
    UpdateFillAmount(m_state == BreakpointState::Complete ? 1 : a_progress);
    OnEnabled();
  }
  m_value = m_rewardEntries.empty() ? 0 : a_rewardBreakpoint->m_value;
  UIUtils::SetMadlibArgs(m_valueText, "NUM", m_value, true);
  UIUtils::SetMadlibArgs(m_valueCompleteText, "NUM", m_value, true);
  UIUtils::SetActive(m_valueText, m_state == BreakpointState::NotComplete);
  UIUtils::SetActive(m_valueCompleteText, m_valueText && m_state != BreakpointState::NotComplete);
}

void EventThermometerRewardBreakpointView::ShowBanner() {
  if (!m_bannerParent || !m_bannerText) return;
  LocalizationText* text = m_rewardBreakpointDisplay ? m_rewardBreakpointDisplay->m_bannerText.Get() : nullptr;
  UIUtils::SetActive(m_bannerParent, text);
  if (text) UIUtils::SetText(m_bannerText, text);
}

// Blocks of tokens are shown individually instead of the safe that contains them.
void EventThermometerRewardBreakpointView::AddRewards(int32_t a_safeID) {
  const Ref<qorv::SafeTemplate> safe = SafeManager::Find(a_safeID);
  bool hasBlocks = false;
  for (size_t index = 0; safe && index < safe->LootTableIDs.size(); ++index) {
    const auto& loot = safe->LootTableIDs[index];
    if (!loot || !RewardToken::IsBlock(*loot)) continue;
    hasBlocks = true;
    if (auto* entry = CreateRewardEntry()) entry->UpdateView(m_state, safe, true, int32_t(index));
  }
  if (hasBlocks) return;
  if (auto* entry = CreateRewardEntry()) entry->UpdateView(m_state, safe);
}

EventBreakpointRewardEntry* EventThermometerRewardBreakpointView::CreateRewardEntry() {
  auto* entry = AssetCacher::Get().InstantiateComponent<EventBreakpointRewardEntry>(m_rewardEntryTID,
                                                                                    m_rewardEntryAttachParent.Get());
  if (!entry) return nullptr;
  entry->del_OnCollectClicked.Add(this, &Self::CollectSafeReward);
  m_rewardEntries.push_back(entry);
  return entry;
}

Ref<SafeTemplate> EventThermometerRewardBreakpointView::SafeTemplate() const {
  Ref<qorv::SafeTemplate> found;
  for (const auto& entry : m_rewardEntries) {
    qorv::SafeTemplate* safe = entry->SafeTemplate();
    if (safe && (!found || safe->OpenSafePrefabType != SafePrefabType::NONE)) found = safe;
  }
  return found;
}

// --- State ---

// The animator loses its parameters while it is inactive.
void EventThermometerRewardBreakpointView::OnEnabled() {
  ShowState(m_state == BreakpointState::Complete, m_state == BreakpointState::Collected);
  UIUtils::SetBool(m_rewardAnimator, "bEmphasize",
                   m_rewardBreakpointDisplay &&
                       m_rewardBreakpointDisplay->m_displayState == RewardProgressBarTemplate::DisplayState::Big);
}
// Breaks reference cycles: the entries refer to this view.
void EventThermometerRewardBreakpointView::OnDestroyed() {
  m_rewardEntries.clear();
}
void EventThermometerRewardBreakpointView::ShowState(bool a_isReady, bool a_isCollected) {
  UIUtils::SetBool(m_rewardAnimator, "bReady", a_isReady);
  UIUtils::SetBool(m_rewardAnimator, "bCollected", a_isCollected);
}

void EventThermometerRewardBreakpointView::SetCollected() {
  m_state = BreakpointState::Collected;
  OnEnabled();
  UpdateFillAmount(1);
  for (const auto& entry : m_rewardEntries) entry->SetCollected();
}
void EventThermometerRewardBreakpointView::SetComplete() {
  ShowState(true, false);
}
void EventThermometerRewardBreakpointView::ResetPanel() {
  m_state = BreakpointState::NotComplete;
  ShowState(false, false);
  UpdateFillAmount(0);
  for (const auto& entry : m_rewardEntries) Destroy(&entry->Owner());
  m_rewardEntries.clear();
}

void EventThermometerRewardBreakpointView::UpdateFillAmount(float a_fillPercent) {
  if (m_fill) m_fill->SetFillAmount(a_fillPercent);
}
void EventThermometerRewardBreakpointView::SetFillColor(Color a_color) {
  if (m_fill) m_fill->SetColor(a_color);
  if (m_valueText) m_valueText->SetColor(a_color);
}

// --- Collecting rewards ---

void EventThermometerRewardBreakpointView::CollectSafeReward(EventBreakpointRewardEntry* /*a_rewardEntry*/) {
  OnCollectButtonClicked();
}
void EventThermometerRewardBreakpointView::OnCollectButtonClicked() {
  del_OnCollectClicked.Raise(this);
}

}  // namespace qorv
