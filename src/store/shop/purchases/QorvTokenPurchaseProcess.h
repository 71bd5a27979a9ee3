// Buys the tokens of a slot. Several taps on it become one purchase. Only a fighter or tower that is new is shown.
#pragma once

#include "store/shop/purchases/DailyPurchaseProcess.h"

namespace qorv {

class QorvTokenStoreItem;
class ShopItemEntry;

class QorvTokenPurchaseProcess final : public DailyPurchaseProcess {
  QORV_TYPE(QorvTokenPurchaseProcess, DailyPurchaseProcess)
 public:
  QorvTokenPurchaseProcess(Ref<QorvTokenStoreItem> a_item, std::function<void()> a_callback,
                           ShopItemEntry* a_shopItem = nullptr,
                           std::function<void(bool, LootBundle&)> a_onDisplayBegin = nullptr,
                           std::function<void()> a_onDisplayEnd = nullptr);
  ~QorvTokenPurchaseProcess() override;

  bool CombineWith(QorvShopProcess& a_next) override;

 protected:
  DailyStoreItem& Item() const override;
  bool Buy(DailyStoreItem::Callback a_callback) override;
  void OnEnd() override;
  Ref<QorvShopProcess> MakeDisplay(LootBundle& a_bundle) override;

 private:
  Ref<QorvTokenStoreItem> m_tokenStoreItem;
  Ref<ShopItemEntry> m_shopItem;  // may be none
  std::function<void(bool, LootBundle&)> m_onDisplayBegin;
  std::function<void()> m_onDisplayEnd;
  int32_t m_quantity = 1;
};

}  // namespace qorv
