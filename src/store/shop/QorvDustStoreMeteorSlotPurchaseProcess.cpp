/*
 * Represents the purchase of one meteor slot as a process for the shop's queue. Besides the slot
 * item and the shop entry it takes over three callbacks: one for the end of the process, one for
 * the beginning of the loot display and one for the end of the safe display. Cancelling runs only
 * the first of them.
 */
#include "store/shop/QorvDustStoreMeteorSlotPurchaseProcess.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "store/shop/LootBundle.h"
#include "store/shop/QorvDustStoreMeteorSlotItem.h"
#include "ui/shop/ShopItemEntry.h"

namespace qorv {

QORV_DESCRIBE(QorvDustStoreMeteorSlotPurchaseProcess) {}

QorvDustStoreMeteorSlotPurchaseProcess::QorvDustStoreMeteorSlotPurchaseProcess(
    Ref<QorvDustStoreMeteorSlotItem> a_item, std::function<void()> a_callback, ShopItemEntry* a_shopItem,
    std::function<void(bool, LootBundle&)> a_onDisplayBegin, std::function<void()> a_onSafeDisplayEnd)
    : m_meteorSlotItem(std::move(a_item)),
      m_callback(std::move(a_callback)),
      m_onDisplayBegin(std::move(a_onDisplayBegin)),
      m_onSafeDisplayEnd(std::move(a_onSafeDisplayEnd)),
      m_shopItem(a_shopItem) {}
QorvDustStoreMeteorSlotPurchaseProcess::~QorvDustStoreMeteorSlotPurchaseProcess() = default;

// Refuses to merge with whatever process follows, so each meteor purchase stays its own process.
bool QorvDustStoreMeteorSlotPurchaseProcess::CombineWith(QorvShopProcess& /*a_next*/) {
  return false;
}
void QorvDustStoreMeteorSlotPurchaseProcess::StartProcess(QorvShopProcessQueue& /*a_queue*/,
                                                          std::function<void()> /*a_displayFinished*/) {
  NotBuilt("QorvDustStoreMeteorSlotPurchaseProcess::StartProcess");
}
// The display callbacks are left alone here, and the answer is true even when there is no callback
// to run.
bool QorvDustStoreMeteorSlotPurchaseProcess::TryCancel() {
  if (m_callback) m_callback();
  return true;
}

}  // namespace qorv
