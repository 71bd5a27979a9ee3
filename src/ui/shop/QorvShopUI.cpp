#include "ui/shop/QorvShopUI.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvShopUI) {}

Event<> QorvShopUI::OnStoreOpen;

Event<> QorvShopUI::OnStoreClose;

QorvShopUI* QorvShopUI::Instance() {
  return nullptr;
}

void QorvShopUI::Init(QorvShopCategory::CategoryType /*a_startingCategory*/, const std::string& /*a_accessPoint*/) {}

void QorvShopUI::JumpToCategory(QorvShopCategory::CategoryType /*a_category*/) {}

void QorvShopUI::PromptForTPJump() {}

void QorvShopUI::PromptForGoldJump() {}

void QorvShopUI::PromptForDustJump() {}

void QorvShopUI::ForceCloseUI() {}

void QorvShopUI::SetWaitingOnStoreActive(bool /*a_waits*/) {}

}  // namespace qorv
