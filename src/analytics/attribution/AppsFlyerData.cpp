#include "analytics/attribution/AppsFlyerData.h"

#include "foundation/text/JavaBool_Extension.h"

namespace qorv {

Json AppsFlyerData::ParseObject(const std::string& a_rawData) {
  Json data = Json::Parse(a_rawData);
  if (!data.IsObject()) throw JsonError("Not a JSON object: " + a_rawData);
  return data;
}

bool AppsFlyerInstallData::IsFirstLaunch() const {
  return JavaBool_Extension::TryParseJavaBool(Text("is_first_launch"));
}

AppsFlyerInstallData AppsFlyerInstallData::Parse(const std::string& a_rawData) {
  AppsFlyerInstallData data;
  data.FullObject = ParseObject(a_rawData);
  return data;
}

AppsFlyerLaunchData AppsFlyerLaunchData::Parse(const std::string& a_rawData) {
  AppsFlyerLaunchData data;
  data.FullObject = ParseObject(a_rawData);
  return data;
}

}  // namespace qorv
