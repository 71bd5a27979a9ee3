#include "analytics/attribution/AppsFlyerSettings.h"

#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(AppsFlyerSettings) {
  type.Implements<IAppSettings>();
  type.Static("Prefix", [] { return Value(Prefix()); });
}

void AppsFlyerSettings::Load() {
  auto found = ReadLines("AppsFlyerSettings");
  if (!found) return;
  std::vector<std::string>& lines = *found;
  lines.resize(3);
  m_sdkKey = lines[0];
  TryParse(lines[1], m_isSandbox);
  m_oneLinkID = lines[2];
}

std::string AppsFlyerSettings::Item(const std::string& a_key) const {
  if (a_key == "Sandbox") return qorv::ToText(m_isSandbox);
  if (a_key == "SDKKey") return m_sdkKey;
  if (a_key == "OneLinkID") return m_oneLinkID;
  return "";
}

void AppsFlyerSettings::PopulateDictionary(std::map<std::string, std::string>& a_map) {
  for (const std::string name : {"Sandbox", "SDKKey", "OneLinkID"}) a_map[Prefix() + "." + name] = Item(name);
}

}  // namespace qorv
