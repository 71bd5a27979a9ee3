// Buys a catalog item in the shop. Adds the display of the goods to the queue, and shows a message if the purchase
// fails.
#pragma once

#include <functional>

#include "store/shop/purchases/CatalogPurchaseProcess.h"

namespace qorv {

class ShopItemEntry;

class QorvCatalogPurchaseProcess : public CatalogPurchaseProcess {
  QORV_TYPE(QorvCatalogPurchaseProcess, CatalogPurchaseProcess)
 public:
  using DisplayStart = std::function<void(bool a_isSafe, LootBundle& a_bundle)>;

  // All callbacks may be null. a_callback is called at the end, even if the purchase fails. The others are passed to
  // QorvLootDisplayProcess.
  QorvCatalogPurchaseProcess(Ref<QorvCatalogStoreItem> a_storeItem, std::function<void()> a_callback,
                             ShopItemEntry* a_shopItem, DisplayStart a_rewardDisplayStart,
                             std::function<void()> a_onDisplayEnd);
  ~QorvCatalogPurchaseProcess() override;

  bool TryCancel() override;

 protected:
  virtual Ref<QorvShopProcess> CreateDisplayProcess(LootBundle& a_bundle);

 private:
  BarHold BarsToHold() const override;
  void OnFailed(const Purchasing::Response& a_response, std::function<void()> a_end) override;
  void ShowGoods(LootBundle& a_bundle) override;
  void OnEnd() override;

  std::function<void()> m_callback;
  Ref<ShopItemEntry> m_shopItem;
  DisplayStart m_rewardDisplayStart;
  std::function<void()> m_onDisplayEnd;
};

}  // namespace qorv
