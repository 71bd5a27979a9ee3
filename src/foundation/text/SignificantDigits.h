// The first digits of a float or double, rounded to what the type is good for. Plain text, formats and decimals all
// begin with them.
#pragma once

#include <string_view>

namespace qorv {

struct SignificantDigits {
  static constexpr int c_ofFloat = 7;
  static constexpr int c_ofDouble = 15;
  static constexpr int c_all = 17;

  // a_value is finite; its sign is left out. a_most is one of those above.
  SignificantDigits(double a_value, int a_most);

  std::string_view Text() const { return {digits, static_cast<size_t>(count)}; }

  char digits[20];  // without zeros at either end; none for 0
  int count = 0;
  int point = 0;  // the decimal point stands before digits[point]
};

}  // namespace qorv
