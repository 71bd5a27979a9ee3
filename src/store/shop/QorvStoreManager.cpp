/*
 * Ties the loot of a purchase to the callback that wants it, in whichever order the two arrive.
 * Loot requests collect in m_activeLootBundle; attaching a callback takes the bundle out of that
 * slot, so the next request starts a new one. A callback that comes before its loot waits in
 * m_pendingCallback. The manager also resumes interrupted purchases at start, looks up catalog
 * items, builds the shop's category list and owns the process queue.
 */
#include "store/shop/QorvStoreManager.h"

#include <algorithm>

#include "analytics/marketing/QSMarketingManager.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/mailbox/QorvMailboxManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferManager.h"
#include "store/shop/shelves/QorvCatalogStoreCategory.h"
#include "store/shop/shelves/QorvDustStoreDataCategory.h"
#include "store/shop/shelves/QorvTokenStoreCategory.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

QORV_DESCRIBE(QorvStoreManager) {}

QorvStoreManager::QorvStoreManager() = default;
QorvStoreManager::~QorvStoreManager() = default;

// --- Interrupted purchases ---

void QorvStoreManager::OnStarted() {
  // Subscribes before asking for the pending purchases, so that an answer given during the call
  // already finds its handler.
  Purchasing::PendingCallback.Add(this, &QorvStoreManager::OnPendingPurchaseFinished);
  CheckForPendingPurchases();
}

void QorvStoreManager::CheckForPendingPurchases() {
  Purchasing::GetPendingPurchases();
}

void QorvStoreManager::OnPendingPurchaseFinished(const Purchasing::Response& a_response) {
  if (Purchasing::EvaluatePurchase(a_response) != Purchasing::Result::Success) return;
  DMOfferManager* offers = DMOfferManager::Instance();
  // Runs before the callback is registered, so that a loot request made during ItemPurchased is
  // already counted in the active bundle.
  if (offers && a_response.Item) offers->ItemPurchased(*a_response.Item);
  // Captures the item itself and not a_response, because the bundle may be completed long after
  // the response is gone.
  RegisterFinishedPurchase([item = a_response.Item](LootBundle& a_bundle) {
    QorvMailboxManager* mailbox = QorvMailboxManager::InstanceAsQorvMailboxManager();
    if (mailbox && item) mailbox->SendPendingPurchaseMessage(*item, a_bundle);
  });
}

// --- Loot ---

Ref<LootBundle> QorvStoreManager::RegisterLootRequest() {
  // Requests made before a callback is attached share one bundle. Two calls in a row return the
  // same bundle with an ExpectedCount of 2, so it waits for both responses.
  if (m_activeLootBundle) {
    ++m_activeLootBundle->ExpectedCount;
    return m_activeLootBundle;
  }
  const auto bundle = New<LootBundle>();
  bundle->ExpectedCount = 1;
  m_activeLootBundle = bundle;
  // Attaching the parked callback empties m_activeLootBundle, hence the local reference for the
  // return value. ExpectedCount must be set by then, since AttatchCallback asks at once whether
  // the bundle is finished.
  if (const BundleCallback parked = std::exchange(m_pendingCallback, nullptr)) AttatchCallback(parked);
  return bundle;
}

void QorvStoreManager::RegisterPurchaseCallback(BundleCallback a_callback) {
  if (m_activeLootBundle) {
    AttatchCallback(a_callback);
  } else {
    // Only one callback can be parked; a later one replaces it.
    m_pendingCallback = std::move(a_callback);
  }
}

void QorvStoreManager::RegisterFinishedPurchase(BundleCallback a_callback) {
  if (!m_activeLootBundle) m_activeLootBundle = New<LootBundle>();
  AttatchCallback(a_callback);
}

