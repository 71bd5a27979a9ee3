/*
 * Checks an order meant for people: letters decide first, then accents, then case.
 */
#include "foundation/text/CompareText.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

namespace qorv {
namespace {

TEST(CompareText, SortsNamesByLettersAccentsAndCase) {
  const std::vector<std::string> sorted = {"",      "_x",  "1",   "10",    "2",     "a",    "A",    "á",   "ab",
                                           "Ab",    "B",   "C",   "cote",  "Cote",  "coté", "côte", "é",   "Émile",
                                           "emily", "œuf", "Zoë", "ωμέγα", "Андре", "Ёлка", "ель",  "жук", "東"};
  // Starting from the reverse order makes the sort place the names itself. œ sorts like oe, so
  // "œuf" comes after "emily" and before "Zoë".
  std::vector<std::string> names(sorted.rbegin(), sorted.rend());
  std::sort(names.begin(), names.end(), [](auto& a_left, auto& a_right) { return CompareText(a_left, a_right) < 0; });
  EXPECT_EQ(names, sorted);
}

TEST(CompareText, DistinguishesAccentedLetters) {
  EXPECT_TRUE(CompareText("Größe", "Größe") == 0);
  EXPECT_TRUE(CompareText("e\u0301tat", "etat") != 0) << "an accent of its own";
  // The combining accent leaves the base letter equal, so t before u at the end decides.
  EXPECT_TRUE(CompareText("e\u0301tat", "\u00E9tau") < 0) << "the same letters so far";
}

}  // namespace
}  // namespace qorv
