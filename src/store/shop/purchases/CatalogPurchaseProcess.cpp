#include "store/shop/purchases/CatalogPurchaseProcess.h"

#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/RewardActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/LootBundle.h"
#include "store/shop/purchases/QorvShopProcessQueue.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"

namespace qorv {

QORV_DESCRIBE(CatalogPurchaseProcess) {}

CatalogPurchaseProcess::CatalogPurchaseProcess(Ref<QorvCatalogStoreItem> a_storeItem)
    : m_storeItem(std::move(a_storeItem)) {}
CatalogPurchaseProcess::~CatalogPurchaseProcess() = default;

std::string CatalogPurchaseProcess::ItemTitle() const {
  return m_storeItem->Title();
}

void CatalogPurchaseProcess::StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) {
  m_queue = &a_queue;
  m_displayFinishedCallback = std::move(a_displayFinished);
  m_heldBars = BarsToHold();
  QorvStoreManager::Get().ActiveProcessItemTitle = ItemTitle();
  const Ref<CatalogPurchaseProcess> self(this);
  m_storeItem->Buy([self](const Purchasing::Response& a_response) { self->OnPurchased(a_response); });
}

void CatalogPurchaseProcess::OnPurchased(const Purchasing::Response& a_response) {
  const Ref<CatalogPurchaseProcess> self(this);
  QorvStoreManager& store = QorvStoreManager::Get();
  if (Purchasing::EvaluatePurchase(a_response) == Purchasing::Result::Success) {
    store.RegisterFinishedPurchase([self](LootBundle& a_bundle) {
      Guarded(self.Get(), "showing the purchased goods", [&] { self->DisplayLootBundle(a_bundle); });
      self->End();
    });
    return;
  }
  m_heldBars = {};
  store.ReportFailedPurchase();
  m_queue->TryCancelPendingProcesses();
  OnFailed(a_response, [self] { self->End(); });
}

void CatalogPurchaseProcess::DisplayLootBundle(LootBundle& a_bundle) {
  const Ref<LootTableRewards> rewards = a_bundle.GetAllRewards();
  if (rewards->Count() > 0) {
    const auto action = New<PurchasedBundleAction>();
    action->SKU = m_storeItem->Sku();
    action->Rewards = rewards;
    action->HandleID = QorvUserManager::LocalPlayerHandleID();
    ServerActionManager::SendAction(action);
  }
  ShowGoods(a_bundle);
}

void CatalogPurchaseProcess::End() {
  m_heldBars = {};
  QorvStoreManager::Get().ActiveProcessItemTitle.clear();
  Guarded(this, "OnEnd", [this] { OnEnd(); });
  if (m_displayFinishedCallback) m_displayFinishedCallback();
}

}  // namespace qorv
