// Tells the offer service what happens in the game, and shows what comes of it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/types/Value.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"
#include "store/purchases/Purchasing.h"

namespace qorv {

class MarketingManager : public MonoSingleton<MarketingManager>, public IMarketingManager {
  QORV_TYPE(MarketingManager, MonoSingleton<MarketingManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }

  void Init() override;
  void PostLoginEvent() override;
  void SetupAdvertising() override;
  // False when nobody took it.
  bool PostEvent(const std::string& a_name, const std::vector<Value>& a_arguments = {});
  void CheckForDMOffers();  // posts what waits
  void RecordPurchase(const Purchasing::Response& a_response);  // of real money
  void PromptToRateTheApp(bool a_forceShow);
  void ShowDailyNews(bool a_forceShow, std::function<void()> a_onFinished);
};

}  // namespace qorv
