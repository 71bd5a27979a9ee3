/*
 * Gathers text helpers that need nothing from each other, except that ToShortTimeString uses Split
 * and shortens texts of the form FormatTime gives with a_nice. Split and the line iterator walk
 * through the text once and hand out views into it, so the text, or the Lines object that owns it,
 * must outlive them. The others return new strings or a bool.
 */
#include "foundation/text/String_Extension.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "foundation/text/Letters.h"
#include "foundation/text/NumberFormat.h"
#include "foundation/text/Utf16.h"

namespace qorv {

std::optional<std::string> String_Extension::NullIfEmpty(std::string a_text) {
  return a_text.empty() ? std::nullopt : std::optional(std::move(a_text));
}

std::optional<std::string> String_Extension::NullIfWhitespace(std::string a_text) {
  return IsWhiteSpace(a_text) ? std::nullopt : std::optional(std::move(a_text));
}

bool String_Extension::Contains(std::string_view a_text, std::string_view a_part, bool a_ignoresCase) {
  if (a_text.empty()) return false;
  return a_ignoresCase ? ToLower(a_text).find(ToLower(a_part)) != std::string::npos
                       : a_text.find(a_part) != std::string_view::npos;
}

std::string String_Extension::ConvertNewLineCharacters(std::string_view a_text) {
  std::string result;
  // The step expression runs after the text before the marker is appended, and removes that text
  // together with the two characters of the marker.
  for (size_t end; (end = a_text.find("\\n")) != a_text.npos; a_text.remove_prefix(end + 2)) {
    result.append(a_text.substr(0, end)) += '\n';
  }
  return result.append(a_text);
}

std::vector<std::string_view> String_Extension::Split(std::string_view a_text,
                                                      std::initializer_list<std::string_view> a_separators,
                                                      SplitOptions a_options) {
  std::vector<std::string_view> parts;
  const auto add = [&](size_t a_start, size_t a_end) {
    if (a_end > a_start || a_options == SplitOptions::KeepEmpty)
      parts.push_back(a_text.substr(a_start, a_end - a_start));
  };
  size_t start = 0;
  for (size_t at = 0; at < a_text.size();) {
    const auto found = std::ranges::find_if(a_separators, [&](std::string_view a_separator) {
      // An empty separator would match everywhere with size 0, and the loop would never advance.
      return !a_separator.empty() && a_text.substr(at).starts_with(a_separator);
    });
    if (found == a_separators.end()) {
      ++at;
    } else {
      add(start, at);
      // Continues behind the separator, so matches do not overlap: "aaa" split by "aa" gives ""
      // and "a".
      start = at += found->size();
    }
  }
  // The part after the last separator. An empty text gives one empty part, or none with DropEmpty.
  add(start, a_text.size());
  return parts;
}

// An empty line is a view of length 0 with non-null data(), which tells it from the end. A final
// line end starts no further line: "a\n" has one line.
String_Extension::Lines::Iterator& String_Extension::Lines::Iterator::operator++() {
  if (m_rest.empty()) {
    m_line = {};
    return *this;
  }
  const size_t end = std::min(m_rest.find_first_of("\r\n"), m_rest.size());
  m_line = m_rest.substr(0, end);
  m_rest.remove_prefix(end);
  // "\r\n" is a single line end. The minimum covers a last line without one, where nothing is left
  // to remove.
  m_rest.remove_prefix(m_rest.starts_with("\r\n") ? 2 : std::min<size_t>(m_rest.size(), 1));
  return *this;
}

std::string String_Extension::AsHex(std::string_view a_text) {
  std::string result;
  for (const char16_t unit : Utf16Units(a_text)) {
    result += fmt::format("{:02x}{:02x}", unit & 0xff, unit >> 8);
  }
  return result;
}

std::string String_Extension::FormatTime(float a_seconds, bool a_nice) {
  // Rounded to milliseconds: 59.9996 s count as a minute.
  const double exact = std::round(double{a_seconds} * 1000) / 1000;
  // Has to be tested first: every comparison with NaN is false, so the range check below would let
  // it through to the cast. Infinity is caught by that check.
  if (std::isnan(exact)) throw std::invalid_argument("The duration is NaN.");
  if (std::abs(exact) > 9e11) throw std::overflow_error("The duration is too long.");
  const auto total = static_cast<int64_t>(exact);
  // 93784 s give 1 day, 26 % 24 = 2 hours, 1563 % 60 = 3 minutes and 4 seconds: "1d 02h" or
  // "1:02:03:04".
  const int64_t days = total / 86400, hours = total / 3600 % 24, minutes = total / 60 % 60, seconds = total % 60;
  const auto padded = [](int64_t a_number) { return fmt::format("{:0>2}", a_number); };
  if (a_nice) {
    if (days > 0) return fmt::format("{}d {}h", days, padded(hours));
    if (hours > 0) return fmt::format("{}h {}m", hours, padded(minutes));
    if (minutes > 0) return fmt::format("{}m {}s", minutes, padded(seconds));
    return fmt::format("{}s", seconds);
  }
  // Starts with the first part that is not zero, without its leading zero.
  const std::string text = padded(days) + ":" + padded(hours) + ":" + padded(minutes) + ":" + padded(seconds);
  // The parts start at 0, 3, 6 and 9 as long as the days have two digits, which holds wherever
  // they are skipped. 754 s give "00:00:12:34", cut at 6 to "12:34". Seconds alone are cut at 8 to
  // keep their colon.
  if (days > 0) return text.substr(days > 9 ? 0 : 1);
  if (hours > 0) return text.substr(hours > 9 ? 3 : 4);
  if (minutes > 0) return text.substr(minutes > 9 ? 6 : 7);
  return text.substr(8);
}

std::string String_Extension::ToShortTimeString(std::string_view a_text) {
  const std::vector<std::string_view> parts = Split(a_text, " ");
  // A single unit such as "9s" has nothing to remove.
  if (parts.size() < 2) return std::string(a_text);
  const std::string_view number = parts[1].substr(0, parts[1].find_first_not_of("0123456789"));
  if (number.empty()) throw FormatError("Not a duration: " + std::string(a_text));
  const bool isZero = number.find_first_not_of('0') == number.npos;
  return std::string(isZero ? parts[0] : a_text);
}

}  // namespace qorv
