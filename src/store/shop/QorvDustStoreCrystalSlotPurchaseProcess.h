// Buys the crystal of a slot of the dust store.
#pragma once

#include <functional>

#include "foundation/events/Event.h"
#include "store/shop/QorvShopProcess.h"

namespace qorv {

class QorvDustStoreCrystalSlotItem;
class ShopItemEntry;

class QorvDustStoreCrystalSlotPurchaseProcess final : public QorvShopProcess {
  QORV_TYPE(QorvDustStoreCrystalSlotPurchaseProcess, QorvShopProcess)
 public:
  static inline Event<> OnPurchaseCrystalFail;

  QorvDustStoreCrystalSlotPurchaseProcess(Ref<QorvDustStoreCrystalSlotItem> a_item, std::function<void()> a_callback,
                                          ShopItemEntry* a_shopItem);
  ~QorvDustStoreCrystalSlotPurchaseProcess() override;

  bool CombineWith(QorvShopProcess& a_next) override;
  void StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) override;
  bool TryCancel() override;

 private:
  Ref<QorvDustStoreCrystalSlotItem> m_crystalSlotItem;
  std::function<void()> m_callback;  // it is over, either way
  Ref<ShopItemEntry> m_shopItem;     // may be none
};

}  // namespace qorv
