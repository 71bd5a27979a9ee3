// Buys the tokens of a slot. Several taps on it become one purchase.
#pragma once

#include "store/shop/purchases/DailyPurchaseProcess.h"

namespace qorv {

class QorvTokenStoreItem;

class QorvTokenPurchaseProcess final : public DailyPurchaseProcess {
  QORV_TYPE(QorvTokenPurchaseProcess, DailyPurchaseProcess)
 public:
  QorvTokenPurchaseProcess(Ref<QorvTokenStoreItem> a_item, std::function<void()> a_callback);

  bool CombineWith(QorvShopProcess& a_next) override;

 protected:
  DailyStoreItem& Item() const override;
  bool Buy(DailyStoreItem::Callback a_callback) override;
  void OnEnd() override;

 private:
  Ref<QorvTokenStoreItem> m_tokenStoreItem;
  int32_t m_quantity = 1;
};

}  // namespace qorv
