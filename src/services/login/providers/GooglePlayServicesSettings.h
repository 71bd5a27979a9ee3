// The ids of the game at Google Play, from the text resource "GooglePlayServicesSettings".
#pragma once

#include "platform/ports/AppSettings.h"

namespace qorv {

class GooglePlayServicesSettings final : public Object, public IAppSettings {
  QORV_TYPE(GooglePlayServicesSettings, Object)
 public:
  static std::string Prefix() { return "proj.google"; }

  void Load() override;
  void PopulateDictionary(std::map<std::string, std::string>& a_map) override;
  std::string GroupName() const override { return "Google"; }
  bool IsValid() const override;  // true if the game has an id there
  std::string Item(const std::string& a_key) const override;

 private:
  std::map<std::string, std::string> m_settings{{"AppID", ""}, {"ClientID", ""}};
};

}  // namespace qorv
