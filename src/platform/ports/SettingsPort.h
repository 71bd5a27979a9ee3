// Lets code in inner folders read application settings. ApplicationSettings installs itself here; until then all
// settings are missing.
#pragma once

#include <string>

namespace qorv {

class SettingsPort {
 public:
  using Reader = std::string (*)(const std::string& a_key);

  // Returns the value for a key of the form "group.name", such as "proj.PackageName", or an empty text if it is
  // missing.
  static std::string Item(const std::string& a_key);
  static void Install(Reader a_reader);
};

}  // namespace qorv
