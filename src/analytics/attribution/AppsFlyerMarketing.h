// The adapter for the attribution service. Reports what the player achieves, and stores what the service returns about
// this installation. Events are dropped until the player is registered.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "analytics/attribution/AppsFlyerData.h"
#include "analytics/attribution/AttributionSdk.h"
#include "analytics/attribution/QVClientMarketing.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/text/Decimal.h"

namespace qorv {

class LogSubSystem;

// The object that receives the callbacks of the service's SDK.
class AppsFlyerTrackerCallbacks final : public Component {
  QORV_TYPE(AppsFlyerTrackerCallbacks, Component)
 public:
  static constexpr const char* OBJECT_NAME = "AppsFlyerTrackerCallbacks";
  static LogSubSystem& SubSys;
  static Event<const std::string&> ReceivedConversionData;
  static Event<const std::string&> ReceivedLaunchData;
  static Event<const std::string&> GeneratedTrackingLink;

  void didReceiveConversionData(const std::string& a_campaignData);
  void didReceiveConversionDataWithError(const std::string& /*a_error*/) {}
  void onAppOpenAttribution(const std::string& a_launchData) { ReceivedLaunchData.Raise(a_launchData); }
  void onAppOpenAttributionFailure(const std::string& /*a_error*/) {}
  void onGeneratedTrackingLink(const std::string& a_trackingURL) { GeneratedTrackingLink.Raise(a_trackingURL); }
};

class AppsFlyerMarketing final : public Object, public IMarketingObject {
  QORV_TYPE(AppsFlyerMarketing, Object)
 public:
  using Values = AttributionSdk::Values;

  AppsFlyerMarketing() = default;
  void Initialize() override;
  // Always throws, since the service requires named values. Use PostRichEvent instead.
  bool PostEvent(const std::string& a_event, const std::vector<Value>& a_params) override;

  void Register(const std::string& a_cid);
  void StartTracking();  // only the first call has an effect
  void PostLoginEvent() { PostRichEvent("af_login"); }
  void PostRichEvent(const std::string& a_eventName, const Values& a_eventValues = {});
  void PostPurchaseEvent(const std::string& a_currency, const Decimal& a_cost, int32_t a_quantity,
                         const std::string& a_sku, const std::string& a_type);
  // AppsFlyerTrackerCallbacks::GeneratedTrackingLink is raised with the link. If a new player installs the game through
  // it, his AppsFlyerInstallData contains the custom texts.
  void GenerateTrackingLink(const std::string& a_campaign, const std::string& a_channel, const std::string& a_deepLink,
                            const std::string& a_custom1, const std::string& a_custom2, const std::string& a_custom3,
                            const std::string& a_custom4, const std::string& a_custom5);

  bool TrackingStarted = false;
  std::optional<AppsFlyerInstallData> LatestInstallData;
  std::optional<AppsFlyerLaunchData> LatestLaunchData;

 private:
  void OnConversionData(const std::string& a_data);
  void OnLaunchData(const std::string& a_data);
};

}  // namespace qorv
