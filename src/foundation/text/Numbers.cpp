/*
 * Converts integers, floating point numbers and bools to culture-free text and back, on top of
 * std::to_chars and std::from_chars, which ignore the locale. Integers go through IntegerText;
 * floats and doubles go through FloatingText, which takes rounded digits from SignificantDigits
 * and only has to place the point or exponent. The numeric TryParse overloads share two templates
 * that trim the text, set the result to 0 first and overwrite it only once the whole text has been
 * read.
 */
#include "foundation/text/Numbers.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "foundation/text/Letters.h"
#include "foundation/text/SignificantDigits.h"

namespace qorv {
namespace {

// 24 characters are enough: the longest 64-bit values take 20, including the sign. to_chars writes
// no terminator, so the string is built from the two pointers.
template <class T>
std::string IntegerText(T a_value) {
  char text[24];
  return {text, std::to_chars(text, text + sizeof text, a_value).ptr};
}

// a_most limits the digits and is also the largest point position written without an exponent.
// 1234.5 has the digits "12345" and point 4; 0.0001 has "1" and point -3, so three zeros follow
// "0.".
std::string FloatingText(double a_value, int a_most) {
  if (std::isnan(a_value)) return "NaN";
  if (std::isinf(a_value)) return a_value < 0 ? "-Infinity" : "Infinity";
  // Rounding the largest doubles to 15 digits would give a number that is too large to be parsed.
  constexpr double c_largestRounded = 1.797693134862315e308;
  if (std::abs(a_value) >= c_largestRounded) a_most = SignificantDigits::c_all;
  SignificantDigits digits(a_value, a_most);
  // Comes before the sign is written, so negative zero gives "0" too.
  if (digits.count == 0) return "0";

  std::string text = a_value < 0 ? "-" : "";
  std::string_view shown = digits.Text();
  size_t zeros = static_cast<size_t>(std::abs(digits.point));
  // As a float, 1234567 has point 7 and stays plain, while 10000000 has point 8 and becomes
  // "1E+07".
  if (digits.point < -3 || digits.point > a_most) {
    text += shown[0];
    if (shown.size() > 1) text.append(".").append(shown.substr(1));
    int exponent = digits.point - 1;
    text += exponent < 0 ? "E-" : "E+";
    if (std::abs(exponent) < 10) text += '0';
    return text + IntegerText(std::abs(exponent));
  }
  if (digits.point <= 0) return text.append("0.").append(zeros, '0').append(shown);
  // A whole number whose trailing zeros were stripped: 1200 has the digits "12" and point 4, so
  // two zeros are put back.
  if (digits.count <= digits.point) return text.append(shown).append(zeros - shown.size(), '0');
  return text.append(shown.substr(0, zeros)).append(".").append(shown.substr(zeros));
}

template <class T>
bool ParseInteger(std::string_view a_text, T& a_value, int a_base = 10) {
  a_value = 0;
  a_text = Trim(a_text);
  // from_chars rejects a leading plus, so it is removed here, but not from "+-5", which must fail.
  // In base 16 it stays and makes the parse fail.
  if (a_base == 10 && a_text.starts_with('+') && !a_text.starts_with("+-")) a_text.remove_prefix(1);
  T value = 0;
  auto read = std::from_chars(a_text.data(), a_text.data() + a_text.size(), value, a_base);
  if (read.ec != std::errc() || read.ptr != a_text.data() + a_text.size()) return false;
  a_value = value;
  return true;
}

template <class T>
bool ParseFloating(std::string_view a_text, T& a_value) {
  a_value = 0;
  a_text = Trim(a_text);
  std::string ungrouped;
  // Commas are dropped wherever they stand. ungrouped is declared outside this block because
  // a_text views it until the end.
  if (a_text.find(',') != std::string_view::npos) {
    std::remove_copy(a_text.begin(), a_text.end(), std::back_inserter(ungrouped), ',');
    a_text = ungrouped;
  }
  if (a_text.starts_with('+') && !a_text.starts_with("+-")) a_text.remove_prefix(1);
  // std::from_chars accepts more words than these.
  bool isWord = a_text.find_first_of(".0123456789") != (a_text.starts_with('-') ? 1 : 0);
  // An empty text counts as a word here and is rejected.
  if (isWord && a_text != "NaN" && a_text != "Infinity" && a_text != "-Infinity") return false;
  T value = 0;
  auto read = std::from_chars(a_text.data(), a_text.data() + a_text.size(), value);
  // read.ptr is behind the number even if that is out of range. "1e-400" then returns true with
  // a_value still 0, and "1e400" returns false.
  if (read.ptr != a_text.data() + a_text.size()) return false;
  // True if it is too close to 0.
  if (read.ec == std::errc::result_out_of_range) return a_text.find('-', 1) != std::string_view::npos;
  if (read.ec != std::errc()) return false;
  a_value = value;
  return true;
}

}  // namespace

std::string ToText(int32_t a_value) {
  return IntegerText(a_value);
}
std::string ToText(uint32_t a_value) {
  return IntegerText(a_value);
}
std::string ToText(int64_t a_value) {
  return IntegerText(a_value);
}
std::string ToText(uint64_t a_value) {
  return IntegerText(a_value);
}
std::string ToText(float a_value) {
  // Rounding to 7 digits hides what widening to double reveals: 0.1f is about 0.100000001 but
  // gives "0.1".
  return FloatingText(a_value, SignificantDigits::c_ofFloat);
}
std::string ToText(double a_value) {
  return FloatingText(a_value, SignificantDigits::c_ofDouble);
}
std::string ToText(bool a_value) {
  return a_value ? "True" : "False";
}

bool TryParse(std::string_view a_text, int64_t& a_value) {
  return ParseInteger(a_text, a_value);
}
bool TryParse(std::string_view a_text, uint64_t& a_value) {
  return ParseInteger(a_text, a_value);
}
bool TryParse(std::string_view a_text, float& a_value) {
  return ParseFloating(a_text, a_value);
}
bool TryParse(std::string_view a_text, double& a_value) {
  return ParseFloating(a_text, a_value);
}

bool TryParse(std::string_view a_text, bool& a_value) {
  std::string word = ToLower(Trim(a_text));
  a_value = word == "true";
  return a_value || word == "false";
}

bool TryParseHex(std::string_view a_text, uint32_t& a_value) {
  return ParseInteger(a_text, a_value, 16);
}

}  // namespace qorv
