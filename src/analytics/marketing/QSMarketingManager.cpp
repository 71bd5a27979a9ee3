#include "analytics/marketing/QSMarketingManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QSMarketingManager) {}

QSMarketingManager* QSMarketingManager::Instance() {
  return dynamic_cast<QSMarketingManager*>(MarketingManager::Instance());
}

void QSMarketingManager::UpdateCatalog() {}

}  // namespace qorv
