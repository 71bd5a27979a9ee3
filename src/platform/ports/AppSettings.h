// A group of application settings: the values under one prefix, read from a text resource. ApplicationSettings creates
// the groups and makes them available through SettingsPort.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Object.h"

namespace qorv {

class IAppSettings {
  QORV_INTERFACE(IAppSettings)
  virtual ~IAppSettings() = default;
  virtual void Load() = 0;
  virtual void PopulateDictionary(std::map<std::string, std::string>& /*m_dict*/) {}
  virtual std::string GroupName() const = 0;
  virtual bool IsValid() const = 0;
  virtual std::string Item(const std::string& a_key) const = 0;
};

class IMutableAppSettings : public IAppSettings {
  QORV_INTERFACE(IMutableAppSettings)
  virtual void SetItem(const std::string& a_key, const std::string& a_value) = 0;
};

// Reads the lines of a text resource. An empty last line is not counted. Returns no value if the resource is missing.
std::optional<std::vector<std::string>> ReadLines(const char* a_resource);

// Reads the lines "NAME=VALUE" of a text resource, and removes the prefix from the names. Returns an empty map if the
// resource is missing.
std::map<std::string, std::string> ReadSettingLines(const char* a_resource, std::string_view a_prefix);

}  // namespace qorv
