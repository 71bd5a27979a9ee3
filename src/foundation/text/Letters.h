// Upper and lower case, white space and comparing without case, for UTF-8 text in Latin, Greek and Cyrillic letters.
// The same for every language and machine; one character never becomes two, so that lengths hold.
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

// Blanks, tabs and line ends, and the blanks of typesetting (U+00A0, U+2009, U+202F, U+3000 and others).
bool IsWhiteSpace(char32_t a_character);
bool IsWhiteSpace(std::string_view a_text);  // nothing else in it
// A part of the text; of one that was not given a name, a text of its own.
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
