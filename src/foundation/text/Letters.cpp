/*
 * Maps case and finds white space one decoded character at a time. A table of lower-case ranges
 * serves both directions: ToUpper looks a letter up directly, ToLower undoes the offset first and
 * then checks the same range. The text functions take characters off the front of a view, and the
 * trimming functions only narrow the view they were given.
 */
#include "foundation/text/Letters.h"

#include "foundation/text/Utf16.h"

namespace qorv {
namespace {

// Lower-case letters from first to last, in steps of `step`. Adding toUpper to a letter gives its upper-case form.
struct CaseRange {
  // With step 2, capitals and small letters alternate: U+0101 is in its range, but U+0102 is a
  // capital and is skipped.
  char32_t first, last;
  int step, toUpper;
};

// Order matters for ToLower, which takes the first match. Capital sigma must meet the range of the
// ordinary small sigma before the final sigma in the last row.
constexpr CaseRange c_cases[] = {
    {0x00E0, 0x00F6, 1, -32}, {0x00F8, 0x00FE, 1, -32}, {0x00FF, 0x00FF, 1, 121},  // Western Europe
    {0x0101, 0x012F, 2, -1},  {0x0133, 0x0137, 2, -1},  {0x013A, 0x0148, 2, -1},   // Central Europe
    {0x014B, 0x0177, 2, -1},  {0x017A, 0x017E, 2, -1},  {0x01A1, 0x01A1, 1, -1},   //
    {0x01B0, 0x01B0, 1, -1},  {0x01CE, 0x01DC, 2, -1},  {0x01F9, 0x021F, 2, -1},   //
    {0x0223, 0x0233, 2, -1},  {0x1E01, 0x1E95, 2, -1},  {0x1EA1, 0x1EFF, 2, -1},   // and Vietnam
    {0x03B1, 0x03C1, 1, -32}, {0x03C3, 0x03CB, 1, -32}, {0x03AC, 0x03AC, 1, -38},  // Greek
    {0x03AD, 0x03AF, 1, -37}, {0x03CC, 0x03CC, 1, -64}, {0x03CD, 0x03CE, 1, -63},  //
    {0x0430, 0x044F, 1, -32}, {0x0450, 0x045F, 1, -80}, {0x0461, 0x0481, 2, -1},   // Cyrillic
    {0x048B, 0x04BF, 2, -1},  {0x04C2, 0x04CE, 2, -1},  {0x04CF, 0x04CF, 1, -15},  //
    {0x04D1, 0x052F, 2, -1},  {0xFF41, 0xFF5A, 1, -32},                            // and wide Latin
    {0x03C2, 0x03C2, 1, -31}, {0x00B5, 0x00B5, 1, 743},  // final sigma, micro sign: further lower-case forms
};

std::string Map(std::string_view a_text, char32_t (*a_change)(char32_t)) {
  std::string text;
  text.reserve(a_text.size());
  while (!a_text.empty()) AppendCharacter(text, a_change(TakeCharacter(a_text)));
  return text;
}

// Returns the index of the first byte of the last character.
size_t LastCharacter(std::string_view a_text) {
  // Needs text that is not empty. Steps back over continuation bytes (10xxxxxx), at most three, as
  // a UTF-8 character has up to four bytes.
  size_t start = a_text.size() - 1;
  while (start > 0 && a_text.size() - start < 4 && (a_text[start] & 0xC0) == 0x80) --start;
  return start;
}

}  // namespace

char32_t ToUpper(char32_t a_character) {
  if (a_character < 0x80) return a_character >= 'a' && a_character <= 'z' ? a_character - 32 : a_character;
  for (const CaseRange& range : c_cases)
    if (a_character >= range.first && a_character <= range.last && (a_character - range.first) % range.step == 0)
      return a_character + range.toUpper;
  return a_character;
}

char32_t ToLower(char32_t a_character) {
  if (a_character < 0x80) return a_character >= 'A' && a_character <= 'Z' ? a_character + 32 : a_character;
  for (const CaseRange& range : c_cases) {
    // May wrap around for small characters, but the huge result is then outside all the ranges.
    char32_t small = a_character - range.toUpper;
    if (small >= range.first && small <= range.last && (small - range.first) % range.step == 0) return small;
  }
  return a_character;
}

std::string ToUpper(std::string_view a_text) {
  return Map(a_text, ToUpper);
}
std::string ToLower(std::string_view a_text) {
  return Map(a_text, ToLower);
}

// Comparing upper-case forms makes both small sigmas equal to each other, which lower case would
// not.
bool EqualsIgnoreCase(std::string_view a_left, std::string_view a_right) {
  while (!a_left.empty() && !a_right.empty())
    if (ToUpper(TakeCharacter(a_left)) != ToUpper(TakeCharacter(a_right))) return false;
  return a_left.empty() && a_right.empty();
}

bool IsWhiteSpace(char32_t a_character) {
  if (a_character < 0x80) return a_character == ' ' || (a_character >= '\t' && a_character <= '\r');
  return a_character == 0x85 || a_character == 0xA0 || a_character == 0x1680 ||
         (a_character >= 0x2000 && a_character <= 0x200A) || a_character == 0x2028 || a_character == 0x2029 ||
         a_character == 0x202F || a_character == 0x205F || a_character == 0x3000;
}

bool IsWhiteSpace(std::string_view a_text) {
  return TrimStart(a_text).empty();
}

std::string_view Trim(std::string_view a_text) {
  return TrimEnd(TrimStart(a_text));
}

std::string_view TrimStart(std::string_view a_text) {
  while (!a_text.empty()) {
    // Decodes from a copy, so that the first character that is not white space stays in the
    // result.
    std::string_view rest = a_text;
    if (!IsWhiteSpace(TakeCharacter(rest))) break;
    a_text = rest;
  }
  return a_text;
}

std::string_view TrimEnd(std::string_view a_text) {
  while (!a_text.empty()) {
    std::string_view last = a_text.substr(LastCharacter(a_text));
    // Saved first, because TakeCharacter shortens the view. If it leaves bytes over, they were not
    // one whole character, and trimming stops.
    size_t length = last.size();
    if (!IsWhiteSpace(TakeCharacter(last)) || !last.empty()) break;
    a_text.remove_suffix(length);
  }
  return a_text;
}

}  // namespace qorv
