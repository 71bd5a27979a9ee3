// The number format of a language. Only numbers that players see use Culture::Current(), which the localisation sets.
// Everything stored, sent, logged or parsed uses the invariant culture, which is the default everywhere.
#pragma once

#include <string>
#include <string_view>

namespace qorv {

struct Culture {
  std::string_view name;  // "en-US"; empty for the invariant culture
  std::string_view decimalSign = ".";
  std::string_view groupSign = ",";
  int groupSize = 3;
  std::string_view negativePattern = "-n";

  static const Culture& Invariant();
  static const Culture* Find(std::string_view a_name);  // null if the culture is unknown

  static const Culture& Current();
  static void SetCurrent(const Culture& a_culture);
};

}  // namespace qorv
