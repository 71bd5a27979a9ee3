/*
 * Copies a format text into the result and swaps each placeholder for its argument on the way.
 * FillList searches for braces, Place reads what stands between them, and the argument with that
 * number appends its text in the way its kind needs. Pad then widens only what was just appended,
 * so it has to run after AppendTo and needs the length from before it. A placeholder that can't be
 * read, or that has no argument, ends the call with a FormatError.
 */
#include "foundation/text/Fill.h"

#include <charconv>

#include "foundation/text/Utf16.h"

namespace qorv {
namespace {

[[noreturn]] void ThrowBadPlace(std::string_view a_format) {
  throw FormatError("A placeholder has no argument or no closing brace: \"" + std::string(a_format) + "\".");
}

template <class T>
void AppendInteger(std::string& a_text, T a_value) {
  // Enough for 64-bit values, which take at most 20 characters including a minus sign.
  char digits[24];
  a_text.append(digits, std::to_chars(digits, digits + sizeof digits, a_value).ptr);
}

// The text between the braces: number[,width][:format].
struct Place {
  size_t argument = 0;
  int width = 0;
  std::string_view format;

  // Succeeds only if the whole text is used up, so "0,5x" fails. The argument number is unsigned
  // and can't have a minus sign, but the width can.
  bool Read(std::string_view a_text) {
    const char* end = a_text.data() + a_text.size();
    auto number = std::from_chars(a_text.data(), end, argument);
    if (number.ec != std::errc()) return false;
    const char* rest = SkipBlanks(number.ptr, end);
    if (rest != end && *rest == ',') {
      auto read = std::from_chars(SkipBlanks(rest + 1, end), end, width);
      if (read.ec != std::errc()) return false;
      rest = SkipBlanks(read.ptr, end);
    }
    if (rest != end && *rest == ':') {
      format = {rest + 1, end};
      rest = end;
    }
    return rest == end;
  }

  static const char* SkipBlanks(const char* a_start, const char* a_end) {
    while (a_start != a_end && *a_start == ' ') ++a_start;
    return a_start;
  }
};

void Pad(std::string& a_text, size_t a_start, int a_width) {
  if (a_width == 0) return;
  // Negated in 64 bits because the smallest int has no positive counterpart in 32 bits.
  size_t wanted = static_cast<size_t>(a_width < 0 ? -static_cast<int64_t>(a_width) : a_width);
  // Widths count UTF-16 units, not bytes, so "é" with width 3 gets two spaces.
  size_t length = Utf16Length(std::string_view(a_text).substr(a_start));
  if (length < wanted) a_text.insert(a_width < 0 ? a_text.size() : a_start, wanted - length, ' ');
}

}  // namespace

void FillArgument::AppendTo(std::string& a_text, std::string_view a_format, const Culture& a_culture) const {
  switch (m_kind) {
    case Kind::Text:
      a_text += m_text;
      break;
    case Kind::Int:
      // With a format, the value goes back to 32 bits first, so that -1 with "x" gives ffffffff
      // and not 16 digits.
      if (a_format.empty())
        AppendInteger(a_text, m_long);
      else
        a_text += FormatNumber(static_cast<int32_t>(m_long), a_format, a_culture);
      break;
    case Kind::UInt:
      if (a_format.empty())
        AppendInteger(a_text, m_ulong);
      else
        a_text += FormatNumber(static_cast<uint32_t>(m_ulong), a_format, a_culture);
      break;
    case Kind::Long:
      a_text += FormatNumber(m_long, a_format, a_culture);
      break;
    case Kind::ULong:
      a_text += FormatNumber(m_ulong, a_format, a_culture);
      break;
    case Kind::Float:
      a_text += FormatNumber(m_float, a_format, a_culture);
      break;
    case Kind::Double:
      a_text += FormatNumber(m_double, a_format, a_culture);
      break;
    case Kind::Other:
      a_text += m_other.write(m_other.value, a_format, a_culture);
      break;
  }
}

std::string FillList(const Culture& a_culture, std::string_view a_format, std::span<const FillArgument> a_arguments) {
  std::string text;
  text.reserve(a_format.size() + 16 * a_arguments.size());
  for (std::string_view rest = a_format; !rest.empty();) {
    size_t brace = std::min(rest.find_first_of("{}"), rest.size());
    text += rest.substr(0, brace);
    rest.remove_prefix(brace);
    if (rest.empty()) break;
    if (rest.size() > 1 && rest[1] == rest[0]) {
      text += rest[0];
      rest.remove_prefix(2);
      continue;
    }
    // This is 0 if the text starts with a single closing brace, which the check below refuses.
    size_t end = rest.find('}');
    Place place;
    if (end == 0 || end == std::string_view::npos || !place.Read(rest.substr(1, end - 1)) ||
        place.argument >= a_arguments.size())
      ThrowBadPlace(a_format);
    size_t start = text.size();
    a_arguments[place.argument].AppendTo(text, place.format, a_culture);
    Pad(text, start, place.width);
    rest.remove_prefix(end + 1);
  }
  return text;
}

}  // namespace qorv
