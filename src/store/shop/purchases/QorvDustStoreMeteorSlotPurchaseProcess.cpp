#include "store/shop/purchases/QorvDustStoreMeteorSlotPurchaseProcess.h"

#include "foundation/types/Describe.h"
#include "store/shop/purchases/QorvLootDisplayProcess.h"
#include "store/shop/shelves/QorvDustStoreMeteorSlotItem.h"
#include "ui/shop/ShopItemEntry.h"

namespace qorv {

QORV_DESCRIBE(QorvDustStoreMeteorSlotPurchaseProcess) {}

QorvDustStoreMeteorSlotPurchaseProcess::QorvDustStoreMeteorSlotPurchaseProcess(
    Ref<QorvDustStoreMeteorSlotItem> a_item, std::function<void()> a_callback, ShopItemEntry* a_shopItem,
    std::function<void(bool, LootBundle&)> a_onDisplayBegin, std::function<void()> a_onSafeDisplayEnd)
    : DailyPurchaseProcess(std::move(a_callback)),
      m_meteorSlotItem(std::move(a_item)),
      m_onDisplayBegin(std::move(a_onDisplayBegin)),
      m_onSafeDisplayEnd(std::move(a_onSafeDisplayEnd)),
      m_shopItem(a_shopItem) {}
QorvDustStoreMeteorSlotPurchaseProcess::~QorvDustStoreMeteorSlotPurchaseProcess() = default;

DailyStoreItem& QorvDustStoreMeteorSlotPurchaseProcess::Item() const {
  return *m_meteorSlotItem;
}
bool QorvDustStoreMeteorSlotPurchaseProcess::Buy(DailyStoreItem::Callback a_callback) {
  return m_meteorSlotItem->Buy(std::move(a_callback));
}
Ref<QorvShopProcess> QorvDustStoreMeteorSlotPurchaseProcess::MakeDisplay(LootBundle& a_bundle) {
  return New<QorvLootDisplayProcess>(Ref<LootBundle>(&a_bundle), m_shopItem.Get(), m_onDisplayBegin,
                                     m_onSafeDisplayEnd);
}

}  // namespace qorv
