// String helpers: tests, splitting into parts and lines, and durations as players read them.
#pragma once

#include <concepts>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qorv {

enum class SplitOptions { KeepEmpty, DropEmpty };

class String_Extension {
 public:
  static bool IsNullOrEmpty(std::string_view a_text) { return a_text.empty(); }
  static std::optional<std::string> NullIfEmpty(std::string a_text);
  static std::optional<std::string> NullIfWhitespace(std::string a_text);  // returns other texts unchanged

  // Returns false if a_text is empty. Any other text contains the empty text.
  static bool Contains(std::string_view a_text, std::string_view a_part, bool a_ignoresCase = false);
  // Replaces "\n" in authored texts, written as two characters, by a line feed.
  static std::string ConvertNewLineCharacters(std::string_view a_text);

  // The parts are views into the text; the overloads for temporary strings return copies. If several separators match
  // at the same position, the first one in the list is used.
  static std::vector<std::string_view> Split(std::string_view a_text,
                                             std::initializer_list<std::string_view> a_separators,
                                             SplitOptions a_options = SplitOptions::KeepEmpty);
  static std::vector<std::string_view> Split(std::string_view a_text, std::string_view a_separator,
                                             SplitOptions a_options = SplitOptions::KeepEmpty) {
    return Split(a_text, {a_separator}, a_options);
  }
  template <std::same_as<std::string> Text>
  static std::vector<std::string> Split(Text&& a_text, std::initializer_list<std::string_view> a_separators,
                                        SplitOptions a_options = SplitOptions::KeepEmpty) {
    const std::vector<std::string_view> parts = Split(std::string_view(a_text), a_separators, a_options);
    return {parts.begin(), parts.end()};
  }
  template <std::same_as<std::string> Text>
  static std::vector<std::string> Split(Text&& a_text, std::string_view a_separator,
                                        SplitOptions a_options = SplitOptions::KeepEmpty) {
    return Split(std::move(a_text), {a_separator}, a_options);
  }

  // The lines of a text without their line ends (\n, \r or both). They are found during the iteration.
  class Lines {
   public:
    explicit Lines(std::string a_text) : m_text(std::move(a_text)) {}

    class Iterator {
     public:
      explicit Iterator(std::string_view a_rest) : m_rest(a_rest) { ++*this; }
      std::string_view operator*() const { return m_line; }
      Iterator& operator++();
      bool operator!=(std::nullptr_t) const { return m_line.data() != nullptr; }

     private:
      std::string_view m_rest;
      std::string_view m_line;  // data() is null at the end
    };
    Iterator begin() const { return Iterator(m_text); }
    std::nullptr_t end() const { return nullptr; }

   private:
    std::string m_text;
  };
  static Lines SplitToLines(std::string a_text) { return Lines(std::move(a_text)); }

  // The bytes of the text in UTF-16LE, in hexadecimal: "abc" becomes "610062006300".
  static std::string AsHex(std::string_view a_text);

  // Formats a duration. With a_nice, the two largest units: "2d 05h", "3h 07m", "4m 09s" or "9s". Otherwise
  // "1:00:00:00", "5:04:03", "12:34" or ":07".
  static std::string FormatTime(float a_seconds, bool a_nice);
  // Removes the second part of a duration if it is zero: "3h 00m" becomes "3h". Throws FormatError if that part does
  // not begin with a digit.
  static std::string ToShortTimeString(std::string_view a_text);
};

}  // namespace qorv
