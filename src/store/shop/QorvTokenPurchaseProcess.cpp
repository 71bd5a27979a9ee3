/*
 * Represents the purchase of a token slot as a process for the shop's queue. It takes over the
 * token item and a callback, and unlike the dust store processes it holds no shop entry.
 */
#include "store/shop/QorvTokenPurchaseProcess.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "store/shop/QorvTokenStoreItem.h"

namespace qorv {

QORV_DESCRIBE(QorvTokenPurchaseProcess) {}

QorvTokenPurchaseProcess::QorvTokenPurchaseProcess(Ref<QorvTokenStoreItem> a_item, std::function<void()> a_callback)
    : m_tokenStoreItem(std::move(a_item)), m_callback(std::move(a_callback)) {}
QorvTokenPurchaseProcess::~QorvTokenPurchaseProcess() = default;

bool QorvTokenPurchaseProcess::CombineWith(QorvShopProcess& /*a_next*/) {
  return false;
}
void QorvTokenPurchaseProcess::StartProcess(QorvShopProcessQueue& /*a_queue*/,
                                            std::function<void()> /*a_displayFinished*/) {
  NotBuilt("QorvTokenPurchaseProcess::StartProcess");
}
// Reports success whether or not a callback was given; the callback runs before the caller gets
// the answer.
bool QorvTokenPurchaseProcess::TryCancel() {
  if (m_callback) m_callback();
  return true;
}

}  // namespace qorv
