#include "store/shop/purchases/QorvCatalogPurchaseProcess.h"

#include "foundation/types/Describe.h"
#include "store/shop/goods/LootBundle.h"
#include "store/shop/purchases/QorvLootDisplayProcess.h"
#include "store/shop/purchases/QorvShopProcessQueue.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/shop/ShopItemEntry.h"

namespace qorv {

QORV_DESCRIBE(QorvCatalogPurchaseProcess) {}

QorvCatalogPurchaseProcess::QorvCatalogPurchaseProcess(Ref<QorvCatalogStoreItem> a_storeItem,
                                                       std::function<void()> a_callback, ShopItemEntry* a_shopItem,
                                                       DisplayStart a_rewardDisplayStart,
                                                       std::function<void()> a_onDisplayEnd)
    : CatalogPurchaseProcess(std::move(a_storeItem)),
      m_callback(std::move(a_callback)),
      m_shopItem(a_shopItem),
      m_rewardDisplayStart(std::move(a_rewardDisplayStart)),
      m_onDisplayEnd(std::move(a_onDisplayEnd)) {}
QorvCatalogPurchaseProcess::~QorvCatalogPurchaseProcess() = default;

// Returns the bars of resources that the item may contain.
BarHold QorvCatalogPurchaseProcess::BarsToHold() const {
  const QorvCatalogStoreItem& item = StoreItem();
  const bool isMoney = item.GetViewCategory() == QorvStoreItem::ShopViewCategory::Resource;
  const std::string sku = isMoney ? item.Sku() : "";
  for (const auto& [word, type] : {std::pair{"gold", Enums::RTYPE::GOLD}, std::pair{"dust", Enums::RTYPE::DUST},
                                   std::pair{"tp", Enums::RTYPE::TP}}) {
    if (sku.find(word) != std::string::npos) return BarHold(type);
  }
  return BarHold::Except(QorvLootDisplayProcess::CurrencyOf(&item));
}

bool QorvCatalogPurchaseProcess::TryCancel() {
  ReleaseBars();
  return true;
}

void QorvCatalogPurchaseProcess::OnFailed(const Purchasing::Response& a_response, std::function<void()> a_end) {
  DisplayPurchaseError(a_response, std::move(a_end), StoreItem().GetViewCategory(), false);
}

void QorvCatalogPurchaseProcess::ShowGoods(LootBundle& a_bundle) {
  Queue().EnqueueProcess(CreateDisplayProcess(a_bundle));
}
Ref<QorvShopProcess> QorvCatalogPurchaseProcess::CreateDisplayProcess(LootBundle& a_bundle) {
  return New<QorvLootDisplayProcess>(&a_bundle, m_shopItem.Get(), m_rewardDisplayStart, m_onDisplayEnd);
}

void QorvCatalogPurchaseProcess::OnEnd() {
  StoreItem().RefreshCatalogItem();
  if (m_callback) m_callback();
}

}  // namespace qorv
