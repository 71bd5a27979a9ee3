#include "analytics/marketing/MarketingManager.h"

#include "client/start/CoreManagers.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(MarketingManager) {
  type.Implements<IMarketingManager>();
}

void MarketingManager::Init() {
  if (IAppsFlyerManager* attribution = CoreManagers::AppsFlyerManager()) attribution->Register();
}

void MarketingManager::PostLoginEvent() {}

void MarketingManager::SetupAdvertising() {}

bool MarketingManager::PostEvent(const std::string& /*a_name*/, const std::vector<Value>& /*a_arguments*/) {
  return false;
}

void MarketingManager::CheckForDMOffers() {}

void MarketingManager::RecordPurchase(const Purchasing::Response& /*a_response*/) {}

void MarketingManager::PromptToRateTheApp(bool /*a_forceShow*/) {}

void MarketingManager::ShowDailyNews(bool /*a_forceShow*/, std::function<void()> a_onFinished) {
  if (a_onFinished) a_onFinished();
}

}  // namespace qorv
