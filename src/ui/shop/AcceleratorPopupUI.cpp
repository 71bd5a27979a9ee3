#include "ui/shop/AcceleratorPopupUI.h"

#include "engine/screen/Button.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvPlatformMessageBox.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(AcceleratorPopupUI) {
  QORV_FIELDS(m_acceleratorTitleText, m_acceleratorDescriptionText, m_acceleratorPopupBuyButton);
  QORV_METHODS(OnPurchaseAcceleratorConfirmButtonClicked);
}

AcceleratorPopupUI::AcceleratorPopupUI() = default;
AcceleratorPopupUI::~AcceleratorPopupUI() = default;

void AcceleratorPopupUI::Init(const Ref<QorvEventBooster>& a_booster, std::function<void()> /*a_onPurchaseSuccess*/) {
  if (!a_booster) return;
  UIUtils::SetText(m_acceleratorTitleText, a_booster->m_displayName);
  UIUtils::SetText(m_acceleratorDescriptionText, a_booster->m_description);
}

// The catalog has nothing to sell yet (CatalogManager::IsAvailable): the store's own message.
void AcceleratorPopupUI::OnPurchaseAcceleratorConfirmButtonClicked() {
  QorvPlatformMessageBox::QorvOK(GameSettings::Texts().PurchaseStoreOffline());
}

void AcceleratorPopupUI::SetPurchaseButtonInteractable(bool a_interactable) {
  UIUtils::SetInteractive(m_acceleratorPopupBuyButton, a_interactable);
}

}  // namespace qorv
