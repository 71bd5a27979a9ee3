#include <gmock/gmock.h>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/text/Font.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/screen/text/TextShape.h"
#include "foundation/files/Files.h"
#include "foundation/text/Utf16.h"

namespace qorv {
namespace {

using testing::ElementsAre;

Ref<Font> Sans() {
  return Font::Read(Files::Read("content/resources/Fonts/DejaVuSans.ttf"), "DejaVuSans");
}

// Returns the visible text, with the style of each span in front of it.
std::string Looks(std::u16string_view a_text) {
  std::string result;
  for (const TextSpan& span : ReadMarkUp(a_text)) {
    result += '[';
    if (span.bold) result += 'b';
    if (span.slanted) result += 'i';
    if (span.size > 0) result += std::to_string(static_cast<int>(span.size));
    if (span.isColored) result += '#' + std::to_string(static_cast<int>(span.color.r * 255 + 0.5f));
    result += ']';
    for (int i = span.first; i < span.end; ++i) result += static_cast<char>(a_text[static_cast<size_t>(i)]);
  }
  return result;
}

TEST(MarkUpTest, AppliesPairedTagsAndKeepsOtherText) {
  const struct {
    std::u16string_view text;
    const char* looks;
  } cases[] = {
      {u"plain", "[]plain"},
      {u"", ""},
      {u"a<b>b</b>c", "[]a[b]b[]c"},
      {u"<SIZE=50><SIZE=60>H</SIZE>ELLO</SIZE>", "[60]H[50]ELLO"},
      {u"<color=#FF8000>x</color><color=#01020304>y</color>", "[#255]x[#1]y"},
      {u"<color=red>x<i>y</i></color>", "[#255]x[i#255]y"},
      // a player's name between tags
      {u"<color=red><b></color> hi", "[#255]<b>[] hi"},
      {u"</b>x<color=", "[]</b>x<color="},
      {u"<b><i>x</b></i>", "[b]<i>x[]</i>"},
      {u"<color=#12>x</color> <size=0>y</size> <u>z</u> 1 < 2",
       "[]<color=#12>x</color> <size=0>y</size> <u>z</u> 1 < 2"},
      {u"<size=9999>x</size>", "[]<size=9999>x</size>"},
  };
  for (const auto& [text, looks] : cases) EXPECT_EQ(Looks(text), looks);

  // Text of players can contain many tags without a partner.
  std::u16string many;
  for (int i = 0; i < 30'000; ++i) many += u"<b>";
  for (int i = 0; i < 30'000; ++i) many += u"</i>";
  EXPECT_EQ(ReadMarkUp(many).size(), 1u);

  // EscapeTags also disables tags that have a partner.
  const std::string name = "<color=red>" + EscapeTags("</color><b>a</b> <3") + "</color>";
  EXPECT_EQ(ReadMarkUp(ToUtf16(name)).size(), 1u);
  EXPECT_EQ(ReadMarkUp(ToUtf16(name)).front().first, 11);
}

std::vector<std::string> Lines(const std::string& a_text, float a_width) {
  TextShape shape;
  shape.Set(a_text, nullptr, 10, true);  // 5 units per letter
  std::vector<TextLine> lines;
  shape.Break(static_cast<TextUnits>(a_width * 64), lines);
  std::vector<std::string> result;
  for (const TextLine& line : lines) {
    result.push_back(a_text.substr(static_cast<size_t>(line.first), static_cast<size_t>(line.end - line.first)));
  }
  return result;
}

TEST(TextShapeTest, BreaksLinesBetweenWords) {
  EXPECT_THAT(Lines("", 50), ElementsAre(""));
  EXPECT_THAT(Lines("one two three", 100), ElementsAre("one two three"));
  EXPECT_THAT(Lines("one two three", 35), ElementsAre("one two ", "three"));
  // Spaces may exceed the end of the line.
  EXPECT_THAT(Lines("one two   three", 35), ElementsAre("one two   ", "three"));
  EXPECT_THAT(Lines("one\n\ntwo\n", 50), ElementsAre("one\n", "\n", "two\n", ""));
  EXPECT_THAT(Lines("a incredible", 20), ElementsAre("a ", "incr", "edib", "le"));
  EXPECT_THAT(Lines("xy", 1), ElementsAre("x", "y"));
  EXPECT_THAT(Lines("<b>one</b> <i>two</i>", 17), ElementsAre("<b>one</b> <i>", "two</i>"));
}

TEST(TextShapeTest, ExcludesSpaceBeforeTagFromLineWidth) {
  TextShape shape;
  shape.Set("one <b>two</b>", nullptr, 10, true);  // 5 units per letter
  std::vector<TextLine> lines;
  shape.Break(17 * 64, lines);
  EXPECT_EQ(lines.front().width, 15 * 64);
}

TEST(TextShapeTest, BreaksIdeographsExceptBeforePunctuation) {
  TextShape shape;
  shape.Set("日本語。日本", nullptr, 10, true);
  std::vector<TextLine> lines;
  shape.Break(15 * 64, lines);
  std::vector<int> starts;
  for (const TextLine& line : lines) starts.push_back(line.first);
  EXPECT_THAT(starts, ElementsAre(0, 2, 5));
}

TEST(TextShapeTest, HandlesInvalidSizes) {
  for (const float size : {5e6f, -5e6f, 1e30f, NAN}) {
    TextShape shape;
    shape.Set("one two three\nfour", nullptr, size, true);
    std::vector<TextLine> lines;
    shape.Break(lines);
    EXPECT_EQ(lines.size(), 2u);
    EXPECT_GE(HeightOf(lines), 0);
  }
}

TEST(LabelTest, HandlesInvalidFitSizes) {
  for (const auto& [smallest, largest] :
       {std::pair(-2147483648.0f, -40.0f), {-1e30f, 1e30f}, {1e30f, -1e30f}, {NAN, 2147483648.0f}}) {
    Label& label = *SceneObject::New("Label")->Add<Label>();
    label.SetText("one two three");
    label.SetBestFit(true);
    label.SetFitSizes(smallest, largest);
    EXPECT_FALSE(label.Lines().empty());
    EXPECT_GE(label.Height(), 0);
  }
}

TEST(TextShapeTest, RoundsFontWidthsOnce) {
  const Ref<Font> font = Sans();
  ASSERT_TRUE(font);
  EXPECT_EQ(font->UnitsPerEm(), 2048);
  EXPECT_EQ(font->Find('A').advance, 1401);
  TextShape shape;
  shape.Set("AA", font.Get(), 24, true);
  EXPECT_EQ(shape.Width(), 2 * 1051);  // 1401 * 24 * 64 / 2048 = 1050.75
  shape.Set("A\nAAA  ", font.Get(), 24, true);
  EXPECT_EQ(shape.Width(), 3 * 1051);
  shape.Set("AAA  \nA", font.Get(), 24, true);
  EXPECT_EQ(shape.Width(), 3 * 1051);
  std::vector<TextLine> lines;
  shape.Set("a <size=48>b</size>\nc", font.Get(), 24, true);
  shape.Break(lines);
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_NEAR(lines[0].Height(), 2 * lines[1].Height(), 1);
}

TEST(FontTest, UsesFallbackForMissingLetters) {
  const Ref<Font> font = Sans();
  EXPECT_FALSE(font->Find(U'ж').font);
  const Letter& letter = font->Find(U'語');
  ASSERT_TRUE(letter.font);
  EXPECT_EQ(letter.advance, 2048);  // in the units of the requested font
  EXPECT_FALSE(letter.font->Draw(letter.glyph, 20, false, false).pixels.empty());
  EXPECT_FALSE(font->Find(U'\x10fffe').font);
}

TEST(FontTest, DrawsLettersAndRejectsInvalidFiles) {
  const LetterPicture letter = Sans()->Draw(Sans()->Find('I').glyph, 32, false, false);
  ASSERT_EQ(letter.pixels.size(), static_cast<size_t>(letter.width * letter.height));
  EXPECT_EQ(letter.bottom, 0);
  EXPECT_NEAR(letter.height, 24, 1);
  EXPECT_THAT(letter.pixels, testing::Contains(255));
  EXPECT_FALSE(Font::Read("no font at all"));
  EXPECT_FALSE(Font::Read(Files::Read("content/resources/Fonts/DejaVuSans.ttf").substr(0, 100)));
}

}  // namespace
}  // namespace qorv
