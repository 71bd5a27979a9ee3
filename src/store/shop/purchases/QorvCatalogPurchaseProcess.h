// Buys an item of the catalog: waits for its goods, has them shown, and tells the player when it has failed.
#pragma once

#include <functional>
#include <string>

#include "store/shop/purchases/QorvShopProcess.h"
#include "ui/hud/BarHold.h"

namespace qorv {

class LootBundle;
class QorvCatalogStoreItem;
class ShopItemEntry;

class QorvCatalogPurchaseProcess : public QorvShopProcess {
  QORV_TYPE(QorvCatalogPurchaseProcess, QorvShopProcess)
 public:
  using DisplayStart = std::function<void(bool a_isSafe, LootBundle& a_bundle)>;

  // All callbacks may be empty. a_callback: it is over, either way; the others are those of the loot's display.
  QorvCatalogPurchaseProcess(Ref<QorvCatalogStoreItem> a_storeItem, std::function<void()> a_callback,
                             ShopItemEntry* a_shopItem, DisplayStart a_rewardDisplayStart,
                             std::function<void()> a_onDisplayEnd);
  ~QorvCatalogPurchaseProcess() override;

  bool CombineWith(QorvShopProcess& /*a_next*/) override { return false; }
  void StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) override;
  bool TryCancel() override;

 protected:
  virtual Ref<QorvShopProcess> CreateDisplayProcess(LootBundle& a_bundle);
  virtual std::string ItemTitle() const;

 private:
  void OnPurchased(const Purchasing::Response& a_response);
  void OnLoot(LootBundle& a_bundle);
  void HandleOnActionComplete();

  Ref<QorvCatalogStoreItem> m_catalogStoreItem;
  std::function<void()> m_callback;
  Ref<ShopItemEntry> m_shopItem;
  DisplayStart m_rewardDisplayStart;
  std::function<void()> m_displayFinishedCallback;
  std::function<void()> m_onDisplayEnd;
  QorvShopProcessQueue* m_queue = nullptr;  // which keeps it while it runs
  BarHold m_heldBars;                       // until the display of the goods does
};

}  // namespace qorv
