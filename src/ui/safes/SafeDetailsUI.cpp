#include "ui/safes/SafeDetailsUI.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/LootManager.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/flow/OpenScreen.h"
#include "ui/safes/SafeContents.h"
#include "ui/widgets/UIFocus.h"

namespace qorv {

QORV_DESCRIBE(SafeDetailsUI) {
  QORV_FIELDS(m_uiFocus, m_collectButton);
  QORV_METHODS(OnCollectButtonClicked, Animator_OnFinishClosing);
}

SafeDetailsUI::SafeDetailsUI() = default;
SafeDetailsUI::~SafeDetailsUI() = default;

SafeDetailsUI* SafeDetailsUI::Open(SafeTemplate& a_safe, bool a_useSafeLevel) {
  constexpr int c_overOthers = 20;
  LootAmountsTemplate* amounts = SafeContents::AmountsOf(a_safe);
  auto* details = amounts ? OpenScreen<SafeDetailsUI>(&QorvUISettings::SafeDetailsPopupTID) : nullptr;
  if (!details) return nullptr;
  details->SetupInfoPanel(a_safe, *amounts, a_useSafeLevel);
  Canvas::Raise(details->Owner(), c_overOthers);
  return details;
}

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
