#include "store/catalog/CatalogManager.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"

namespace qorv {

QORV_DESCRIBE(CatalogManager) {
  type.Implements<ICatalogManager>();
}

void CatalogManager::StartStore() {
  if (m_isStoreStarted) return;
  QorvCurrencyManager::Instance()->StartExchange();
  m_isStoreStarted = true;
}

}  // namespace qorv
