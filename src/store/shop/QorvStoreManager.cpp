#include "store/shop/QorvStoreManager.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "store/catalog/Item.h"
#include "store/shop/QorvStoreCategory.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

QORV_DESCRIBE(QorvStoreManager) {}

QorvStoreManager::QorvStoreManager() = default;
QorvStoreManager::~QorvStoreManager() = default;

void QorvStoreManager::OnStarted() {}

void QorvStoreManager::CheckForPendingPurchases() {}

Ref<LootBundle> QorvStoreManager::RegisterLootRequest() {
  NotBuilt("QorvStoreManager::RegisterLootRequest");
}

void QorvStoreManager::RegisterPurchaseCallback(BundleCallback /*a_callback*/) {
  NotBuilt("QorvStoreManager::RegisterPurchaseCallback");
}

void QorvStoreManager::AttatchCallback(BundleCallback /*a_callback*/) {
  NotBuilt("QorvStoreManager::AttatchCallback");
}

void QorvStoreManager::ReportFailedPurchase() {}

void QorvStoreManager::GetSpecificCatalogItemBundle(const std::string& /*a_sku*/,
                                                    std::function<void(Item*)> a_callback) {
  if (a_callback) a_callback(nullptr);
}

std::vector<Ref<QorvStoreCategory>> QorvStoreManager::GetAllCategories() const {
  return {};
}

QorvShopProcessQueue& QorvStoreManager::ProcessQueue() {
  if (!m_processQueue) m_processQueue = New<QorvShopProcessQueue>(static_cast<int32_t>(Id()));
  return *m_processQueue;
}

void QorvStoreManager::SetActiveShopUI(QorvShopUI* a_shopUI, std::function<void()> a_queueFinished) {
  m_activeShopUI = Ref<QorvShopUI>(a_shopUI);
  ProcessQueue().SetQueueFinishedCallback(std::move(a_queueFinished));
}

int32_t QorvStoreManager::PlayerPvpRankID() {
  const PlayerData* player = PlayerData::Current();
  return player && player->PvP ? player->PvP->CurrentBandID() : 0;
}

void QorvStoreManager::OnPendingPurchaseFinished(const Purchasing::Response& /*a_response*/) {}

}  // namespace qorv
