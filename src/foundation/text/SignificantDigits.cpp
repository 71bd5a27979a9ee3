#include "foundation/text/SignificantDigits.h"

#include <charconv>
#include <cmath>

namespace qorv {

SignificantDigits::SignificantDigits(double a_value, int a_most) {
  char text[40];
  const char* end = nullptr;
  a_value = std::abs(a_value);
  if (a_most == c_ofDouble) {
    // The shortest text is faster to produce, and gives the same result if it has at most 15 digits.
    end = std::to_chars(text, text + sizeof text, a_value, std::chars_format::scientific).ptr;
    if (std::string_view(text, end).find('e') > c_ofDouble + 1) end = nullptr;
  }
  if (!end) end = std::to_chars(text, text + sizeof text, a_value, std::chars_format::scientific, a_most - 1).ptr;

  const char* place = text;
  for (; *place != 'e'; ++place)
    if (*place != '.') digits[count++] = *place;
  while (count > 0 && digits[count - 1] == '0') --count;
  ++place;
  std::from_chars(place + (*place == '+'), end, point);
  if (count > 0) ++point;
}

}  // namespace qorv
