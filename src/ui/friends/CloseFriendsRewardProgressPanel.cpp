#include "ui/friends/CloseFriendsRewardProgressPanel.h"

#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "services/friends/CloseFriendsDisplayData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/friends/CloseFriendsUI.h"
#include "ui/safes/SafeDetailsUI.h"

namespace qorv {

QORV_DESCRIBE(CloseFriendsRewardProgressPanel) {
  QORV_FIELDS(m_glow, m_fill, m_rewardGO, m_rewardCollectedGO, m_rewardIcon, m_collectButtonGO, m_tokenIcon,
              m_tokenRarityBG);
  QORV_METHODS(ShowRewardDetails, CollectSafeReward);
}

CloseFriendsRewardProgressPanel::CloseFriendsRewardProgressPanel() = default;
CloseFriendsRewardProgressPanel::~CloseFriendsRewardProgressPanel() = default;

void CloseFriendsRewardProgressPanel::UpdateView(BreakpointState a_state,
                                                 const RewardProgressBarTemplate::RewardBreakpoint& a_breakpoint) {
  constexpr float c_wide = 100;
  m_state = a_state;
  m_safeTemplate = a_breakpoint.m_rewardIDs.empty() ? nullptr : SafeManager::Find(a_breakpoint.m_rewardIDs.front());
  if (m_rewardIcon && m_safeTemplate) {
    const bool isLarge = m_rewardIcon->Owner().Rect()->Area().width > c_wide;
    SpriteDisplayData::UpdateImage(m_rewardIcon, isLarge ? m_safeTemplate->GetIcon() : m_safeTemplate->GetSmallIcon());
  }
  if (a_state == BreakpointState::Collected) return SetAsCollected();
  const bool isReady = a_state == BreakpointState::Complete;
  const bool hasIcon = m_safeTemplate && m_rewardIcon;
  const bool hasReward = hasIcon && m_rewardIcon->GetSprite();
  UIUtils::SetActive(m_rewardCollectedGO, false);
  if (m_fill) m_fill->SetFillAmount(isReady ? 1 : 0);
  UIUtils::SetActive(m_rewardIcon, hasIcon);
  UIUtils::SetActive(m_rewardGO, hasReward);
  UIUtils::SetActive(m_collectButtonGO, isReady && hasReward);
  UIUtils::SetActive(m_tokenIcon, !hasIcon);
  UIUtils::SetActive(m_tokenRarityBG, false);
  UIUtils::SetActive(m_glow, isReady);
}

void CloseFriendsRewardProgressPanel::SetAsCollected() {
  UIUtils::SetActive(m_rewardGO, m_safeTemplate != nullptr);
  UIUtils::SetActive(m_rewardIcon, m_isFinal);
  UIUtils::SetActive(m_rewardCollectedGO, !m_isFinal && m_safeTemplate);
  UIUtils::SetActive(m_collectButtonGO, false);
  UIUtils::SetActive(m_glow, false);
  if (m_fill) m_fill->SetFillAmount(1);
}

void CloseFriendsRewardProgressPanel::SetAlternateRewardDisplay(const Ref<SceneObject>& a_reward,
                                                                const Ref<Picture>& a_icon,
                                                                const Ref<SceneObject>& a_collected) {
  m_isFinal = true;
  if (a_reward != m_rewardGO) {
    UIUtils::SetActive(m_rewardGO, false);
    m_rewardGO = a_reward;
    m_rewardIcon = a_icon;
  }
  if (a_collected != m_rewardCollectedGO) {
    UIUtils::SetActive(m_rewardCollectedGO, false);
    m_rewardCollectedGO = a_collected;
  }
}

void CloseFriendsRewardProgressPanel::ShowRewardDetails() {
  SafeDetailsUI* details = m_safeTemplate ? SafeDetailsUI::Open(*m_safeTemplate, false) : nullptr;
  if (!details) return;
  details->SetCollectButtonState(m_state);
  details->SetCollectButtonCallbackAction([self = Ref(this)] {
    if (self) self->CollectSafeReward();
  });
}
void CloseFriendsRewardProgressPanel::CollectSafeReward() {
  if (m_state != BreakpointState::Complete || !m_closeFriends) return;
  m_closeFriends->Collect(CloseFriendsDisplayData::GLOBAL_PROGRESSBAR_SLOT_INDEX, index, m_safeTemplate,
                          Owner().Position(), false, [self = Ref(this)] {
                            if (!self) return;
                            self->m_state = BreakpointState::Collected;
                            self->SetAsCollected();
                          });
}

}  // namespace qorv
