/*
 * Compares two texts in one pass, letter by letter, skipping combining accents. The first
 * difference in Rank decides at once. The first differences in accent and in case are merely
 * remembered, and decide in this order if the pass ends without a difference in rank.
 */
#include "foundation/text/CompareText.h"

#include <algorithm>

#include "foundation/text/Letters.h"
#include "foundation/text/Utf16.h"

namespace qorv {
namespace {

// The letters of U+00C0 to U+017F and U+1E00 to U+1EF9 without their accents.
constexpr std::string_view c_latin =
    "aaaaaaaceeeeiiiidnooooo*ouuuuytsaaaaaaaceeeeiiiidnooooo*ouuuuytyaaaaaaccccccccddddeeeeeeeeeegggggggg"
    "hhhhiiiiiiiiiiiijjkkkllllllllllnnnnnnnnnoooooooorrrrrrssssssssttttttuuuuuuuuuuuuwwyyyzzzzzzs";
constexpr std::string_view c_moreLatin =
    "aabbbbbbccddddddddddeeeeeeeeeeffgghhhhhhhhhhiiiikkkkkkllllllllmmmmmmnnnnnnnnoooooooopppprrrrrrrrssss"
    "ssssssttttttttuuuuuuuuuuvvvvwwwwwwwwwwxxxxyyzzzzzzhtwyassssdaaaaaaaaaaaaaaaaaaaaaaaaeeeeeeeeeeeeeeee"
    "iiiioooooooooooooooooooooooouuuuuuuuuuuuuuyyyyyyyy";
static_assert(c_latin.size() == 0x180 - 0xC0 && c_moreLatin.size() == 0x1EFA - 0x1E00);

constexpr std::u32string_view c_accented = U"άέήίόύώϊϋΐΰςёїѓќў";
constexpr std::u32string_view c_plain = U"αεηιουωιυιυσеігку";
static_assert(c_accented.size() == c_plain.size());

bool IsAccent(char32_t a_character) {
  return a_character >= 0x300 && a_character < 0x370;
}

// Expects a lower-case letter. U+00D7 and U+00F7 are the signs for multiplication and division,
// which lie among the letters and stay unchanged.
char32_t PlainLetter(char32_t a_small) {
  if (a_small < 0xC0 || a_small == 0xD7 || a_small == 0xF7) return a_small;
  if (a_small < 0x180) return static_cast<char32_t>(c_latin[a_small - 0xC0]);
  if (a_small >= 0x1E00 && a_small < 0x1EFA) return static_cast<char32_t>(c_moreLatin[a_small - 0x1E00]);
  size_t place = c_accented.find(a_small);
  return place == std::u32string_view::npos ? a_small : c_plain[place];
}

// Sorts ASCII symbols before digits, and digits before all other characters, each by code point.
uint32_t Rank(char32_t a_small) {
  // ASCII symbols keep ranks below 0x80, digits get 0x130 to 0x139, and the rest starts above
  // 0x200, so the groups cannot overlap.
  char32_t letter = PlainLetter(a_small);
  if (letter >= '0' && letter <= '9') return 0x100 + letter;
  if (letter < 'a' || (letter > 'z' && letter < 0x80)) return letter;
  return 0x200 + letter;
}

char32_t TakeLetter(std::string_view& a_text) {
  while (!a_text.empty()) {
    char32_t character = TakeCharacter(a_text);
    if (!IsAccent(character)) return character;
  }
  // Zero marks the end of the text and sorts before other letters, so "ab" comes before "abc".
  return 0;
}

}  // namespace

std::strong_ordering CompareText(std::string_view a_left, std::string_view a_right) {
  auto accents = std::strong_ordering::equal, cases = std::strong_ordering::equal;
  std::string_view left = a_left, right = a_right;
  while (!left.empty() || !right.empty()) {
    char32_t leftLetter = TakeLetter(left), rightLetter = TakeLetter(right);
    if (leftLetter == rightLetter) continue;
    if (!leftLetter || !rightLetter) return leftLetter <=> rightLetter;
    char32_t leftSmall = ToLower(leftLetter), rightSmall = ToLower(rightLetter);
    if (auto order = Rank(leftSmall) <=> Rank(rightSmall); order != 0) return order;
    if (accents == 0) accents = leftSmall <=> rightSmall;
    // False sorts before true, which puts the lower-case letter first.
    if (cases == 0) cases = (leftSmall != leftLetter) <=> (rightSmall != rightLetter);
  }
  if (accents != 0) return accents;
  if (cases != 0) return cases;
  // Separates texts that still count as equal, such as "e" with and without a combining accent.
  return CompareUtf16(a_left, a_right);
}

}  // namespace qorv
