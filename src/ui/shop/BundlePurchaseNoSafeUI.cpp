#include "ui/shop/BundlePurchaseNoSafeUI.h"

#include "client/input/InputManager.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIUtils.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

QORV_DESCRIBE(BundlePurchaseNoSafeUI) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_bundleTitleText, m_mailboxPanelTID);
  QORV_METHODS(OnCollectButtonClicked, Close);
}

BundlePurchaseNoSafeUI::BundlePurchaseNoSafeUI() = default;
BundlePurchaseNoSafeUI::~BundlePurchaseNoSafeUI() = default;

void BundlePurchaseNoSafeUI::OnEnabled() {
  if (InputManager::HasInstance()) InputManager::Instance()->GiveFocus(this);
}
void BundlePurchaseNoSafeUI::OnDisabled() {
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
}

void BundlePurchaseNoSafeUI::SetBundleName(const std::string& a_name) {
  UIUtils::SetMadlibArgs(m_bundleTitleText, LocSettings::GENERIC_MESSAGE_MADLIB, Value(a_name), true);
}

void BundlePurchaseNoSafeUI::OnCollectButtonClicked() {
  if (MainUICanvas* canvas = MainUICanvas::Instance()) canvas->LoadAndInstantiateTID(m_mailboxPanelTID);
  if (QorvShopUI* shop = QorvShopUI::Instance()) shop->CloseUI(false);
  Close();
}
void BundlePurchaseNoSafeUI::Close() {
  Destroy(&Owner());
}

}  // namespace qorv
