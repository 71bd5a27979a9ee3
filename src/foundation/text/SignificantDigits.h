// The significant digits of a float or double, rounded to the precision of the type. ToText, FormatNumber and Decimal
// use them.
#pragma once

#include <string_view>

namespace qorv {

struct SignificantDigits {
  static constexpr int c_ofFloat = 7;
  static constexpr int c_ofDouble = 15;
  static constexpr int c_all = 17;

  // a_value must be finite. Its sign is ignored. a_most is one of the constants above.
  SignificantDigits(double a_value, int a_most);

  std::string_view Text() const { return {digits, static_cast<size_t>(count)}; }

  char digits[20];  // without leading and trailing zeros; empty for 0
  int count = 0;
  int point = 0;  // the decimal point is before digits[point]
};

}  // namespace qorv
