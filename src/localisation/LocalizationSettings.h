// The settings group for localisation. Only the content editor stores data in it; in the game all settings are empty.
#pragma once

#include <string>
#include <vector>

#include "platform/ports/AppSettings.h"

namespace qorv {

struct ReplacementSet {
  QORV_STRUCT(ReplacementSet)
  std::string m_searchValue;
  std::string m_replaceWith;
};

struct LocalizationSettingsData {
  QORV_STRUCT(LocalizationSettingsData)
  void Clear();  // does not change m_defaultMaterial

  bool m_editorMultiLanguageSupport = false;
  bool m_allowUnapprovedText = false;
  std::string m_defaultMaterial;
  std::vector<ReplacementSet> m_replacements;
};

class LocalizationSettings : public Object, public IAppSettings {
  QORV_TYPE(LocalizationSettings, Object)
 public:
  static constexpr const char* SETTINGS_FOLDER = "Editor Default Resources";
  static constexpr const char* SETTINGS_PATH = "Assets/Editor Default Resources";
  static constexpr const char* SETTINGS_FILE = "LocalizationSettings.json";
  static constexpr const char* UI_SETTINGS_DEFAULT_MATERIAL = "DefaultMaterial";

  LocalizationSettings() = default;
  static std::string Prefix() { return "localization"; }
  static std::string GetSettingsPath();

  void Load() override {}
  std::string GroupName() const override { return "Localization"; }
  bool IsValid() const override { return true; }
  std::string Item(const std::string&) const override { return ""; }
};

}  // namespace qorv
