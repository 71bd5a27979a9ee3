#include "analytics/marketing/QSMarketingManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QSMarketingManager) {}

QSMarketingManager* QSMarketingManager::Instance() {
  return dynamic_cast<QSMarketingManager*>(MarketingManager::Instance());
}

void QSMarketingManager::UpdateCatalog() {}

void QSMarketingManager::CatalogUpdate(bool /*a_forceUpdate*/, std::function<void(bool)> a_statusCallback) {
  if (a_statusCallback) a_statusCallback(true);
}

}  // namespace qorv
