#include "store/catalog/QorvCatalogManager.h"

#include "foundation/types/Describe.h"
#include "store/offers/DMOfferManager.h"
#include "store/purchases/DesktopStore.h"
#include "store/purchases/OwedGoods.h"
#include "store/purchases/Purchasing.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/QorvStoreCreator.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

QORV_DESCRIBE(QorvCatalogManager) {}

void QorvCatalogManager::OnCreated() {
  CatalogManager::OnCreated();
  DesktopStore::Install();
}

void QorvCatalogManager::OnStarted() {
  CatalogManager::OnStarted();
  QorvStoreManager::Instance();  // creates the instance, which handles resumed purchases
}

bool QorvCatalogManager::CanShowPendingPurchase() const {
  return QorvShopUI::Instance() || QorvStoreManager::Get().IsQueueActive();
}

void QorvCatalogManager::BuildCategories() {
  DMOfferManager::Get().CheckAndShowDMOffers();
}

void QorvCatalogManager::LoadSkuTemplateIDs() {
  for (const Ref<Factory::ICreator>& creator : Factory::ItemFactory().AllCreators()) {
    const auto* made = As<QorvStoreCreator>(creator.Get());
    if (!made) continue;
    TemplateIDFromBundleSKU(made->BundleSKU(), made->TID());
    TemplateIDFromProductSKU(made->ProductSKU(), made->TID());
  }
}

// If the device's store still lists a purchase, that purchase is resumed automatically.
void QorvCatalogManager::OnStoreOpened() {
  Purchasing::GetPendingPurchases(&OwedGoods::RequestAgain);
}

}  // namespace qorv
