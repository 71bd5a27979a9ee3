// Buys the meteor of a slot in the dust store and opens it.
#pragma once

#include "store/shop/purchases/DailyPurchaseProcess.h"

namespace qorv {

class QorvDustStoreMeteorSlotItem;
class ShopItemEntry;

class QorvDustStoreMeteorSlotPurchaseProcess final : public DailyPurchaseProcess {
  QORV_TYPE(QorvDustStoreMeteorSlotPurchaseProcess, DailyPurchaseProcess)
 public:
  QorvDustStoreMeteorSlotPurchaseProcess(Ref<QorvDustStoreMeteorSlotItem> a_item, std::function<void()> a_callback,
                                         ShopItemEntry* a_shopItem,
                                         std::function<void(bool, LootBundle&)> a_onDisplayBegin,
                                         std::function<void()> a_onSafeDisplayEnd);
  ~QorvDustStoreMeteorSlotPurchaseProcess() override;

 protected:
  DailyStoreItem& Item() const override;
  bool Buy(DailyStoreItem::Callback a_callback) override;
  Ref<QorvShopProcess> MakeDisplay(LootBundle& a_bundle) override;

 private:
  Ref<QorvDustStoreMeteorSlotItem> m_meteorSlotItem;
  std::function<void(bool, LootBundle&)> m_onDisplayBegin;
  std::function<void()> m_onSafeDisplayEnd;
  Ref<ShopItemEntry> m_shopItem;  // may be null
};

}  // namespace qorv
