// Upper and lower case, white space and case-insensitive comparison for UTF-8 text in Latin, Greek and Cyrillic
// letters. The results do not depend on language or machine. One character always maps to one character.
#pragma once

#include <concepts>
#include <string>
#include <string_view>

namespace qorv {

char32_t ToUpper(char32_t a_character);
char32_t ToLower(char32_t a_character);
std::string ToUpper(std::string_view a_text);
std::string ToLower(std::string_view a_text);

bool EqualsIgnoreCase(std::string_view a_left, std::string_view a_right);

// Spaces, tabs and line ends, including Unicode spaces (U+00A0, U+2009, U+202F, U+3000 and others).
bool IsWhiteSpace(char32_t a_character);
bool IsWhiteSpace(std::string_view a_text);  // true for empty text, too
// Return a part of the given text. The overloads for temporary strings return a copy.
std::string_view Trim(std::string_view a_text);
std::string_view TrimStart(std::string_view a_text);
std::string_view TrimEnd(std::string_view a_text);
template <std::same_as<std::string> Text>
std::string Trim(Text&& a_text) {
  return std::string(Trim(std::string_view(a_text)));
}
template <std::same_as<std::string> Text>
std::string TrimStart(Text&& a_text) {
  return std::string(TrimStart(std::string_view(a_text)));
}
template <std::same_as<std::string> Text>
std::string TrimEnd(Text&& a_text) {
  return std::string(TrimEnd(std::string_view(a_text)));
}

}  // namespace qorv
