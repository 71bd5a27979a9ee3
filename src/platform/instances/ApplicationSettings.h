// The settings of the build, in groups. Each group has the values under one prefix and reads them from a text resource.
// "ReflectionFiles/ApplicationSettingsTypes" lists the groups. Code in inner folders uses SettingsPort instead.
//
//   const bool isOffline = ApplicationSettings::Get().GetValue<bool>("QVWWW.AlwaysOffline");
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

  // Reads all groups again and discards changes.
  void Reload();

  // The key is "group.name"; the group may itself contain dots. A missing setting gives an empty text, or the default
  // value of the type.
  std::string Item(const std::string& a_key) const { return Find(a_key).value_or(""); }
  template <class T>
  T GetValue(const std::string& a_key) const {
    T value{};
    const std::optional<std::string> text = Find(a_key);
    if constexpr (std::is_arithmetic_v<T>) {
      if (text) TryParse(*text, value);
    } else {
      if (text) Value(*text).StoreTo(TypeOf<T>(), &value);
    }
    return value;
  }
  // Does nothing for groups that are read-only.
  void SetValue(const std::string& a_key, const Value& a_value);

  IAppSettings* GetSettingInstance(const std::string& a_prefix) const;  // null if there is no such group
  std::vector<IAppSettings*> GetAllSettingsObjects() const;
  void PopulateDictionary(std::map<std::string, std::string>& a_map) const;
  bool ValidateSettings() const;

  // Splits the key at the last dot. Without a dot, returns false and two empty texts.
  static bool ExtractGroupAndName(const std::string& a_key, std::string& a_group, std::string& a_name);

 private:
  std::optional<std::string> Find(const std::string& a_key) const;

  // By prefix, in the order of the list of groups.
  std::vector<std::pair<std::string, InterfaceRef<IAppSettings>>> m_allSettings;
};

}  // namespace qorv
