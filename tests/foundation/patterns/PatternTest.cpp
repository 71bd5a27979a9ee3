/*
 * Checks searching and splitting with regular expressions on UTF-8 text, and that hard patterns
 * end in reasonable time. Positions are byte offsets, and groups are views whose null data marks a
 * group that took no part. The last two tests guard the limits on backtracking, which must stop
 * hopeless searches without cutting off long but simple matches.
 */
#include "foundation/patterns/Pattern.h"

#include <gtest/gtest.h>

#include <ctime>

namespace qorv {
namespace {

TEST(Pattern, FindsMatchesWithGroups) {
  Pattern pattern("bytes [0-9]*-[0-9]*/([0-9]*)(x)?");
  auto match = pattern.Find("range: bytes 1-2/345");
  ASSERT_TRUE(match);
  EXPECT_EQ(match->start, 7u);
  EXPECT_EQ(match->groups[1], "345");
  EXPECT_FALSE(match->groups[2].data()) << "took no part";
  EXPECT_FALSE(pattern.Find("bytes */5"));
}

TEST(Pattern, FindsNextMatchFromPosition) {
  const Pattern parameter(R"(\$[^#\$&\{\}%\s]+\$)");
  // From position 1 the opening sign of the first parameter is skipped. Its closing one can't
  // start a match either, because a blank follows, so the next hit is at 9.
  const auto match = parameter.Find("$ONE$ or $TWO$", 1);
  ASSERT_TRUE(match);
  EXPECT_EQ(match->start, 9u);
  EXPECT_EQ(match->Text(), "$TWO$");
  EXPECT_FALSE(parameter.Find("$ONE$", 1));
}

TEST(Pattern, SplitsAndIncludesGroups) {
  Pattern link(R"(<a href=([^>\n\s]+)>(.*?)(</a>))", Pattern::DotMatchesAll);
  // Each match adds its three groups between the surrounding pieces. The second link has empty
  // text, and the last piece is what follows the final match.
  std::vector<std::string_view> pieces = {"Read ", "x.y", "Privacy\nPolicy", "</a>", " now", "z", "", "</a>", ""};
  EXPECT_EQ(link.Split("Read <a href=x.y>Privacy\nPolicy</a> now<a href=z></a>"), pieces);
  EXPECT_EQ(link.Split("plain"), std::vector<std::string_view>{"plain"});
  // Matches of no length split between whole characters, never between the two bytes of ü.
  EXPECT_EQ(Pattern("x*").Split("aü"), (std::vector<std::string_view>{"", "a", "ü", ""}));
}

TEST(Pattern, SupportsUnicodeLetters) {
  EXPECT_TRUE(Pattern("^größe$", Pattern::IgnoreCase).IsIn("GRÖßE"));
  EXPECT_TRUE(Pattern(R"(^\w+\s\w+$)").IsIn("état\u00A0東"));
  EXPECT_TRUE(Pattern("b").IsIn("\xFF\xFE b")) << "beside bytes that are no text";
}

TEST(Pattern, LimitsStepsForManyStartPositions) {
  const auto steps = [] { return std::clock(); };
  // Some 10,000 links without an end: from each start the search for the closing tag would run
  // through the rest of the text.
  std::string links;
  while (links.size() < 100'000) links += "<a href=x>";
  const auto start = steps();
  EXPECT_FALSE(Pattern("a*a*a*[bd]").IsIn(std::string(1000, 'a') + "c"));
  const Pattern link(R"(<a href=([^>\n\s]+)>(.*?)(</a>))", Pattern::DotMatchesAll);
  EXPECT_FALSE(link.IsIn(links));
  EXPECT_LT(steps() - start, 10 * CLOCKS_PER_SEC) << "it took 30 s and more";
  EXPECT_TRUE(link.IsIn("<a href=x>" + std::string(100'000, '.') + "</a>")) << "a long match is none of that";
}

TEST(Pattern, LimitsStepsOfExponentialPatterns) {
  std::string text(40, 'a');
  // Forty letters can be divided among the nested repeats in 2^39 ways, so trying them all would
  // not end in practice.
  EXPECT_FALSE(Pattern("(a+)+$").IsIn(text + "b"));
  EXPECT_THROW(Pattern("(a"), PatternError);
}

}  // namespace
}  // namespace qorv
