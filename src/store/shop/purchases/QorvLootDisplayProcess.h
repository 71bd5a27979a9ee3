// Shows what a purchase has brought: a safe or a meteor opens, money flies to its bar. It is never cancelled. The
// bars at the top wait for the goods from the moment this is made.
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
  // a_shopItem: from which money flies; may be none, as the callbacks.
  QorvLootDisplayProcess(Ref<qorv::LootBundle> a_bundle, ShopItemEntry* a_shopItem,
                         std::function<void(bool a_isSafe, qorv::LootBundle&)> a_onDisplayBegin,
                         std::function<void()> a_onSafeDisplayEnd);
  ~QorvLootDisplayProcess() override;

  bool CombineWith(QorvShopProcess& /*a_next*/) override { return false; }
  void StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) override;
  bool TryCancel() override { return false; }

  // What the item is paid with; NONE: real money, or without an item.
  static Enums::RTYPE CurrencyOf(const QorvStoreItem* a_item);
  // From the entry, or from the middle of the screen, up to what the player has.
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
