// Shows the goods of a purchase: opens safes and meteors, and lets resources fly to their bars. Cannot be canceled.
// From the creation of this object until the goods are shown, the resource bars show no gains.
#pragma once

#include <functional>
#include <string>

#include "store/shop/goods/LootBundle.h"
#include "store/shop/purchases/QorvShopProcess.h"
#include "ui/hud/BarHold.h"

namespace qorv {

class ResourceReward;
class ShopItemEntry;

class QorvLootDisplayProcess final : public QorvShopProcess {
  QORV_TYPE(QorvLootDisplayProcess, QorvShopProcess)
 public:
  // a_shopItem is the entry from which resources fly. All arguments except a_bundle may be null.
  QorvLootDisplayProcess(Ref<qorv::LootBundle> a_bundle, ShopItemEntry* a_shopItem,
                         std::function<void(bool a_isSafe, qorv::LootBundle&)> a_onDisplayBegin,
                         std::function<void()> a_onSafeDisplayEnd);
  ~QorvLootDisplayProcess() override;

  bool CombineWith(QorvShopProcess& /*a_next*/) override { return false; }
  void StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) override;
  bool TryCancel() override { return false; }

  // Returns the currency of the item, or NONE for real money or if a_item is null.
  static Enums::RTYPE CurrencyOf(const QorvStoreItem* a_item);
  // Resources fly from the shop entry, or from the center of the screen if a_shopItem is null. The bar then shows the
  // player's balance.
  static void ShowResourceShower(const ShopItemEntry* a_shopItem, const ResourceReward& a_reward);

 private:
  std::string ItemTitle() const;
  void Show();
  void ShowResources(const LootTableRewards& a_rewards);
  void ShowOpenSafeDisplay(const Ref<LootTableRewards>& a_rewards);
  void HandleActionComplete();

  const Ref<qorv::LootBundle> m_lootBundle;
  const Ref<ShopItemEntry> m_shopItem;
  std::function<void()> m_displayFinishedCallback;
  std::function<void(bool, qorv::LootBundle&)> m_onDisplayBegin;
  std::function<void()> m_onSafeDisplayEnd;
  BarHold m_heldBars;
  bool m_safeDisplayed = false;
  bool m_isComplete = false;
};

}  // namespace qorv
