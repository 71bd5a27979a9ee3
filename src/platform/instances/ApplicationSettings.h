// The settings that a build brings along, in groups: each owns the values under one prefix and reads them from a text
// resource. "ReflectionFiles/ApplicationSettingsTypes" lists the groups. Inner code asks through SettingsPort.
//
//   const int depth = ApplicationSettings::Instance()->GetValue<int32_t>("QVWWW.QueueDepth");
#pragma once

#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/text/Numbers.h"
#include "foundation/types/Value.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/AppSettings.h"

namespace qorv {

class ApplicationSettings final : public Singleton<ApplicationSettings> {
  QORV_TYPE(ApplicationSettings, Singleton<ApplicationSettings>)
 public:
  static constexpr const char* ReflectionFileName = "ApplicationSettingsTypes";

  ApplicationSettings();
  ~ApplicationSettings() override;

  // Reads all groups anew; what was changed since is lost.
  void Reload();

  // By "group.name"; a group may have dots itself. What does not exist is empty, or the type's own default.
  std::string Item(const std::string& a_key) const { return Find(a_key).value_or(""); }
  template <class T>
  T GetValue(const std::string& a_key) const {
    T value{};
    const std::optional<std::string> text = Find(a_key);
    if constexpr (std::is_same_v<T, bool>) {
      if (text) TryParse(*text, value);
    } else {
      if (text) Value(*text).StoreTo(TypeOf<T>(), &value);
    }
    return value;
  }
  // Only in groups that can be changed.
  void SetValue(const std::string& a_key, const Value& a_value);

  IAppSettings* GetSettingInstance(const std::string& a_prefix) const;  // may be none
  std::vector<IAppSettings*> GetAllSettingsObjects() const;
  void PopulateDictionary(std::map<std::string, std::string>& a_map) const;
  bool ValidateSettings() const;

  // At the last dot; without one both are empty.
  static bool ExtractGroupAndName(const std::string& a_key, std::string& a_group, std::string& a_name);

 private:
  std::optional<std::string> Find(const std::string& a_key) const;

  std::vector<std::pair<std::string, InterfaceRef<IAppSettings>>> m_allSettings;  // by prefix, in the list's order
};

}  // namespace qorv
