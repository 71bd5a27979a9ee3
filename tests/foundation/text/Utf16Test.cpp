/*
 * Checks text kept as UTF-8 but counted, compared and cut by UTF-16 code units, along with
 * changing case and trimming. Invalid bytes turn into U+FFFD instead of stopping a conversion.
 */
#include "foundation/text/Utf16.h"

#include <gtest/gtest.h>

#include "foundation/text/Letters.h"

namespace qorv {
namespace {

TEST(Utf16, CountsAndConvertsCodeUnits) {
  std::string text = "aü€😀z";
  EXPECT_EQ(ToUtf16(text), u"aü€😀z");
  EXPECT_EQ(ToUtf8(ToUtf16(text)), text);
  // The emoji needs a pair of units, so five characters count as six.
  EXPECT_EQ(Utf16Length(text), 6u);
}

TEST(Utf16, ReplacesInvalidText) {
  // A truncated but so far valid sequence gives one replacement. If the second byte is already
  // impossible, each byte gives its own.
  struct {
    std::string_view bytes;
    std::u16string_view units;
  } cases[] = {
      {"a\x80z", u"a\uFFFDz"},                            // a continuation byte without a first byte
      {"\xC0\xAF", u"\uFFFD\uFFFD"},                      // an overlong form of a slash
      {"\xE2\x82", u"\uFFFD"},                            // truncated
      {"\xE2\x82z", u"\uFFFDz"},                          //
      {"\xED\xA0\x80", u"\uFFFD\uFFFD\uFFFD"},            // a surrogate
      {"\xF4\x90\x80\x80", u"\uFFFD\uFFFD\uFFFD\uFFFD"},  // above U+10FFFF
  };
  for (const auto& row : cases) EXPECT_EQ(ToUtf16(row.bytes), row.units);
  std::u16string half = {u'a', 0xD83D, u'z'};
  EXPECT_EQ(ToUtf8(half), "a\uFFFDz");
}

TEST(Utf16, ComparesByCodeUnits) {
  EXPECT_TRUE(CompareUtf16("Z", "_") < 0);
  EXPECT_TRUE(CompareUtf16("a", "ab") < 0);
  // The emoji starts with the unit 0xD83D, which is less than 0xFB01.
  EXPECT_TRUE(CompareUtf16("\U0001F600", "\uFB01") < 0) << "though its bytes are larger";
  EXPECT_TRUE(CompareUtf16("ü", "ü") == 0);
}

TEST(Utf16, SlicesByCodeUnits) {
  std::string text = "aü😀z";
  EXPECT_EQ(Utf16Slice(text, 1, 1), "ü");
  EXPECT_EQ(Utf16Slice(text, 2), "😀z");
  // Three units would end inside the emoji, so it is left out entirely.
  EXPECT_EQ(Utf16Slice(text, 0, 3), "aü") << "never half a pair";
  EXPECT_EQ(Utf16Slice(text, 9, 1), "");
}

TEST(Letters, ChangesCase) {
  // ß has no single capital letter and stays. Both small sigmas share one capital, which comes
  // back as σ.
  EXPECT_EQ(ToUpper("straße éœÿ ñ ăș ωσς жё i"), "STRAßE ÉŒŸ Ñ ĂȘ ΩΣΣ ЖЁ I");
  EXPECT_EQ(ToLower("ÉŒŸ ΩΣ ЖЁѢ ĄŽ I 東"), "éœÿ ωσ жёѣ ąž i 東");
  // × and ÷ lie among the accented letters, as far apart as a letter and its capital, but are no
  // pair.
  EXPECT_EQ(ToUpper("×÷ı"), "×÷ı");
  EXPECT_TRUE(EqualsIgnoreCase("Größe", "GRÖßE"));
  EXPECT_FALSE(EqualsIgnoreCase("a", "ab"));
}

TEST(Letters, TrimsUnicodeWhiteSpace) {
  EXPECT_EQ(Trim(" \t\u00A0\u3000é x\u202F\u2009\n"), "é x");
  EXPECT_TRUE(IsWhiteSpace("\u00A0 "));
  // The argument is a temporary, so the result must keep its own text.
  const auto ofNoText = Trim(std::string(100, 'a') + " ");
  EXPECT_EQ(ofNoText, std::string(100, 'a'));
  EXPECT_EQ(Trim("\xA0"), "\xA0") << "a stray byte is no blank";
}

}  // namespace
}  // namespace qorv
