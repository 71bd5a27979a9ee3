/*
 * Keeps settings as text by name. The built-in defaults apply until Load replaces them with the
 * lines of the resource and fills the gaps from the defaults again.
 */
#include "client/start/BaseSettings.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(BaseSettings) {
  type.Implements<IAppSettings>();
  type.Static("Prefix", [] { return Value(Prefix()); });
}
QORV_DESCRIBE_ENUM(BaseSettings::DeviceIDStrategy) {
  QORV_MEMBERS(BaseSettings::DeviceIDStrategy, Legacy, Hardened, PerInstall);
}

static const std::map<std::string, std::string> c_defaults{{BaseSettings::ITUNES_ID, ""},
                                                           {BaseSettings::DEVICE_ID_STRATEGY, "Hardened"},
                                                           {BaseSettings::DEEP_LINK_SCHEMA, ""},
                                                           {BaseSettings::ALLOW_SCREEN_TIMEOUT, "False"}};

BaseSettings::BaseSettings() : m_settings(c_defaults) {}

void BaseSettings::Load() {
  m_settings = ReadSettingLines("BaseAppSettings", Prefix());
  // insert does not overwrite existing keys, so values that were read win: "Legacy" from the
  // resource is kept over the default "Hardened".
  m_settings.insert(c_defaults.begin(), c_defaults.end());
  m_isValid = true;
}

std::string BaseSettings::Item(const std::string& a_key) const {
  const auto found = m_settings.find(a_key);
  // An unknown key and a setting with empty text give the same result.
  return found == m_settings.end() ? "" : found->second;
}

void BaseSettings::PopulateDictionary(std::map<std::string, std::string>& a_map) {
  // Overwrites entries of the same name in a_map and leaves the others.
  for (const auto& [name, value] : m_settings) a_map[Prefix() + "." + name] = value;
}

}  // namespace qorv
