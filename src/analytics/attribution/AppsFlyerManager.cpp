#include "analytics/attribution/AppsFlyerManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(AppsFlyerManager) {
  type.Implements<IAppsFlyerManager>();
}

Event<const std::string&> AppsFlyerTrackerCallbacks::ReceivedConversionData;

AppsFlyerInstallData AppsFlyerInstallData::Parse(const std::string& a_data) {
  AppsFlyerInstallData data;
  try {
    const Json json = Json::Parse(a_data);
    data.CustomField1 = json["af_sub1"].AsText().value_or("");
    data.CustomField2 = json["af_sub2"].AsText().value_or("");
  } catch (const JsonError&) {
  }
  return data;
}

}  // namespace qorv
