// Buys an offer: what it brings flies from the offer's screen to the bars and to the army.
#pragma once

#include <functional>

#include "store/shop/purchases/QorvShopProcess.h"
#include "ui/hud/BarHold.h"

namespace qorv {

class DMOfferUI;
class LootBundle;
class QorvCatalogStoreItem;

class QorvDMPurchaseProcess final : public QorvShopProcess {
  QORV_TYPE(QorvDMPurchaseProcess, QorvShopProcess)
 public:
  // a_onRewardsShown: once, whether it was bought; may be none.
  QorvDMPurchaseProcess(Ref<QorvCatalogStoreItem> a_storeItem, DMOfferUI* a_offerUI,
                        std::function<void(bool)> a_onRewardsShown);
  ~QorvDMPurchaseProcess() override;

  bool CombineWith(QorvShopProcess& /*a_next*/) override { return false; }
  void StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) override;
  bool TryCancel() override { return false; }
  void DisplayLootBundle(LootBundle& a_bundle);

 private:
  void OnPurchased(const Purchasing::Response& a_response);
  void Tell(bool a_isBought);
  void HandleOnActionComplete();

  QorvShopProcessQueue* m_queue = nullptr;  // which keeps it while it runs
  std::function<void()> m_displayFinishedCallback;
  Ref<QorvCatalogStoreItem> m_storeItem;
  std::function<void(bool)> m_onRewardsShown;
  Ref<DMOfferUI> m_offerUI;  // may be gone when the goods come
  BarHold m_heldBars;        // until the goods fly there
};

}  // namespace qorv
