// Small operations on texts that the whole client shares: tests, cutting into parts and lines, and lengths of time as
// players read them. An absent text is an empty one.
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
  static std::optional<std::string> NullIfWhitespace(std::string a_text);  // not trimmed otherwise

  // Every text that is not empty contains the empty one.
  static bool Contains(std::string_view a_text, std::string_view a_part, bool a_ignoresCase = false);
  // Authored texts write a line end as "\n", in two characters.
  static std::string ConvertNewLineCharacters(std::string_view a_text);

  // The parts lie inside the text; those of one that was not given a name are texts of their own. Where several
  // separators fit, the first of the list counts.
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

  // The lines of a text without their ends (\n, \r or both), found while they are walked.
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
      std::string_view m_line;  // without data at the end
    };
    Iterator begin() const { return Iterator(m_text); }
    std::nullptr_t end() const { return nullptr; }

   private:
    std::string m_text;
  };
  static Lines SplitToLines(std::string a_text) { return Lines(std::move(a_text)); }

  // The bytes of the 16-bit units, the lower one first: "abc" is "610062006300".
  static std::string AsHex(std::string_view a_text);

  // Nice: the two largest parts, "2d 05h", "3h 07m", "4m 09s" or "9s". Plain: "1:00:00:00", "5:04:03", "12:34", ":07".
  static std::string FormatTime(float a_seconds, bool a_nice);
  // Leaves out the second part of a nice time where it is zero: "3h 00m" becomes "3h". Throws FormatError where that
  // part does not begin with a number.
  static std::string ToShortTimeString(std::string_view a_text);
};

}  // namespace qorv
