/*
 * Represents the purchase of one crystal slot as a process for the shop's queue. It takes over the
 * slot item, a callback for the end of the process and the shop entry, which may be null.
 * Cancelling leads straight to that callback.
 */
#include "store/shop/QorvDustStoreCrystalSlotPurchaseProcess.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "store/shop/QorvDustStoreCrystalSlotItem.h"

#include "ui/shop/ShopItemEntry.h"

namespace qorv {

QORV_DESCRIBE(QorvDustStoreCrystalSlotPurchaseProcess) {}

QorvDustStoreCrystalSlotPurchaseProcess::QorvDustStoreCrystalSlotPurchaseProcess(
    Ref<QorvDustStoreCrystalSlotItem> a_item, std::function<void()> a_callback, ShopItemEntry* a_shopItem)
    : m_crystalSlotItem(std::move(a_item)), m_callback(std::move(a_callback)), m_shopItem(a_shopItem) {}
QorvDustStoreCrystalSlotPurchaseProcess::~QorvDustStoreCrystalSlotPurchaseProcess() = default;

// Returns false whatever process follows, so two crystal purchases stay two separate processes.
bool QorvDustStoreCrystalSlotPurchaseProcess::CombineWith(QorvShopProcess& /*a_next*/) {
  return false;
}
void QorvDustStoreCrystalSlotPurchaseProcess::StartProcess(QorvShopProcessQueue& /*a_queue*/,
                                                           std::function<void()> /*a_displayFinished*/) {
  NotBuilt("QorvDustStoreCrystalSlotPurchaseProcess::StartProcess");
}
// Agrees to every cancellation. The test matters because calling an empty std::function throws
// std::bad_function_call.
bool QorvDustStoreCrystalSlotPurchaseProcess::TryCancel() {
  if (m_callback) m_callback();
  return true;
}

}  // namespace qorv
