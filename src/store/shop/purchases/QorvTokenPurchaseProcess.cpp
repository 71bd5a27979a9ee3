#include "store/shop/purchases/QorvTokenPurchaseProcess.h"

#include "foundation/types/Describe.h"
#include "store/shop/shelves/QorvTokenStoreItem.h"

namespace qorv {

QORV_DESCRIBE(QorvTokenPurchaseProcess) {}

QorvTokenPurchaseProcess::QorvTokenPurchaseProcess(Ref<QorvTokenStoreItem> a_item, std::function<void()> a_callback)
    : DailyPurchaseProcess(std::move(a_callback)), m_tokenStoreItem(std::move(a_item)) {
  ++m_tokenStoreItem->PendingPurchaseCount;
  m_tokenStoreItem->UpdateHudWithPendingResourceChange();
}

DailyStoreItem& QorvTokenPurchaseProcess::Item() const {
  return *m_tokenStoreItem;
}

bool QorvTokenPurchaseProcess::CombineWith(QorvShopProcess& a_next) {
  const auto* next = dynamic_cast<const QorvTokenPurchaseProcess*>(&a_next);
  if (!next || next->m_tokenStoreItem != m_tokenStoreItem) return false;
  m_quantity += next->m_quantity;
  return true;
}

bool QorvTokenPurchaseProcess::Buy(DailyStoreItem::Callback a_callback) {
  return m_tokenStoreItem->Buy(std::move(a_callback), m_quantity);
}

void QorvTokenPurchaseProcess::OnEnd() {
  m_tokenStoreItem->PendingPurchaseCount -= m_quantity;
  m_tokenStoreItem->RefreshDisplayCost();
}

}  // namespace qorv
