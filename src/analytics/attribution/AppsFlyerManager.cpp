#include "analytics/attribution/AppsFlyerManager.h"

#include <algorithm>

#include "analytics/attribution/AppsFlyerMarketing.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "services/login/LoginIDs.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(IAppsFlyerManager::KeyValuePair) {
  QORV_FIELDS(Key, Text);
}
QORV_DESCRIBE(AppsFlyerManager) {
  type.Implements<IAppsFlyerManager>();
  QORV_FIELDS(m_playTimerInterval);
}

static LogSubSystem& SubSys() {
  static LogSubSystem& channel = LogSubSystem::Create("MKTG", LogLevel::All, LogLevel::Status);
  return channel;
}

AppsFlyerMarketing* AppsFlyerManager::Adapter() {
  const QVClientMarketing* marketing = QVClientMarketing::Instance();
  return marketing ? marketing->GetMarketingObject<AppsFlyerMarketing>() : nullptr;
}

void AppsFlyerManager::Register() {
  AppsFlyerMarketing* adapter = Adapter();
  if (!adapter) return;
  try {
    adapter->Register(LoginIDs::CID());
  } catch (const std::exception& error) {
    log::Final(SubSys().Error() + "Failed to RegisterAppsFlyer: " + error.what());
    return;
  }
  Start(PulsePlayTimer());
}

Routine AppsFlyerManager::PulsePlayTimer() {
  do {
    co_await RealSeconds(m_playTimerInterval);
  } while (PostPlayTimerEvent() && m_playTimerInterval > 0);
}

bool AppsFlyerManager::PostEvent(const std::string& a_eventName, const std::vector<Value>& a_args) {
  AppsFlyerMarketing* adapter = Adapter();
  if (!adapter) return false;
  AppsFlyerMarketing::Values values;
  using Dictionary = std::map<std::string, std::string>;
  const Dictionary* dictionary = a_args.size() == 1 ? a_args[0].Get<Dictionary>() : nullptr;
  if (dictionary) {
    values.assign(dictionary->begin(), dictionary->end());
  } else {
    for (const Value& argument : a_args) {
      const auto* pair = argument.Get<KeyValuePair>();
      if (!pair) {
        throw std::invalid_argument(
            "a_args must be either an array of KeyValuePair<string, string> or a single Dictionary<string, string>");
      }
      values.emplace_back(pair->Key, pair->Text);
    }
  }
  adapter->PostRichEvent(a_eventName, values);
  return true;
}

bool AppsFlyerManager::PostPurchaseEvent(const std::string& a_currency, const Decimal& a_cost,
                                         const std::string& a_sku) {
  AppsFlyerMarketing* adapter = Adapter();
  if (adapter) adapter->PostPurchaseEvent(a_currency, a_cost, 1, a_sku, "Unknown");
  return adapter != nullptr;
}

const AppsFlyerInstallData* AppsFlyerManager::GetInstallData() const {
  const AppsFlyerMarketing* adapter = Adapter();
  return adapter && adapter->LatestInstallData ? &*adapter->LatestInstallData : nullptr;
}
const AppsFlyerLaunchData* AppsFlyerManager::GetLaunchData() const {
  const AppsFlyerMarketing* adapter = Adapter();
  return adapter && adapter->LatestLaunchData ? &*adapter->LatestLaunchData : nullptr;
}

void AppsFlyerManager::GenerateTrackingLink(const std::string& a_campaign, const std::string& a_channel,
                                            const std::string& a_deepLink, const std::string& a_custom1,
                                            const std::string& a_custom2, const std::string& a_custom3,
                                            const std::string& a_custom4, const std::string& a_custom5) {
  AppsFlyerMarketing* adapter = Adapter();
  if (!adapter) return;
  adapter->GenerateTrackingLink(a_campaign, a_channel, a_deepLink, a_custom1, a_custom2, a_custom3, a_custom4,
                                a_custom5);
}

}  // namespace qorv
