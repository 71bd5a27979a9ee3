// Buys the catalog item for a live event booster.
#pragma once

#include <functional>
#include <optional>

#include "foundation/text/Decimal.h"
#include "store/shop/purchases/QorvCatalogPurchaseProcess.h"

namespace qorv {

class QorvEventBooster;

// Calls a_callback after the purchase, even if it failed. If the catalog does not contain the item or its price is not
// a_price, no purchase starts and only a_onChanged is called. The callbacks may be null. Without a_price, any price is
// accepted.
void PurchaseBooster(const QorvEventBooster& a_booster, std::function<void()> a_callback,
                     std::optional<Decimal> a_price = {}, std::function<void()> a_onChanged = nullptr);

class QorvEventBoosterPurchaseProcess final : public QorvCatalogPurchaseProcess {
  QORV_TYPE(QorvEventBoosterPurchaseProcess, QorvCatalogPurchaseProcess)
 public:
  QorvEventBoosterPurchaseProcess(Ref<QorvCatalogStoreItem> a_storeItem, std::function<void()> a_callback,
                                  DisplayStart a_rewardDisplayStart = nullptr,
                                  std::function<void()> a_onDisplayEnd = nullptr);

 protected:
  Ref<QorvShopProcess> CreateDisplayProcess(LootBundle& a_bundle) override;
};

// Shows nothing, because the screens of the event show the booster.
class QorvEventBoosterDisplayProcess final : public QorvShopProcess {
  QORV_TYPE(QorvEventBoosterDisplayProcess, QorvShopProcess)
 public:
  bool CombineWith(QorvShopProcess& /*a_next*/) override { return false; }
  void StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) override;
  bool TryCancel() override { return true; }
};

}  // namespace qorv
