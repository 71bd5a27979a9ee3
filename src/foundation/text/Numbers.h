// Converts numbers to plain text and back, independently of language and machine: for everything stored, sent, logged
// or authored. Use NumberFormat.h with a Culture for numbers that players see.
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

namespace qorv {

std::string ToText(int32_t a_value);
std::string ToText(uint32_t a_value);
std::string ToText(int64_t a_value);
std::string ToText(uint64_t a_value);
// Writes 7 or 15 significant digits without trailing zeros. Uses an exponent for numbers below 0.0001, and for those
// with more than 7 or 15 digits before the decimal point ("1E-05", "1E+07").
std::string ToText(float a_value);
std::string ToText(double a_value);
std::string ToText(bool a_value);  // "True", "False"
std::string ToText(const void*) = delete;

// White space around the number is ignored. If the text is not a number of that type, or out of range, returns false
// and sets a_value to 0.
bool TryParse(std::string_view a_text, int64_t& a_value);
bool TryParse(std::string_view a_text, uint64_t& a_value);
// Also accept group separators ("1,234.5"), exponents, "NaN" and "Infinity".
bool TryParse(std::string_view a_text, float& a_value);
bool TryParse(std::string_view a_text, double& a_value);
bool TryParse(std::string_view a_text, bool& a_value);  // "true" or "false", in any case

template <std::integral T>
  requires(sizeof(T) < sizeof(int64_t) && !std::same_as<T, bool>)
bool TryParse(std::string_view a_text, T& a_value) {
  int64_t value;
  bool isRead = TryParse(a_text, value) && std::in_range<T>(value);
  a_value = isRead ? static_cast<T>(value) : T{};
  return isRead;
}

// Accepts only hexadecimal digits, without a sign or "0x".
bool TryParseHex(std::string_view a_text, uint32_t& a_value);

}  // namespace qorv
