// Buys the tokens of a slot. Several taps on it become one purchase.
#pragma once

#include <functional>

#include "store/shop/QorvShopProcess.h"

namespace qorv {

class QorvTokenStoreItem;

class QorvTokenPurchaseProcess final : public QorvShopProcess {
  QORV_TYPE(QorvTokenPurchaseProcess, QorvShopProcess)
 public:
  QorvTokenPurchaseProcess(Ref<QorvTokenStoreItem> a_item, std::function<void()> a_callback);
  ~QorvTokenPurchaseProcess() override;

  bool CombineWith(QorvShopProcess& a_next) override;
  void StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) override;
  bool TryCancel() override;

 private:
  Ref<QorvTokenStoreItem> m_tokenStoreItem;
  std::function<void()> m_callback;
};

}  // namespace qorv
