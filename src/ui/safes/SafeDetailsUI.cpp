#include "ui/safes/SafeDetailsUI.h"

#include "client/NotBuilt.h"
#include "engine/screen/Button.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(SafeDetailsUI) {
  type.Add("m_collectButton", &Self::m_collectButton);
  type.Method("Animator_OnFinishClosing", &Self::Animator_OnFinishClosing);
  type.Method("OnCollectButtonClicked", &Self::OnCollectButtonClicked);
}

SafeDetailsUI::SafeDetailsUI() = default;
SafeDetailsUI::~SafeDetailsUI() = default;

void SafeDetailsUI::SetCollectButtonCallbackAction(std::function<void()> /*a_onCollect*/) {
  NotBuilt("SafeDetailsUI::SetCollectButtonCallbackAction");
}

void SafeDetailsUI::SetCollectButtonState(RewardProgressBarInstance::BreakpointState /*a_state*/) {
  NotBuilt("SafeDetailsUI::SetCollectButtonState");
}

void SafeDetailsUI::OnCollectButtonClicked() {
  NotBuilt("SafeDetailsUI::OnCollectButtonClicked");
}

void SafeDetailsUI::Animator_OnFinishClosing() {
  NotBuilt("SafeDetailsUI::Animator_OnFinishClosing");
}

}  // namespace qorv
