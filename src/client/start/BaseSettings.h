// Project settings such as "proj.PackageName", read from the text resource "BaseAppSettings".
#pragma once

#include "platform/ports/AppSettings.h"

namespace qorv {

// Can be queried right after construction, but then holds only the defaults; IsValid tells whether
// Load has run.
class BaseSettings final : public Object, public IAppSettings {
  QORV_TYPE(BaseSettings, Object)
 public:
  // The default of the setting "DeviceIDStrategy" is the text "Hardened", so renaming that member
  // also affects c_defaults.
  enum class DeviceIDStrategy : int32_t { Legacy, Hardened, PerInstall };

  static constexpr const char* ALLOW_SCREEN_TIMEOUT = "AllowScreenTimeout";
  // Has no default: Item returns an empty text until Load has supplied a value.
  static constexpr const char* PACKAGE_NAME = "PackageName";
  static constexpr const char* ITUNES_ID = "iTunesID";
  static constexpr const char* DEVICE_ID_STRATEGY = "DeviceIDStrategy";
  static constexpr const char* DEEP_LINK_SCHEMA = "DeepLinkSchema";
  static std::string Prefix() { return "proj"; }

  BaseSettings();
  void Load() override;
  void PopulateDictionary(std::map<std::string, std::string>& a_map) override;
  std::string GroupName() const override { return "Base"; }
  bool IsValid() const override { return m_isValid; }
  // Expects the key without the prefix, as in the constants above.
  std::string Item(const std::string& a_key) const override;

 private:
  std::map<std::string, std::string> m_settings;
  bool m_isValid = false;  // true after Load
};

}  // namespace qorv
