/*
 * Reads the Google Play settings into a map, from which the other methods answer.
 */
#include "services/login/providers/GooglePlayServicesSettings.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(GooglePlayServicesSettings) {
  type.Implements<IAppSettings>();
  type.Static("Prefix", [] { return Value(Prefix()); });
}

void GooglePlayServicesSettings::Load() {
  std::map<std::string, std::string> settings = ReadSettingLines("GooglePlayServicesSettings", Prefix());
  // If nothing was read, the present values stay. Otherwise the whole map is replaced, and Item
  // returns "" for keys that are no longer in it.
  if (!settings.empty()) m_settings = std::move(settings);
}

bool GooglePlayServicesSettings::IsValid() const {
  return !Item("AppID").empty() && Item("AppID") != "0";
}

std::string GooglePlayServicesSettings::Item(const std::string& a_key) const {
  const auto found = m_settings.find(a_key);
  return found == m_settings.end() ? "" : found->second;
}

void GooglePlayServicesSettings::PopulateDictionary(std::map<std::string, std::string>& a_map) {
  // "AppID" becomes "proj.google.AppID"; an entry that already has this name is overwritten.
  for (const auto& [name, value] : m_settings) a_map[Prefix() + "." + name] = value;
}

}  // namespace qorv
