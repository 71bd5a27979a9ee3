#include "ui/events/EventBreakpointRewardEntry.h"

#include <utility>

#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "ui/army/RarityViews.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/offers/DMDisplayEntry.h"
#include "ui/safes/RewardToken.h"
#include "ui/safes/SafeContents.h"
#include "ui/safes/SafeDetailsUI.h"
#include "ui/widgets/QVControls.h"

namespace qorv {

QORV_DESCRIBE(EventBreakpointRewardEntry) {
  QORV_FIELDS(m_animator, m_nameText, m_countText, m_rewardIcon, m_useSmallPortraits, m_tokenRewardEntryTID,
              m_tokenRewardEntryParent, m_blockTokenRewardEntryTID, m_blockTokenEntryParent, m_detailsButton,
              m_clickBlocker);
  QORV_METHODS(ShowRewardDetails);
}

EventBreakpointRewardEntry::EventBreakpointRewardEntry() = default;
EventBreakpointRewardEntry::~EventBreakpointRewardEntry() = default;

// --- Content ---

void EventBreakpointRewardEntry::UpdateView(BreakpointState a_state, Ref<qorv::SafeTemplate> a_safeTemplate) {
  m_state = a_state;
  m_safeTemplate = std::move(a_safeTemplate);
  UIUtils::SetText(m_countText, LocSettings::Current().Nothing());
  UIUtils::SetActive(m_rewardIcon, m_safeTemplate != nullptr);
  if (m_safeTemplate) {
    ShowSafe();
  } else {
    UIUtils::SetText(m_nameText, LocSettings::Current().Nothing());
  }
  SetAnimatorState();
}

void EventBreakpointRewardEntry::ShowSafe() {
  UIUtils::SetText(m_nameText, m_safeTemplate->DisplayName);
  if (m_useSmallPortraits) SpriteDisplayData::UpdateImage(m_rewardIcon, m_safeTemplate->GetSmallIcon());
  const bool hasSmall = m_useSmallPortraits && m_safeTemplate->GetSmallIcon() != 0;
  if (m_rewardIcon && (!hasSmall || !m_rewardIcon->GetSprite())) {
    SpriteDisplayData::UpdateImage(m_rewardIcon, m_safeTemplate->GetIcon());
  }
  for (const auto& entry : m_safeTemplate->LootTableIDs) {
    if (entry && ShowToken(*entry)) break;
  }
  ShowFixedAmount();
}

void EventBreakpointRewardEntry::UpdateView(BreakpointState a_state, Ref<qorv::SafeTemplate> a_safeTemplate,
                                            bool a_isBlockTokens, int32_t a_lootEntryIndex) {
  m_state = a_state;
  m_safeTemplate = std::move(a_safeTemplate);
  if (a_isBlockTokens && a_lootEntryIndex >= 0) {
    const qorv::SafeTemplate::LootEntry& entry = *m_safeTemplate->LootTableIDs.at(size_t(a_lootEntryIndex));
    m_blockTokenEntry =
        RewardToken::AddBlock(entry, m_blockTokenRewardEntryTID, m_blockTokenEntryParent.Get(), TokenSize::Medium);
    ShowTokenTexts(m_state != BreakpointState::Complete);
    UIUtils::SetActive(m_rewardIcon, false);
    UIUtils::SetActive(m_countText, false);
    UIUtils::SetActive(m_nameText, false);
  }
  SetAnimatorState();
}

bool EventBreakpointRewardEntry::ShowToken(const qorv::SafeTemplate::LootEntry& a_entry) {
  const RewardToken token(*m_safeTemplate, a_entry);
  if (m_rewardIcon) m_rewardIcon->SetColor(Color(1, 1, 1, token ? 0 : 1));
  if (!token) return false;
  m_specificTokenEntry =
      token.AddRow(m_tokenRewardEntryTID, m_tokenRewardEntryParent.Get(), m_safeTemplate->DisplayName.Get());
  ShowTokenTexts(m_state != BreakpointState::Complete);
  UIUtils::SetActive(m_nameText, false);
  UIUtils::SetActive(m_countText, false);
  return true;
}

void EventBreakpointRewardEntry::ShowTokenTexts(bool a_show) {
  if (m_specificTokenEntry) {
    m_specificTokenEntry->SetQuantityActive(a_show);
    m_specificTokenEntry->SetItemNameActive(a_show);
  }
  if (m_blockTokenEntry) {
    m_blockTokenEntry->SetQuantityActive(a_show);
    m_blockTokenEntry->SetItemNameActive(a_show);
  }
}

void EventBreakpointRewardEntry::ShowFixedAmount() {
  const int32_t amount = SafeContents::FixedAmount(*m_safeTemplate);
  if (amount > 0) LocSettings::Current().SetAsMultipleText(m_countText, amount);
}

// --- State ---

// The animator loses its parameters while it is inactive.
void EventBreakpointRewardEntry::OnEnabled() {
  UIUtils::SetBool(m_animator, "bReady", m_state == BreakpointState::Complete);
  UIUtils::SetBool(m_animator, "bCollected", m_state == BreakpointState::Collected);
}

void EventBreakpointRewardEntry::SetAnimatorState() {
  OnEnabled();
  const bool isOpen = m_state == BreakpointState::NotComplete;
  UIUtils::SetInteractive(m_detailsButton, isOpen);
  UIUtils::SetEnabled(m_clickBlocker, isOpen);
}

void EventBreakpointRewardEntry::SetCollected() {
  m_state = BreakpointState::Collected;
  OnEnabled();
  ShowTokenTexts(true);
}

void EventBreakpointRewardEntry::ShowRewardDetails() {
  SafeDetailsUI* details = m_safeTemplate ? SafeDetailsUI::Open(*m_safeTemplate, true) : nullptr;
  if (!details) return;
  details->SetCollectButtonState(m_state);
  details->SetCollectButtonCallbackAction([self = Ref(this)] {
    if (self) self->CollectSafeReward();
  });
}

void EventBreakpointRewardEntry::CollectSafeReward() {
  del_OnCollectClicked.Raise(this);
}

}  // namespace qorv
