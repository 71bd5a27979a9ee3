// All text is UTF-8. These helpers are for lengths, positions, sort orders and hashes that are defined in UTF-16 code
// units. Apart from the conversions, they do not copy the text. Invalid UTF-8 and unpaired surrogates count and convert
// as U+FFFD.
#pragma once

#include <compare>
#include <cstddef>
#include <string>
#include <string_view>

namespace qorv {

std::u16string ToUtf16(std::string_view a_text);
std::string ToUtf8(std::u16string_view a_text);

size_t Utf16Length(std::string_view a_text);
std::strong_ordering CompareUtf16(std::string_view a_left, std::string_view a_right);

// The part of a text from a position in UTF-16 code units. A position inside a surrogate pair moves back to its start,
// and positions after the end count as the end.
std::string_view Utf16Slice(std::string_view a_text, size_t a_start, size_t a_count = std::string_view::npos);

// Removes the first character from the text and returns it. The text must not be empty.
char32_t TakeCharacter(std::string_view& a_text);
void AppendCharacter(std::string& a_text, char32_t a_character);

// Iterates over the UTF-16 code units: for (char16_t unit : Utf16Units(text)).
class Utf16Units {
 public:
  explicit Utf16Units(std::string_view a_text) : m_text(a_text) {}

  class Iterator {
   public:
    explicit Iterator(std::string_view a_rest) : m_rest(a_rest) { Read(); }
    char16_t operator*() const { return m_unit; }
    Iterator& operator++() {
      if (m_second) {
        m_unit = m_second;
        m_second = 0;
      } else {
        Read();
      }
      return *this;
    }
    bool operator!=(std::nullptr_t) const { return !m_isAtEnd; }

   private:
    void Read();

    std::string_view m_rest;
    char16_t m_unit = 0;
    char16_t m_second = 0;  // the low surrogate of a pair; 0 if there is none
    bool m_isAtEnd = false;
  };

  Iterator begin() const { return Iterator(m_text); }
  std::nullptr_t end() const { return nullptr; }

 private:
  std::string_view m_text;
};

}  // namespace qorv
