// Small named values that outlive the program: account ids, options, what was shown once. Main thread only. The
// frame loop saves them when the program pauses and quits.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace qorv {

class Preferences {
 public:
  static bool Has(std::string_view a_key);

  // The stored value, or the default when there is none of this kind.
  static std::string Get(std::string_view a_key, std::string_view a_default);
  static int32_t Get(std::string_view a_key, int32_t a_default);
  static float Get(std::string_view a_key, float a_default);

  static void Set(std::string_view a_key, std::string_view a_value);
  static void Set(std::string_view a_key, int32_t a_value);
  static void Set(std::string_view a_key, float a_value);
  static void Delete(std::string_view a_key);

  // Writes what changed. False when the disk refused; the values stay and the next call tries again.
  static bool Save();
};

}  // namespace qorv
