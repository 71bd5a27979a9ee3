// Lets code in inner folders read application settings. ApplicationSettings installs itself here; until then no setting
// has a value.
#pragma once

#include <optional>
#include <string>

namespace qorv {

class SettingsPort {
 public:
  using Reader = std::optional<std::string> (*)(const std::string& a_key);

  // Returns the value for a key of the form "group.name", such as "proj.PackageName", or nullopt if the group does not
  // exist.
  static std::optional<std::string> Item(const std::string& a_key);
  static void Install(Reader a_reader);
};

}  // namespace qorv
