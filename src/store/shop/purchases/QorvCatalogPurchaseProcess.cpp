#include "store/shop/purchases/QorvCatalogPurchaseProcess.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/RewardActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/purchases/QorvLootDisplayProcess.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/shop/ShopItemEntry.h"

namespace qorv {

QORV_DESCRIBE(QorvCatalogPurchaseProcess) {}

QorvCatalogPurchaseProcess::QorvCatalogPurchaseProcess(Ref<QorvCatalogStoreItem> a_storeItem,
                                                       std::function<void()> a_callback, ShopItemEntry* a_shopItem,
                                                       DisplayStart a_rewardDisplayStart,
                                                       std::function<void()> a_onDisplayEnd)
    : m_catalogStoreItem(std::move(a_storeItem)),
      m_callback(std::move(a_callback)),
      m_shopItem(a_shopItem),
      m_rewardDisplayStart(std::move(a_rewardDisplayStart)),
      m_onDisplayEnd(std::move(a_onDisplayEnd)) {}
QorvCatalogPurchaseProcess::~QorvCatalogPurchaseProcess() = default;

std::string QorvCatalogPurchaseProcess::ItemTitle() const {
  return m_catalogStoreItem->Title();
}

// The bars that the goods may fill.
static BarHold BarsFor(const QorvCatalogStoreItem& a_item) {
  const bool isMoney = a_item.GetViewCategory() == QorvStoreItem::ShopViewCategory::Resource;
  const std::string sku = isMoney ? a_item.Sku() : "";
  for (const auto& [word, type] : {std::pair{"gold", Enums::RTYPE::GOLD}, std::pair{"dust", Enums::RTYPE::DUST},
                                   std::pair{"tp", Enums::RTYPE::TP}}) {
    if (sku.find(word) != std::string::npos) return BarHold(type);
  }
  return BarHold::Except(QorvLootDisplayProcess::CurrencyOf(&a_item));
}

bool QorvCatalogPurchaseProcess::TryCancel() {
  m_heldBars = {};
  return true;
}

void QorvCatalogPurchaseProcess::StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) {
  m_queue = &a_queue;
  m_displayFinishedCallback = std::move(a_displayFinished);
  m_heldBars = BarsFor(*m_catalogStoreItem);
  QorvStoreManager::Instance()->ActiveProcessItemTitle = ItemTitle();
  const Ref<QorvCatalogPurchaseProcess> self(this);
  m_catalogStoreItem->Buy([self](const Purchasing::Response& a_response) { self->OnPurchased(a_response); });
}

void QorvCatalogPurchaseProcess::OnPurchased(const Purchasing::Response& a_response) {
  const Ref<QorvCatalogPurchaseProcess> self(this);
  QorvStoreManager& store = *QorvStoreManager::Instance();
  if (a_response.ResponseCode == 0) {
    store.RegisterFinishedPurchase([self](LootBundle& a_bundle) { self->OnLoot(a_bundle); });
    return;
  }
  m_heldBars = {};
  store.ReportFailedPurchase();
  m_queue->TryCancelPendingProcesses();
  DisplayPurchaseError(
      a_response, [self] { self->HandleOnActionComplete(); }, m_catalogStoreItem->GetViewCategory(), false);
}

void QorvCatalogPurchaseProcess::OnLoot(LootBundle& a_bundle) {
  const Ref<LootTableRewards> rewards = a_bundle.GetAllRewards();
  if (rewards->Count() > 0) {
    const auto action = New<PurchasedBundleAction>();
    action->SKU = m_catalogStoreItem->Sku();
    action->Rewards = rewards;
    action->HandleID = QorvUserManager::LocalPlayerHandleID();
    ServerActionManager::SendAction(action);
  }
  m_queue->EnqueueProcess(CreateDisplayProcess(a_bundle));
  HandleOnActionComplete();
}

Ref<QorvShopProcess> QorvCatalogPurchaseProcess::CreateDisplayProcess(LootBundle& a_bundle) {
  return New<QorvLootDisplayProcess>(&a_bundle, m_shopItem.Get(), m_rewardDisplayStart, m_onDisplayEnd);
}

void QorvCatalogPurchaseProcess::HandleOnActionComplete() {
  m_heldBars = {};
  QorvStoreManager::Instance()->ActiveProcessItemTitle.clear();
  m_catalogStoreItem->RefreshCatalogItem();
  if (m_callback) m_callback();
  m_displayFinishedCallback();
}

}  // namespace qorv
