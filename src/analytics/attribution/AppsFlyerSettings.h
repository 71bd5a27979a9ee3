// The settings for the attribution service. The text resource "AppsFlyerSettings" has three lines: the key, whether
// this is a test build, and the id for links.
#pragma once

#include "platform/ports/AppSettings.h"

namespace qorv {

class AppsFlyerSettings final : public Object, public IAppSettings {
  QORV_TYPE(AppsFlyerSettings, Object)
 public:
  static std::string Prefix() { return "proj.AppsFlyer"; }

  void Load() override;
  void PopulateDictionary(std::map<std::string, std::string>& a_map) override;
  std::string GroupName() const override { return "AppsFlyer"; }
  bool IsValid() const override { return true; }
  std::string Item(const std::string& a_key) const override;

 private:
  bool m_isSandbox = true;
  std::string m_sdkKey;
  std::string m_oneLinkID;
};

}  // namespace qorv
