// Small named values that are stored permanently, such as account ids and settings. Main thread only. The frame loop
// saves them when the program is paused or quits.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace qorv {

class Preferences {
 public:
  static bool Has(std::string_view a_key);

  // Return the stored value, or the default if there is no value of that type.
  static std::string Get(std::string_view a_key, std::string_view a_default);
  static int32_t Get(std::string_view a_key, int32_t a_default);
  static float Get(std::string_view a_key, float a_default);

  static void Set(std::string_view a_key, std::string_view a_value);
  static void Set(std::string_view a_key, int32_t a_value);
  static void Set(std::string_view a_key, float a_value);
  static void Delete(std::string_view a_key);

  // Writes the preferences to the disk if they have changed. Returns false on failure. The values are kept in memory,
  // and the next call tries again.
  static bool Save();
};

}  // namespace qorv
