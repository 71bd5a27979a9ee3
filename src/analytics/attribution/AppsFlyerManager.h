// Registers the player at the attribution service after the login, and reports every five minutes that he is still
// playing. Without an AppsFlyerMarketing adapter, the functions do nothing, and no data is available.
#pragma once

#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"

namespace qorv {

class AppsFlyerInstallData;
class AppsFlyerLaunchData;
class AppsFlyerMarketing;

class AppsFlyerManager final : public MonoSingleton<AppsFlyerManager>, public IAppsFlyerManager {
  QORV_TYPE(AppsFlyerManager, MonoSingleton<AppsFlyerManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }

  void Register() override;
  bool PostEvent(const std::string& a_eventName, const std::vector<Value>& a_args) override;
  bool PostPlayTimerEvent() override { return PostEvent("af_update", {}); }
  bool PostPurchaseEvent(const std::string& a_currency, const Decimal& a_cost, const std::string& a_sku) override;
  float PlayTimerInterval() const { return m_playTimerInterval; }

  const AppsFlyerInstallData* GetInstallData() const;  // null if not available, like GetLaunchData
  const AppsFlyerLaunchData* GetLaunchData() const;
  static void GenerateTrackingLink(const std::string& a_campaign, const std::string& a_channel,
                                   const std::string& a_deepLink, const std::string& a_custom1,
                                   const std::string& a_custom2, const std::string& a_custom3,
                                   const std::string& a_custom4, const std::string& a_custom5);

 private:
  static AppsFlyerMarketing* Adapter();
  Routine PulsePlayTimer();

  float m_playTimerInterval = 300;  // seconds
};

}  // namespace qorv
