// The application's settings, as far as inner code asks for them. They install themselves here; without them no setting
// has a value.
#pragma once

#include <optional>
#include <string>

namespace qorv {

class SettingsPort {
 public:
  using Reader = std::optional<std::string> (*)(const std::string& a_key);

  // The value of a key made of group, dot and name: "proj.PackageName". None when there is no such group.
  static std::optional<std::string> Item(const std::string& a_key);
  static void Install(Reader a_reader);
};

}  // namespace qorv
