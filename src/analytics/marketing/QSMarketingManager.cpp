#include "analytics/marketing/QSMarketingManager.h"

#include "analytics/attribution/AppsFlyerMarketing.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QSMarketingManager) {}

QSMarketingManager* QSMarketingManager::Instance() {
  return dynamic_cast<QSMarketingManager*>(MarketingManager::Instance());
}

void QSMarketingManager::LogRegistrationWithAppsFlyer(const std::string& a_service) {
  const QVClientMarketing* marketing = QVClientMarketing::Instance();
  if (auto* attribution = marketing ? marketing->GetMarketingObject<AppsFlyerMarketing>() : nullptr) {
    attribution->PostRichEvent("af_complete_registration", {{"af_registration_method", a_service}});
  }
}

void QSMarketingManager::UpdateCatalog() {}

void QSMarketingManager::CatalogUpdate(bool /*a_forceUpdate*/, std::function<void(bool)> a_statusCallback) {
  if (a_statusCallback) a_statusCallback(true);
}

}  // namespace qorv
