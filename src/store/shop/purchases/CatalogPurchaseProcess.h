// Base class for buying a catalog item in the shop or buying an offer. Starts the purchase, waits for the goods, and
// reports them to the game server. Subclasses define how errors and goods are shown.
#pragma once

#include <functional>
#include <string>

#include "store/shop/purchases/QorvShopProcess.h"
#include "ui/hud/BarHold.h"

namespace qorv {

class LootBundle;
class QorvCatalogStoreItem;

class CatalogPurchaseProcess : public QorvShopProcess {
  QORV_TYPE(CatalogPurchaseProcess, QorvShopProcess)
 public:
  explicit CatalogPurchaseProcess(Ref<QorvCatalogStoreItem> a_storeItem);
  ~CatalogPurchaseProcess() override;

  bool CombineWith(QorvShopProcess& /*a_next*/) override { return false; }
  void StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) override;
  // Reports the goods to the game server and shows them.
  void DisplayLootBundle(LootBundle& a_bundle);

 protected:
  virtual std::string ItemTitle() const;
  virtual BarHold BarsToHold() const = 0;  // resource bars that show no gains until the goods are shown
  // Informs the player and then calls a_end.
  virtual void OnFailed(const Purchasing::Response& a_response, std::function<void()> a_end) = 0;
  virtual void ShowGoods(LootBundle& a_bundle) = 0;
  virtual void OnEnd() {}

  QorvShopProcessQueue& Queue() const { return *m_queue; }
  QorvCatalogStoreItem& StoreItem() const { return *m_storeItem; }
  void ReleaseBars() { m_heldBars = {}; }

 private:
  void OnPurchased(const Purchasing::Response& a_response);
  void End();

  Ref<QorvCatalogStoreItem> m_storeItem;
  std::function<void()> m_displayFinishedCallback;
  QorvShopProcessQueue* m_queue = nullptr;  // keeps this object alive while the process is running
  BarHold m_heldBars;
};

}  // namespace qorv
