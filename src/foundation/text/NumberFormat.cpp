/*
 * Formats numbers by first turning them into a string of decimal digits with a point position, so
 * that rounding and layout are the same for integers, floating-point values and Decimal. Each
 * FormatNumber overload handles an empty format itself or through a helper, and integers branch
 * off to HexText for "x". The rest goes to DigitsText, which picks a fixed layout for "F" and "N"
 * and otherwise reads the format as a pattern. Both layouts round a copy of the digits before
 * AppendDigits writes them.
 */
#include "foundation/text/NumberFormat.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "foundation/text/Decimal.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/SignificantDigits.h"

namespace qorv {
namespace {

[[noreturn]] void ThrowBadFormat(std::string_view a_format) {
  throw FormatError("Not a number format: \"" + std::string(a_format) + "\".");
}

// The digits of a number without leading and trailing zeros. The decimal point is before digits[point].
struct Digits {
  // The point may lie outside the stored digits: 0.05 is "5" with point -1, and 500 is "5" with
  // point 3.
  char digits[32];  // a Decimal has up to 29
  int count = 0;
  int point = 0;
  bool isNegative = false;

  // a_text has digits and at most one decimal point.
  Digits(std::string_view a_text, int a_exponent, bool a_isNegative) : isNegative(a_isNegative) {
    // Text without a decimal point is treated as if the point came after its last character. Each
    // leading zero skipped below then moves it one to the left.
    point = static_cast<int>(std::min(a_text.find('.'), a_text.size())) + a_exponent;
    for (char character : a_text) {
      if (character == '.') continue;
      if (count > 0 || character != '0')
        digits[count++] = character;
      else
        --point;
    }
    Strip();
  }

  void Strip() {
    while (count > 0 && digits[count - 1] == '0') --count;
    // Zero has one form, no digits and point 0, so that no stray whole digits are written for it.
    if (count == 0) point = 0;
  }

  // Rounds halves away from zero, as only the magnitude is stored; Decimal::Round differs. For
  // 9.96 to one place, "996" with point 1 keeps two digits. The 6 rounds up, both nines drop out,
  // and a single "1" with point 2 remains: 10.
  void Round(int a_places) {
    int kept = point + a_places;
    if (kept >= count) return;
    // If kept is negative, the first digit is more than one place below the last one kept, so the
    // number becomes zero: 0.05 to no places has kept -1.
    bool isUp = kept >= 0 && digits[kept] >= '5';
    count = std::max(kept, 0);
    if (isUp) {
      while (count > 0 && digits[count - 1] == '9') --count;
      if (count > 0) {
        ++digits[count - 1];
      } else {
        digits[count++] = '1';
        ++point;
      }
    }
    Strip();
  }

  bool IsZero() const { return count == 0; }
  // Positions outside the stored digits read as zeros, so callers can ask for more places than the
  // buffer holds.
  char At(int a_place) const { return a_place >= 0 && a_place < count ? digits[a_place] : '0'; }
};

Digits DigitsOf(uint64_t a_value, bool a_isNegative = false) {
  char text[24];
  char* end = std::to_chars(text, text + sizeof text, a_value).ptr;
  return {{text, end}, 0, a_isNegative};
}

Digits DigitsOf(int64_t a_value) {
  // Negated as unsigned, because the smallest int64_t has no positive counterpart.
  uint64_t magnitude = static_cast<uint64_t>(a_value);
  return DigitsOf(a_value < 0 ? 0 - magnitude : magnitude, a_value < 0);
}

// Expects a finite value; FloatingText deals with the others first. The Digits constructor adds
// the length of the text to the exponent, so the count is taken off here.
Digits DigitsOf(double a_value, int a_most) {
  SignificantDigits digits(a_value, a_most);
  return {digits.Text(), digits.point - digits.count, a_value < 0};
}

// Writes digits that have been rounded, with at least a_leastWhole digits before the decimal point, and a_leastPlaces
// to a_mostPlaces digits after it.
void AppendDigits(std::string& a_text, const Digits& a_digits, int a_leastWhole, int a_leastPlaces, int a_mostPlaces,
                  bool a_isGrouped, const Culture& a_culture) {
  // left counts the whole digits still to write, so a group sign follows a digit when a full
  // number of groups remains after it: 1234567 in groups of 3 breaks after 1 and 4.
  int whole = std::max(a_digits.point, a_leastWhole);
  for (int left = whole; left > 0; --left) {
    a_text += a_digits.At(a_digits.point - left);
    if (a_isGrouped && left > 1 && (left - 1) % a_culture.groupSize == 0) a_text += a_culture.groupSign;
  }
  int places = std::clamp(a_digits.count - a_digits.point, a_leastPlaces, a_mostPlaces);
  if (places == 0) return;
  a_text += a_culture.decimalSign;
  for (int i = 0; i < places; ++i) a_text += a_digits.At(a_digits.point + i);
}

std::string FixedText(Digits a_digits, int a_places, bool a_isGrouped, const Culture& a_culture) {
  // Comes before the sign is chosen, so that -0.004 with two places gives "0.00" without a minus
  // sign.
  a_digits.Round(a_places);
  std::string text;
  if (!a_digits.isNegative || a_digits.IsZero()) {
    AppendDigits(text, a_digits, 1, a_places, a_places, a_isGrouped, a_culture);
    return text;
  }
  // The culture's pattern places the sign: "n" stands for the digits, and other characters are
  // copied.
  for (char character : a_culture.negativePattern) {
    if (character == 'n')
      AppendDigits(text, a_digits, 1, a_places, a_places, a_isGrouped, a_culture);
    else
      text += character;
  }
  return text;
}

// One of the sections of a pattern (positive;negative;zero): text, placeholders, text.
struct Section {
  std::string_view before, after;
  int leastWhole = 0, leastPlaces = 0, mostPlaces = 0;
  bool isGrouped = false, isPercent = false;

