// The shop behind its screens: it collects the loot of each purchase in a bundle, keeps the queue of purchases and
// displays, and knows the categories of what is sold.
//
//   const Ref<LootBundle> bundle = QorvStoreManager::Instance()->RegisterLootRequest();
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

  // Before a request that brings loot is sent: the bundle into which its answer is reported.
  Ref<LootBundle> RegisterLootRequest();
  // Gets the bundle of the purchase that is under way as soon as it is complete, maybe at once; without one, the next.
  void RegisterPurchaseCallback(BundleCallback a_callback);
  // The same for a purchase that has succeeded: when it has asked for no loot, the bundle is an empty one.
  void RegisterFinishedPurchase(BundleCallback a_callback);
  LootBundle* ActiveLootBundle() const { return m_activeLootBundle.Get(); }  // that nobody has taken yet
  void ReportFailedPurchase();
  void ForgetActiveLootBundle() { m_activeLootBundle = nullptr; }

  // An item of the catalog, once that is loaded. Without an SKU, none.
  void GetSpecificCatalogItemBundle(const std::string& a_sku, std::function<void(Item*)> a_callback);
  std::vector<Ref<QorvStoreCategory>> GetAllCategories() const;

  QorvShopProcessQueue& ProcessQueue();
  bool IsQueueActive() { return ProcessQueue().IsQueueActive(); }
  void SetActiveShopUI(QorvShopUI* a_shopUI, std::function<void()> a_queueFinished);

  static int32_t PlayerPvpRankID();  // the band of the player

  std::string ActiveProcessItemTitle;  // of what is being bought or shown; empty when nothing is

  void OnStarted() override;

 private:
  void AttatchCallback(const BundleCallback& a_callback);
  Routine ReturnCatalogItemBundleAfterLoadCR(std::string a_sku, std::function<void(Item*)> a_callback);
  void OnPendingPurchaseFinished(const Purchasing::Response& a_response);

  BundleCallback m_pendingCallback;
  Ref<LootBundle> m_activeLootBundle;
  std::vector<Ref<LootBundle>> m_processingLootBundles;  // complete soon; somebody waits for each
  Ref<QorvShopUI> m_activeShopUI;
  Ref<QorvShopProcessQueue> m_processQueue;
};

}  // namespace qorv
