// Numbers as plain text and back, the same on every machine: what is stored, sent, logged or authored. Numbers that
// players read go through NumberFormat.h and a Culture.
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
// 7 or 15 significant digits without zeros at the end; with an exponent below 0.0001 and where the digits do not reach
// the point ("1E-05", "1E+07").
std::string ToText(float a_value);
std::string ToText(double a_value);
std::string ToText(bool a_value);  // "True", "False"
std::string ToText(const void*) = delete;

// Blanks may stand around the number. A text that is no number of the type, or out of its range, gives false and 0.
bool TryParse(std::string_view a_text, int64_t& a_value);
bool TryParse(std::string_view a_text, uint64_t& a_value);
// Also group signs ("1,234.5"), an exponent, "NaN", "Infinity".
bool TryParse(std::string_view a_text, float& a_value);
bool TryParse(std::string_view a_text, double& a_value);
bool TryParse(std::string_view a_text, bool& a_value);  // the two words, in any letter case

template <std::integral T>
requires(sizeof(T) < sizeof(int64_t) && !std::same_as<T, bool>) bool TryParse(std::string_view a_text, T& a_value) {
  int64_t value;
  bool isRead = TryParse(a_text, value) && std::in_range<T>(value);
  a_value = isRead ? static_cast<T>(value) : T{};
  return isRead;
}

// Hexadecimal digits alone: no sign, no "0x".
bool TryParseHex(std::string_view a_text, uint32_t& a_value);

}  // namespace qorv
