// Buys the crystal of a slot in the dust store and reveals it on the item's card.
#pragma once

#include "foundation/events/Event.h"
#include "store/shop/purchases/DailyPurchaseProcess.h"

namespace qorv {

class QorvDustStoreCrystalSlotItem;
class ShopItemEntry;

class QorvDustStoreCrystalSlotPurchaseProcess final : public DailyPurchaseProcess {
  QORV_TYPE(QorvDustStoreCrystalSlotPurchaseProcess, DailyPurchaseProcess)
 public:
  static inline Event<> OnPurchaseCrystalFail;

  QorvDustStoreCrystalSlotPurchaseProcess(Ref<QorvDustStoreCrystalSlotItem> a_item, std::function<void()> a_callback,
                                          ShopItemEntry* a_shopItem);
  ~QorvDustStoreCrystalSlotPurchaseProcess() override;

 protected:
  DailyStoreItem& Item() const override;
  bool Buy(DailyStoreItem::Callback a_callback) override;
  void OnAnswer() override;
  void OnFailed() override { OnPurchaseCrystalFail.Raise(); }
  Ref<QorvShopProcess> MakeDisplay(LootBundle& a_bundle) override;

 private:
  Ref<QorvDustStoreCrystalSlotItem> m_crystalSlotItem;
  Ref<ShopItemEntry> m_shopItem;  // may be null
};

// Reveals the first purchased crystal.
class QorvDustStoreCrystalSlotDisplayProcess final : public QorvShopProcess {
  QORV_TYPE(QorvDustStoreCrystalSlotDisplayProcess, QorvShopProcess)
 public:
  QorvDustStoreCrystalSlotDisplayProcess(Ref<qorv::LootBundle> a_lootBundle, ShopItemEntry* a_shopItem);
  ~QorvDustStoreCrystalSlotDisplayProcess() override;

  bool CombineWith(QorvShopProcess& /*a_next*/) override { return false; }
  void StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) override;
  bool TryCancel() override { return true; }

 private:
  void Reveal() const;

  const Ref<qorv::LootBundle> m_lootBundle;
  const Ref<ShopItemEntry> m_shopItem;
};

}  // namespace qorv