  explicit Section(std::string_view a_pattern) {
    // Only the first run of these characters is the number; what surrounds it is copied as text.
    // "#,##0.0#" gives at least one whole digit, one to two places, and grouping.
    constexpr std::string_view c_body = "0#.,";
    size_t start = std::min(a_pattern.find_first_of(c_body), a_pattern.size());
    size_t end = std::min(a_pattern.find_first_not_of(c_body, start), a_pattern.size());
    before = a_pattern.substr(0, start);
    after = a_pattern.substr(end);
    isPercent = a_pattern.find('%') != std::string_view::npos;
    std::string_view body = a_pattern.substr(start, end - start);
    std::string_view whole = body.substr(0, body.find('.'));
    std::string_view places = whole.size() < body.size() ? body.substr(whole.size() + 1) : "";
    isGrouped = whole.find(',') != std::string_view::npos;
    size_t zero = std::min(whole.find('0'), whole.size());
    // Counts from the first "0" to the end without commas, so "0,000" asks for at least four
    // digits.
    leastWhole = static_cast<int>(whole.size() - zero - std::count(whole.begin() + zero, whole.end(), ','));
    mostPlaces = static_cast<int>(places.size());
    // Without a "0", find_last_of returns npos, and adding 1 wraps it to 0.
    leastPlaces = static_cast<int>(places.find_last_of('0') + 1);
  }
};

std::string PatternText(const Digits& a_digits, std::string_view a_pattern, const Culture& a_culture) {
  std::string_view parts[3];
  int count = 0;
  for (std::string_view rest = a_pattern; count < 3; ++count) {
    size_t end = std::min(rest.find(';'), rest.size());
    parts[count] = rest.substr(0, end);
    if (end == rest.size()) break;
    rest.remove_prefix(end + 1);
  }
  auto round = [&](const Section& a_section) {
    Digits digits = a_digits;
    // Multiplies by 100 before rounding, so 0.125 with "0%" keeps the 12.5 until then and gives
    // "13%". Zero is left out, as moving its point would write "00".
    if (a_section.isPercent && !digits.IsZero()) digits.point += 2;
    digits.Round(a_section.mostPlaces);
    return digits;
  };

  // A negative section brings its own sign: -5 with "0;(0)" gives "(5)". Without one, the first
  // section is used after a minus sign.
  bool hasOwnNegative = a_digits.isNegative && !parts[1].empty();
  Section section(parts[hasOwnNegative ? 1 : 0]);
  Digits digits = round(section);
  if (digits.IsZero()) {  // includes numbers that round to zero
    // The new section may have other places, so the original digits are rounded again. -0.4 with
    // "0;(0)" comes out as "0", without parentheses.
    section = Section(parts[parts[2].empty() ? 0 : 2]);
    digits = round(section);
    digits.isNegative = false;
  }
  std::string text = digits.isNegative && !hasOwnNegative ? "-" : "";
  text += section.before;
  AppendDigits(text, digits, section.leastWhole, section.leastPlaces, section.mostPlaces, section.isGrouped, a_culture);
  text += section.after;
  return text;
}

// Returns the number after a format letter, such as 2 in "N2", or -1 without one.
int ReadCount(std::string_view a_format) {
  if (a_format.size() == 1) return -1;
  int count = 0;
  auto read = std::from_chars(a_format.data() + 1, a_format.data() + a_format.size(), count);
  // from_chars stops at the first character that is not a digit, so the end is checked to refuse
  // "N2x". It accepts a minus sign, hence the check for negative counts.
  if (read.ec != std::errc() || read.ptr != a_format.data() + a_format.size() || count < 0 || count > 99)
    ThrowBadFormat(a_format);
  return count;
}

std::string DigitsText(const Digits& a_digits, std::string_view a_format, const Culture& a_culture) {
  switch (a_format[0]) {
    case 'F':
    case 'f':
    case 'N':
    case 'n': {
      int places = ReadCount(a_format);
      // Setting bit 0x20 turns "N" into "n".
      bool isGrouped = (a_format[0] | 0x20) == 'n';
      return FixedText(a_digits, places < 0 ? 2 : places, isGrouped, a_culture);
    }
    default:
      if (a_format.find_first_of("0#") == std::string_view::npos) ThrowBadFormat(a_format);
      return PatternText(a_digits, a_format, a_culture);
  }
}

std::string HexText(uint64_t a_value, std::string_view a_format) {
  char text[16];
  char* end = std::to_chars(text, text + sizeof text, a_value, 16).ptr;
  if (a_format[0] == 'X')
    std::transform(text, end, text, [](char c) { return c >= 'a' ? static_cast<char>(c - 32) : c; });
  std::string digits(text, end);
  // The count is a minimum, so 10 with "x2" gives "0a", but 300 keeps all of "12c".
  size_t least = static_cast<size_t>(std::max(ReadCount(a_format), 0));
  return digits.size() < least ? std::string(least - digits.size(), '0') + digits : digits;
}

// a_bits is the binary form of the number: "x" shows the two's complement of negative numbers.
template <class T>
std::string IntegerText(T a_value, uint64_t a_bits, std::string_view a_format, const Culture& a_culture) {
  if (a_format.empty()) return ToText(a_value);
  if (a_format[0] == 'x' || a_format[0] == 'X') return HexText(a_bits, a_format);
  return DigitsText(DigitsOf(a_value), a_format, a_culture);
}

std::string WithDecimalSign(std::string a_text, const Culture& a_culture) {
  size_t point = a_text.find('.');
  if (point != std::string::npos) a_text.replace(point, 1, a_culture.decimalSign);
  return a_text;
}

template <class T>
std::string FloatingText(T a_value, int a_most, std::string_view a_format, const Culture& a_culture) {
  // Infinities and NaN have no digits to arrange, so their format is ignored.
  if (a_format.empty() || !std::isfinite(a_value)) return WithDecimalSign(ToText(a_value), a_culture);
  return DigitsText(DigitsOf(a_value, a_most), a_format, a_culture);
}

}  // namespace

std::string FormatNumber(int32_t a_value, std::string_view a_format, const Culture& a_culture) {
  // The cast to uint32_t keeps negative numbers at eight hexadecimal digits; widening them
  // directly would give 16.
  return IntegerText(int64_t{a_value}, static_cast<uint32_t>(a_value), a_format, a_culture);
}
std::string FormatNumber(uint32_t a_value, std::string_view a_format, const Culture& a_culture) {
  return IntegerText(int64_t{a_value}, a_value, a_format, a_culture);
}
std::string FormatNumber(int64_t a_value, std::string_view a_format, const Culture& a_culture) {
  return IntegerText(a_value, static_cast<uint64_t>(a_value), a_format, a_culture);
}
std::string FormatNumber(uint64_t a_value, std::string_view a_format, const Culture& a_culture) {
  return IntegerText(a_value, a_value, a_format, a_culture);
}
std::string FormatNumber(float a_value, std::string_view a_format, const Culture& a_culture) {
  return FloatingText(a_value, SignificantDigits::c_ofFloat, a_format, a_culture);
}
std::string FormatNumber(double a_value, std::string_view a_format, const Culture& a_culture) {
  return FloatingText(a_value, SignificantDigits::c_ofDouble, a_format, a_culture);
}
std::string FormatNumber(const Decimal& a_value, std::string_view a_format, const Culture& a_culture) {
  std::string text = a_value.ToText();
  if (a_format.empty()) return WithDecimalSign(std::move(text), a_culture);
  // IsNegative counts as 0 or 1 here and skips the minus sign, because Digits takes only digits
  // and a point.
  return DigitsText({std::string_view(text).substr(a_value.IsNegative()), 0, a_value.IsNegative()}, a_format,
                    a_culture);
}

}  // namespace qorv
