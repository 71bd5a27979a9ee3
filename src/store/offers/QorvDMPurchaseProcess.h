// Buys an offer. The purchased goods fly from the offer's screen to the resource bars and the army button.
#pragma once

#include <functional>

#include "store/shop/purchases/CatalogPurchaseProcess.h"

namespace qorv {

class DMOfferUI;

class QorvDMPurchaseProcess final : public CatalogPurchaseProcess {
  QORV_TYPE(QorvDMPurchaseProcess, CatalogPurchaseProcess)
 public:
  // a_onRewardsShown receives whether the purchase was successful. It is not called if the screen was closed before,
  // and may be null.
  QorvDMPurchaseProcess(Ref<QorvCatalogStoreItem> a_storeItem, DMOfferUI* a_offerUI,
                        std::function<void(bool)> a_onRewardsShown);
  ~QorvDMPurchaseProcess() override;

  bool TryCancel() override { return false; }

 private:
  BarHold BarsToHold() const override { return BarHold(Enums::RTYPE::NONE); }
  void OnFailed(const Purchasing::Response& a_response, std::function<void()> a_end) override;
  void ShowGoods(LootBundle& a_bundle) override;
  void AnimateGoods(const LootBundle& a_bundle) const;
  void Tell(bool a_isBought);

  std::function<void(bool)> m_onRewardsShown;
  Ref<DMOfferUI> m_offerUI;  // may be destroyed before the goods arrive
};

}  // namespace qorv
