#include "ui/safes/SafeDetailsUI.h"

#include "engine/screen/Button.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"
#include "ui/widgets/UIFocus.h"

namespace qorv {

QORV_DESCRIBE(SafeDetailsUI) {
  type.Add("m_uiFocus", &Self::m_uiFocus);
  type.Add("m_collectButton", &Self::m_collectButton);
  type.Method("OnCollectButtonClicked", &Self::OnCollectButtonClicked);
  type.Method("Animator_OnFinishClosing", &Self::Animator_OnFinishClosing);
}

SafeDetailsUI::SafeDetailsUI() = default;
SafeDetailsUI::~SafeDetailsUI() = default;

void SafeDetailsUI::SetCollectButtonCallbackAction(std::function<void()> a_onCollect) {
  m_onCollect = std::move(a_onCollect);
}

void SafeDetailsUI::SetCollectButtonState(RewardProgressBarInstance::BreakpointState a_state) {
  const bool isComplete = a_state == RewardProgressBarInstance::BreakpointState::Complete;
  UIUtils::SetActive(m_collectButton, isComplete);
  UIUtils::SetInteractive(m_collectButton, isComplete);
}

void SafeDetailsUI::OnCollectButtonClicked() {
  if (m_onCollect) m_onCollect();
  if (m_uiFocus) m_uiFocus->CloseUI(false);
}

void SafeDetailsUI::Animator_OnFinishClosing() {
  Destroy(&Owner());
}

}  // namespace qorv
