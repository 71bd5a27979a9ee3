// The game's marketing manager.
#pragma once

#include "analytics/marketing/MarketingManager.h"

namespace qorv {

class QSMarketingManager final : public MarketingManager {
  QORV_TYPE(QSMarketingManager, MarketingManager)
 public:
  static QSMarketingManager* Instance();
  // A way to sign in was joined to the account.
  static void LogRegistrationWithAppsFlyer(const std::string& a_service);
  void UpdateCatalog();  // and show new offers
  // Asks for the catalog anew, at most every two minutes unless it is forced. The callback hears whether there is one;
  // it may be none.
  void CatalogUpdate(bool a_forceUpdate, std::function<void(bool)> a_statusCallback);
};

}  // namespace qorv
