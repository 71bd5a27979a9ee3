// Buys the meteor of a slot of the dust store.
#pragma once

#include <functional>

#include "store/shop/QorvShopProcess.h"

namespace qorv {

// Forward declarations are enough in this header: LootBundle appears only as a reference in
// callback signatures, the other two only behind a Ref or a pointer.
class LootBundle;
class QorvDustStoreMeteorSlotItem;
class ShopItemEntry;

class QorvDustStoreMeteorSlotPurchaseProcess final : public QorvShopProcess {
  QORV_TYPE(QorvDustStoreMeteorSlotPurchaseProcess, QorvShopProcess)
 public:
  QorvDustStoreMeteorSlotPurchaseProcess(Ref<QorvDustStoreMeteorSlotItem> a_item, std::function<void()> a_callback,
                                         ShopItemEntry* a_shopItem,
                                         std::function<void(bool, LootBundle&)> a_onDisplayBegin,
                                         std::function<void()> a_onSafeDisplayEnd);
  // Defaulted in the .cpp, which includes the slot item and the shop entry, so both types are
  // complete where the Ref members are destroyed.
  ~QorvDustStoreMeteorSlotPurchaseProcess() override;

  bool CombineWith(QorvShopProcess& a_next) override;
  void StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) override;
  bool TryCancel() override;

 private:
  Ref<QorvDustStoreMeteorSlotItem> m_meteorSlotItem;
  std::function<void()> m_callback;  // it is over, either way
  // Gets the bundle by non-const reference, so a handler works on the caller's bundle and not on a
  // copy.
  std::function<void(bool, LootBundle&)> m_onDisplayBegin;
  std::function<void()> m_onSafeDisplayEnd;
  Ref<ShopItemEntry> m_shopItem;  // may be none
};

}  // namespace qorv
