#include "analytics/attribution/AppsFlyerMarketing.h"

#include "analytics/attribution/AppsFlyerSettings.h"
#include "analytics/events/QorvAnalytics.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "foundation/Errors.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "platform/instances/ApplicationSettings.h"

namespace qorv {

QORV_DESCRIBE(AppsFlyerTrackerCallbacks) {
  QORV_METHODS(didReceiveConversionData, didReceiveConversionDataWithError, onAppOpenAttribution,
               onAppOpenAttributionFailure, onGeneratedTrackingLink);
}
QORV_DESCRIBE(AppsFlyerMarketing) {
  type.Implements<IMarketingObject>();
}

LogSubSystem& AppsFlyerTrackerCallbacks::SubSys = LogSubSystem::Create("AppsFlyer", LogLevel::All, LogLevel::Status);
Event<const std::string&> AppsFlyerTrackerCallbacks::ReceivedConversionData;
Event<const std::string&> AppsFlyerTrackerCallbacks::ReceivedLaunchData;
Event<const std::string&> AppsFlyerTrackerCallbacks::GeneratedTrackingLink;

void AppsFlyerTrackerCallbacks::didReceiveConversionData(const std::string& a_campaignData) {
  ReceivedConversionData.Raise(a_campaignData);
  QorvAnalytics::LogEvent("APPSFLYERCAMPAIGNDATA", {AttributionSdk::Get().GetAttributionID(), a_campaignData});
}

void AppsFlyerMarketing::Initialize() {
  if (SceneObject* before = Scenes::Find(AppsFlyerTrackerCallbacks::OBJECT_NAME)) Destroy(before);
  SceneObject* object = SceneObject::New(AppsFlyerTrackerCallbacks::OBJECT_NAME);
  object->Add<AppsFlyerTrackerCallbacks>();
  object->SetFlags(object->Flags() | ObjectFlags::Hidden | ObjectFlags::NotSavedByEditor |
                   ObjectFlags::NotSavedInBuilds);
  object->KeepAcrossScenes();
}

bool AppsFlyerMarketing::PostEvent(const std::string& /*a_event*/, const std::vector<Value>& /*a_params*/) {
  throw NotSupported("AppsFlyer requires named tags for parameters, please use PostRichEvent.");
}

void AppsFlyerMarketing::Register(const std::string& a_cid) {
  LatestInstallData.reset();
  LatestLaunchData.reset();
  AttributionSdk::Get().SetCustomerUserID(a_cid);
  StartTracking();
  PostLoginEvent();
  AttributionSdk::Get().LoadConversionData(AppsFlyerTrackerCallbacks::OBJECT_NAME);
}

void AppsFlyerMarketing::StartTracking() {
  if (std::exchange(TrackingStarted, true)) return;
  AppsFlyerTrackerCallbacks::ReceivedConversionData.Add(this, &AppsFlyerMarketing::OnConversionData);
  AppsFlyerTrackerCallbacks::ReceivedLaunchData.Add(this, &AppsFlyerMarketing::OnLaunchData);
  const ApplicationSettings& settings = ApplicationSettings::Get();
  const auto setting = [&settings](const char* a_name) {
    return settings.Item(AppsFlyerSettings::Prefix() + "." + a_name);
  };
  AttributionSdk& sdk = AttributionSdk::Get();
  bool isDebug = true;
  if (const std::string sandbox = setting("Sandbox"); !sandbox.empty()) TryParse(sandbox, isDebug);
  sdk.SetIsDebug(isDebug);
  sdk.SetKey(setting("SDKKey"));
  if (const std::string link = setting("OneLinkID"); !link.empty()) sdk.SetOneLinkID(link);
  sdk.SetAppID(settings.Item("proj.PackageName"));
  sdk.Start(setting("SDKKey"));
}

void AppsFlyerMarketing::PostRichEvent(const std::string& a_eventName, const Values& a_eventValues) {
  if (TrackingStarted) AttributionSdk::Get().TrackRichEvent(a_eventName, a_eventValues);
}

void AppsFlyerMarketing::PostPurchaseEvent(const std::string& a_currency, const Decimal& a_cost, int32_t a_quantity,
                                           const std::string& a_sku, const std::string& a_type) {
  PostRichEvent("af_purchase", {{"af_currency", a_currency},
                                {"af_revenue", a_cost.ToText()},
                                {"af_quantity", std::to_string(a_quantity)},
                                {"af_content_id", a_sku},
                                {"af_content_type", a_type}});
}

void AppsFlyerMarketing::GenerateTrackingLink(const std::string& a_campaign, const std::string& a_channel,
                                              const std::string& a_deepLink, const std::string& a_custom1,
                                              const std::string& a_custom2, const std::string& a_custom3,
                                              const std::string& a_custom4, const std::string& a_custom5) {
  AttributionSdk::Get().GenerateTrackingLink(a_campaign, a_channel,
                                             {{"af_dp", a_deepLink},
                                              {"af_sub1", a_custom1},
                                              {"af_sub2", a_custom2},
                                              {"af_sub3", a_custom3},
                                              {"af_sub4", a_custom4},
                                              {"af_sub5", a_custom5},
                                              {"is_retargeting", "true"}});
}

// Keeps the previous data if the text cannot be parsed.
template <class Data>
static void ParseInto(std::optional<Data>& a_latest, const std::string& a_text) {
  try {
    a_latest = Data::Parse(a_text);
  } catch (const JsonError& error) {
    log::Final(AppsFlyerTrackerCallbacks::SubSys.Error() +
               "Invalid data from the attribution service: " + error.what());
  }
}
void AppsFlyerMarketing::OnConversionData(const std::string& a_data) {
  ParseInto(LatestInstallData, a_data);
}
void AppsFlyerMarketing::OnLaunchData(const std::string& a_data) {
  ParseInto(LatestLaunchData, a_data);
}

}  // namespace qorv
