// The logic of the shop, independent of its screens. Collects the loot of each purchase in a LootBundle, manages the
// queue of purchases and reward displays, and provides the shop's categories.
//
//   const Ref<LootBundle> bundle = QorvStoreManager::Get().RegisterLootRequest();
//   Ask(server, [bundle](auto rewards) { bundle->ReportLootRewards(rewards); });
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "platform/instances/Singleton.h"
#include "store/purchases/Purchasing.h"
#include "store/shop/goods/LootBundle.h"
#include "store/shop/purchases/QorvShopProcessQueue.h"

namespace qorv {

class QorvShopUI;
class QorvStoreCategory;

class QorvStoreManager final : public MonoSingleton<QorvStoreManager> {
  QORV_TYPE(QorvStoreManager, MonoSingleton<QorvStoreManager>)
 public:
  using LootBundle = qorv::LootBundle;
  using QorvShopProcessQueue = qorv::QorvShopProcessQueue;
  using BundleCallback = std::function<void(LootBundle&)>;

  QorvStoreManager();
  ~QorvStoreManager() override;
  bool DestroyGameObjectOnQuit() const override { return true; }

  void CheckForPendingPurchases();

  // Must be called before a request that returns loot. The response must be reported to the returned bundle.
  Ref<LootBundle> RegisterLootRequest();
  // a_callback receives the bundle of the current purchase when it is complete, possibly immediately. If there is no
  // current bundle, it receives the next one.
  void RegisterPurchaseCallback(BundleCallback a_callback);
  // For a purchase that has already succeeded. If it has not requested any loot, a_callback receives an empty bundle.
  void RegisterFinishedPurchase(BundleCallback a_callback);
  LootBundle* ActiveLootBundle() const { return m_activeLootBundle.Get(); }  // a bundle without a callback; may be null
  void ReportFailedPurchase();
  void ForgetActiveLootBundle() { m_activeLootBundle = nullptr; }

  // Calls a_callback with the item when the catalog is loaded. Calls it with null if a_sku is empty or unknown.
  void GetSpecificCatalogItemBundle(const std::string& a_sku, std::function<void(Item*)> a_callback);
  std::vector<Ref<QorvStoreCategory>> GetAllCategories() const;
  void ReloadCatalog();  // also updates the shop if it is open

  QorvShopProcessQueue& ProcessQueue();
  bool IsQueueActive() { return ProcessQueue().IsQueueActive(); }
  void SetActiveShopUI(QorvShopUI* a_shopUI, std::function<void()> a_queueFinished);

  static int32_t PlayerPvpRankID();  // the band of the player

  std::string ActiveProcessItemTitle;  // title of the item that is being bought or displayed; empty if there is none

  void OnStarted() override;

 private:
  void AttatchCallback(const BundleCallback& a_callback);
  Routine ReturnCatalogItemBundleAfterLoadCR(std::string a_sku, std::function<void(Item*)> a_callback);
  void OnPendingPurchaseFinished(const Purchasing::Response& a_response);

  BundleCallback m_pendingCallback;
  Ref<LootBundle> m_activeLootBundle;
  std::vector<Ref<LootBundle>> m_processingLootBundles;  // incomplete bundles that have a callback
  Ref<QorvShopUI> m_activeShopUI;
  Ref<QorvShopProcessQueue> m_processQueue;
};

}  // namespace qorv
