// How numbers are written for the players of one language. Only numbers that are shown use Culture::Current(), which
// the localisation sets; what is stored, sent, logged or read back uses the invariant culture, the default everywhere.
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
  static const Culture* Find(std::string_view a_name);  // none for a culture that is not known

  static const Culture& Current();
  static void SetCurrent(const Culture& a_culture);
};

}  // namespace qorv
