/*
 * Finds the catalog item of a booster by its bundle SKU and queues a purchase process for it if
 * the item exists at the expected price. The catalog answers through a callback, which therefore
 * owns the caller's two callbacks and the price. The process is a catalog purchase with its own
 * display step, and that step ends immediately.
 */
#include "store/shop/goods/EventBoosterPurchase.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"

namespace qorv {

QORV_DESCRIBE(QorvEventBoosterPurchaseProcess) {}
QORV_DESCRIBE(QorvEventBoosterDisplayProcess) {}

void PurchaseBooster(const QorvEventBooster& a_booster, std::function<void()> a_callback,
                     std::optional<Decimal> a_price, std::function<void()> a_onChanged) {
  const auto onItem = [callback = std::move(a_callback), a_price, onChanged = std::move(a_onChanged)](Item* a_item) {
    // The price must match exactly, so a lower price also stops the purchase. With an expected
    // price of 4.99 and a sale price of 3.99, only onChanged is called.
    if (!a_item || (a_price && a_item->sale != *a_price)) {
      // The test is needed because calling an empty std::function throws an exception.
      if (onChanged) onChanged();
      return;
    }
    QorvStoreManager::Get().ProcessQueue().EnqueueProcess(
        New<QorvEventBoosterPurchaseProcess>(New<QorvCatalogStoreItem>(a_item, false), callback));
  };
  QorvStoreManager::Get().GetSpecificCatalogItemBundle(a_booster.m_bundleSKU, onItem);
}

QorvEventBoosterPurchaseProcess::QorvEventBoosterPurchaseProcess(Ref<QorvCatalogStoreItem> a_storeItem,
                                                                 std::function<void()> a_callback,
                                                                 DisplayStart a_rewardDisplayStart,
                                                                 std::function<void()> a_onDisplayEnd)
    : QorvCatalogPurchaseProcess(std::move(a_storeItem), std::move(a_callback), nullptr,
                                 std::move(a_rewardDisplayStart), std::move(a_onDisplayEnd)) {}

Ref<QorvShopProcess> QorvEventBoosterPurchaseProcess::CreateDisplayProcess(LootBundle& /*a_bundle*/) {
  return New<QorvEventBoosterDisplayProcess>();
}

void QorvEventBoosterDisplayProcess::StartProcess(QorvShopProcessQueue& /*a_queue*/,
                                                  std::function<void()> a_displayFinished) {
  // Calls back before StartProcess returns, so everything the callback triggers runs inside this
  // call.
  a_displayFinished();
}

}  // namespace qorv