// Needs an active bundle, which its callers check or create first.
void QorvStoreManager::AttatchCallback(const BundleCallback& a_callback) {
  // Empties the slot before the callback can run, so a loot request made inside the callback opens
  // a new bundle instead of joining this one.
  const Ref<LootBundle> bundle = std::exchange(m_activeLootBundle, nullptr);
  if (bundle->IsFinished()) {
    a_callback(*bundle);
    return;
  }
  // The bundle has left m_activeLootBundle, so this list holds it while its loot is outstanding.
  m_processingLootBundles.push_back(bundle);
  bundle->DelayedLootRewardsHandler = [self = Ref<QorvStoreManager>(this), a_callback](LootBundle& a_bundle) {
    a_bundle.DelayedLootRewardsHandler = nullptr;
    if (self) std::erase(self->m_processingLootBundles, &a_bundle);
    a_callback(a_bundle);
  };
}

void QorvStoreManager::ReportFailedPurchase() {
  // Drops only the bundle that has no callback yet. Those in m_processingLootBundles belong to
  // other purchases and keep waiting.
  m_activeLootBundle = nullptr;
  if (m_activeShopUI) m_activeShopUI->SetWaitingOnStoreActive(false);
}

// --- Catalog ---

void QorvStoreManager::GetSpecificCatalogItemBundle(const std::string& a_sku, std::function<void(Item*)> a_callback) {
  if (!a_callback) return;
  // An empty SKU is answered before the marketing update and the purchase query, so it triggers
  // neither.
  if (a_sku.empty()) {
    a_callback(nullptr);
    return;
  }
  if (QSMarketingManager* marketing = QSMarketingManager::Instance()) marketing->CatalogUpdate(false, nullptr);
  Purchasing::GetPendingPurchases();
  // With a loaded catalog the callback runs before this method returns; otherwise it runs from the
  // routine, so callers must cope with both.
  if (Catalog::Get().IsCatalogLoaded()) {
    a_callback(Catalog::Get().GetItem(a_sku));
  } else {
    Start(ReturnCatalogItemBundleAfterLoadCR(a_sku, std::move(a_callback)));
  }
}

// Takes its parameters by value because the routine outlives the call that starts it: a reference
// to the caller's SKU could dangle after the first wait.
Routine QorvStoreManager::ReturnCatalogItemBundleAfterLoadCR(std::string a_sku, std::function<void(Item*)> a_callback) {
  co_await While([] { return !Catalog::Get().IsCatalogLoaded(); });
  a_callback(Catalog::Get().GetItem(a_sku));
}

void QorvStoreManager::ReloadCatalog() {
  if (QSMarketingManager* marketing = QSMarketingManager::Instance()) marketing->CatalogUpdate(true, nullptr);
  if (m_activeShopUI) m_activeShopUI->ReloadCategories();
}

std::vector<Ref<QorvStoreCategory>> QorvStoreManager::GetAllCategories() const {
  std::vector<Ref<QorvStoreCategory>> categories;
  // Catalog categories come first and are left out until the catalog is loaded. The three fixed
  // ones always follow, so 4 catalog categories give 7 entries, and an unloaded catalog gives 3.
  if (Catalog::Get().IsCatalogLoaded()) {
    for (const Ref<ItemCategory>& category : Catalog::Get().GetCategories()) {
      categories.push_back(QorvCatalogStoreCategory::Make(category));
    }
  }
  categories.push_back(New<QorvTokenStoreCategory>());
  categories.push_back(New<QorvDustStoreMeteorCategory>());
  categories.push_back(New<QorvDustStoreCrystalCategory>());
  return categories;
}

// --- Shop ---

QorvShopProcessQueue& QorvStoreManager::ProcessQueue() {
  // Created on first use, so setting the finished callback or asking whether the queue is active
  // also creates it.
  if (!m_processQueue) m_processQueue = New<QorvShopProcessQueue>(static_cast<int32_t>(Id()));
  return *m_processQueue;
}

void QorvStoreManager::SetActiveShopUI(QorvShopUI* a_shopUI, std::function<void()> a_queueFinished) {
  m_activeShopUI = Ref<QorvShopUI>(a_shopUI);
  ProcessQueue().SetQueueFinishedCallback(std::move(a_queueFinished));
}

int32_t QorvStoreManager::PlayerPvpRankID() {
  const PlayerData* player = PlayerData::Current();
  // Without a current player or PvP data the band is 0.
  return player && player->PvP ? player->PvP->CurrentBandID() : 0;
}

}  // namespace qorv
