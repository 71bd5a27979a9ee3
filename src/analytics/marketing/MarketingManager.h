// Tells the offer service what happens in the game, and shows what comes of it.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"

namespace qorv {

class MarketingManager : public MonoSingleton<MarketingManager>, public IMarketingManager {
  QORV_TYPE(MarketingManager, MonoSingleton<MarketingManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }

  void Init() override;
  void PostLoginEvent() override;
  void SetupAdvertising() override;
  // False when nobody took it.
  bool PostEvent(const std::string& a_name, const std::vector<int32_t>& a_arguments = {});
  void CheckForDMOffers();  // posts what waits
  void PromptToRateTheApp(bool a_forceShow);
  void ShowDailyNews(bool a_forceShow, std::function<void()> a_onFinished);
};

}  // namespace qorv
