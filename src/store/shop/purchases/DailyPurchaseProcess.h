// Base class for buying a DailyStoreItem. Waits for the goods, starts their display, and shows a message if the
// purchase fails.
#pragma once

#include <functional>

#include "store/shop/purchases/QorvShopProcess.h"
#include "store/shop/shelves/DailyStoreItem.h"

namespace qorv {

class LootBundle;

class DailyPurchaseProcess : public QorvShopProcess {
  QORV_TYPE(DailyPurchaseProcess, QorvShopProcess)
 public:
  // a_callback is called at the end, even if the purchase fails. If the process is canceled after the request was sent,
  // a_callback is called immediately, and again when the response arrives. It may be null.
  explicit DailyPurchaseProcess(std::function<void()> a_callback) : m_callback(std::move(a_callback)) {}

  bool CombineWith(QorvShopProcess& /*a_next*/) override { return false; }
  void StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) override;
  bool TryCancel() override;

 protected:
  virtual DailyStoreItem& Item() const = 0;
  virtual bool Buy(DailyStoreItem::Callback a_callback) = 0;
  virtual void OnAnswer() {}  // called after each response, even if the purchase failed
  virtual void OnEnd() {}     // also called if the process is canceled; called before the callback
  virtual void OnFailed() {}
  virtual Ref<QorvShopProcess> MakeDisplay(LootBundle& /*a_bundle*/) { return nullptr; }

 private:
  void OnBought(const DailyStoreItem::Reply* a_reply);
  void OnLoot(LootBundle& a_bundle);
  void Fail(const DailyStoreItem::Reply* a_reply);
  void End();

  std::function<void()> m_callback;
  std::function<void()> m_displayFinishedCallback;
  QorvShopProcessQueue* m_queue = nullptr;  // keeps this object alive while the process is running
  bool m_isCancelled = false;
};

}  // namespace qorv
