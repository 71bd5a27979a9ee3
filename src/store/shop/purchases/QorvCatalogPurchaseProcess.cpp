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
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/hud/ResourceHUD.h"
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

// The bar that the goods will fill; NONE stands for all of them.
static Enums::RTYPE BarToHold(const QorvCatalogStoreItem& a_item) {
  if (a_item.GetViewCategory() != QorvStoreItem::ShopViewCategory::Resource) return Enums::RTYPE::NONE;
  const std::string sku = a_item.Sku();
  for (const auto& [word, type] : {std::pair{"gold", Enums::RTYPE::GOLD}, std::pair{"dust", Enums::RTYPE::DUST},
                                   std::pair{"tp", Enums::RTYPE::TP}}) {
    if (sku.find(word) != std::string::npos) return type;
  }
  return Enums::RTYPE::NONE;
}

static void LockBars(bool a_locks, Enums::RTYPE a_type) {
  if (ResourceHUD::HasInstance()) ResourceHUD::Instance()->LockResourceChanges(a_locks, a_type);
}

void QorvCatalogPurchaseProcess::StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) {
  m_queue = &a_queue;
  m_displayFinishedCallback = std::move(a_displayFinished);
  m_heldBar = BarToHold(*m_catalogStoreItem);
  LockBars(true, m_heldBar);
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
  LockBars(false, m_heldBar);
  store.ReportFailedPurchase();
  m_queue->TryCancelPendingProcesses();
  DisplayPurchaseError(
      a_response, [self] { self->HandleOnActionComplete(); }, m_catalogStoreItem->GetViewCategory(), false);
  if (UIManager* screens = UIManager::Instance()) screens->CloseUI(GameSettings::Screens().ClickBlockerUITID());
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
  QorvStoreManager::Instance()->ActiveProcessItemTitle.clear();
  m_catalogStoreItem->RefreshCatalogItem();
  if (m_callback) m_callback();
  m_displayFinishedCallback();
}

}  // namespace qorv
