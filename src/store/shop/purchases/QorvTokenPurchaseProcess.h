// Buys the tokens of a slot. Several taps on it become one purchase. Only a fighter or tower that is new is shown.
#pragma once

#include "store/shop/purchases/DailyPurchaseProcess.h"

namespace qorv {

class QorvTokenStoreItem;

class QorvTokenPurchaseProcess final : public DailyPurchaseProcess {
  QORV_TYPE(QorvTokenPurchaseProcess, DailyPurchaseProcess)
 public:
  using DisplayMaker = std::function<Ref<QorvShopProcess>(LootBundle&)>;

  QorvTokenPurchaseProcess(Ref<QorvTokenStoreItem> a_item, std::function<void()> a_callback,
                           DisplayMaker a_showNew = nullptr);

  bool CombineWith(QorvShopProcess& a_next) override;

 protected:
  DailyStoreItem& Item() const override;
  bool Buy(DailyStoreItem::Callback a_callback) override;
  void OnEnd() override;
  Ref<QorvShopProcess> MakeDisplay(LootBundle& a_bundle) override;

 private:
  Ref<QorvTokenStoreItem> m_tokenStoreItem;
  DisplayMaker m_showNew;  // may be none
  int32_t m_quantity = 1;
};

}  // namespace qorv
