/*
 * Converts between UTF-8 and UTF-16, and measures, compares and slices UTF-8 text in UTF-16 units.
 * All reading of UTF-8 ends in TakeCharacter, which consumes at least one byte and turns malformed
 * input into U+FFFD; so the loops end, and lengths, slices and conversions agree on bad text too.
 * ToUtf8 writes through AppendCharacter, which replaces what UTF-8 cannot express.
 */
#include "foundation/text/Utf16.h"

namespace qorv {
namespace {

constexpr char32_t c_replacement = 0xFFFD;

bool IsHigh(char32_t a_unit) {
  return a_unit >= 0xD800 && a_unit < 0xDC00;
}
bool IsLow(char32_t a_unit) {
  return a_unit >= 0xDC00 && a_unit < 0xE000;
}

}  // namespace

// a_text must not be empty, as its first byte is read unchecked.
char32_t TakeCharacter(std::string_view& a_text) {
  auto byte = [&](size_t a_index) { return static_cast<unsigned char>(a_text[a_index]); };
  char32_t first = byte(0);
  if (first < 0x80) {
    a_text.remove_prefix(1);
    return first;
  }
  // Length 1 marks bytes that cannot start a character: continuation bytes, 0xC0 and 0xC1
  // (overlong forms only), and 0xF5 upwards.
  size_t length = first >= 0xC2 && first < 0xE0   ? 2
                  : first >= 0xE0 && first < 0xF0 ? 3
                  : first >= 0xF0 && first < 0xF5 ? 4
                                                  : 1;
  char32_t character = first & (0x7F >> length);
  size_t good = 1;
  // Stops at the first byte that does not fit and leaves it for the next call: E2 82 41 gives
  // U+FFFD, then "A".
  for (; good < length && good < a_text.size() && (byte(good) & 0xC0) == 0x80; ++good) {
    // After the second byte, next still lacks 6 bits of a three-byte form or 12 of a four-byte
    // form. Hence the limits below: 0x360 is 0xD800 >> 6, and 0x110 is 0x110000 >> 12.
    char32_t next = character << 6 | (byte(good) & 0x3F);
    // The second byte shows whether this is an overlong form, a surrogate, or a value above U+10FFFF.
    if (good == 1 && ((length == 3 && (next < 0x20 || (next >= 0x360 && next < 0x380))) ||
                      (length == 4 && (next < 0x10 || next >= 0x110))))
      break;
    character = next;
  }
  a_text.remove_prefix(good);
  return length > 1 && good == length ? character : c_replacement;
}

// The lead byte holds the top bits and each tail byte six more: U+20AC becomes E2 82 AC.
void AppendCharacter(std::string& a_text, char32_t a_character) {
  if (a_character > 0x10FFFF || IsHigh(a_character) || IsLow(a_character)) a_character = c_replacement;
  auto tail = [&](int a_shift) { a_text += static_cast<char>(0x80 | (a_character >> a_shift & 0x3F)); };
  if (a_character < 0x80) {
    a_text += static_cast<char>(a_character);
  } else if (a_character < 0x800) {
    a_text += static_cast<char>(0xC0 | a_character >> 6);
    tail(0);
  } else if (a_character < 0x10000) {
    a_text += static_cast<char>(0xE0 | a_character >> 12);
    tail(6);
    tail(0);
  } else {
    a_text += static_cast<char>(0xF0 | a_character >> 18);
    tail(12);
    tail(6);
    tail(0);
  }
}

std::u16string ToUtf16(std::string_view a_text) {
  std::u16string units;
  units.reserve(a_text.size());
  for (char16_t unit : Utf16Units(a_text)) units += unit;
  return units;
}

std::string ToUtf8(std::u16string_view a_text) {
  std::string text;
  text.reserve(a_text.size());
  for (size_t i = 0; i < a_text.size(); ++i) {
    char32_t character = a_text[i];
    // D83D DE00 gives 0x10000 + 0xF400 + 0x200 = U+1F600. A surrogate without its partner stays as
    // it is and becomes U+FFFD in AppendCharacter.
    if (IsHigh(character) && i + 1 < a_text.size() && IsLow(a_text[i + 1]))
      character = 0x10000 + ((character - 0xD800) << 10) + (a_text[++i] - 0xDC00);
    AppendCharacter(text, character);
  }
  return text;
}

size_t Utf16Length(std::string_view a_text) {
  size_t length = 0;
  while (!a_text.empty()) length += TakeCharacter(a_text) > 0xFFFF ? 2 : 1;
  return length;
}

// Orders as the UTF-16 forms would, which a comparison of the UTF-8 bytes does not.
std::strong_ordering CompareUtf16(std::string_view a_left, std::string_view a_right) {
  while (!a_left.empty() && !a_right.empty()) {
    char32_t left = TakeCharacter(a_left), right = TakeCharacter(a_right);
    if (left == right) continue;
    // Characters above U+FFFF start with a surrogate (0xD800 to 0xDBFF), so they sort before U+E000 to U+FFFF.
    auto firstUnit = [](char32_t a_character) {
      return a_character > 0xFFFF ? 0xD800 + ((a_character - 0x10000) >> 10) : a_character;
    };
    if (firstUnit(left) != firstUnit(right)) return firstUnit(left) <=> firstUnit(right);
    // The first units are equal only if both characters are above U+FFFF; their own order is then
    // that of the second units.
    return left <=> right;
  }
  return a_left.size() <=> a_right.size();
}

std::string_view Utf16Slice(std::string_view a_text, size_t a_start, size_t a_count) {
  auto skip = [](std::string_view a_rest, size_t a_units) {
    while (a_units && !a_rest.empty()) {
      std::string_view before = a_rest;
      size_t width = TakeCharacter(a_rest) > 0xFFFF ? 2 : 1;
      // A position inside a surrogate pair moves back before its character. With "a", U+1F600,
      // "b", start 2 and count 1 give the whole U+1F600, while start 0 and count 2 give just "a".
      if (width > a_units) return before;
      a_units -= width;
    }
    return a_rest;
  };
  std::string_view rest = skip(a_text, a_start);
  // Also keeps the sum below from overflowing when a_count is npos.
  if (a_count >= a_text.size()) return rest;  // a byte gives at most one unit
  return rest.substr(0, rest.size() - skip(a_text, a_start + a_count).size());
}

void Utf16Units::Iterator::Read() {
  if (m_rest.empty()) {
    m_isAtEnd = true;
    return;
  }
  char32_t character = TakeCharacter(m_rest);
  if (character > 0xFFFF) {
    m_unit = static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
    // Subtracting 0x10000 would not change the low ten bits, so it is left out here.
    m_second = static_cast<char16_t>(0xDC00 + (character & 0x3FF));
  } else {
    m_unit = static_cast<char16_t>(character);
  }
}

}  // namespace qorv
