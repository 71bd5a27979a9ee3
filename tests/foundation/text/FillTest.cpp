/*
 * Checks filling numbered placeholders with arguments, including width, format and doubled braces.
 * Formats after the colon are passed on to the kind of argument, so numbers, dates and decimals
 * read them differently. Output is the same whatever culture is current.
 */
#include "foundation/text/Fill.h"

#include <gtest/gtest.h>

#include <optional>

#include "foundation/text/Decimal.h"
#include "foundation/time/DateTime.h"

namespace qorv {
namespace {

TEST(Fill, ReplacesPlaceholders) {
  // A negative width aligns left and counts characters, not bytes: "Tür" gets three blanks.
  EXPECT_EQ(Fill("{0,-6}{1:x}|", "Tür", 255), "Tür   ff|");
  EXPECT_EQ(Fill("[{1,4}] {0} {1}", "a", 7), "[   7] a 7");
  EXPECT_EQ(Fill("{0:x},{1:x}", 16384, -16384), "4000,ffffc000");
  EXPECT_EQ(Fill("{0:0000}: {1}", 12, "tick"), "0012: tick");
  // The outer pairs become single braces around the argument. A char is written as its number, 99
  // for c.
  EXPECT_EQ(Fill("{{{0}}} {1} {2}", 1u, true, 'c'), "{1} True 99");
  EXPECT_EQ(Fill("no places"), "no places");
  EXPECT_EQ(Fill("{0}", "{1}"), "{1}") << "arguments are not filled again";
}

TEST(Fill, AcceptsObjectsAndNull) {
  DateTime date(2026, 3, 7, 14, 5, 9);
  EXPECT_EQ(Fill("{0} {0:yyyy-MM-dd}", date), "03/07/2026 14:05:09 2026-03-07");
  // F0 rounds the half in 2.5 away from zero to 3, unlike Decimal::Round.
  EXPECT_EQ(Fill("{0} {0:F0} {1}", Decimal(5) / 2, TimeSpan(0, 1, 2, 3)), "2.5 3 01:02:03");
  std::optional<std::string> absent;
  EXPECT_EQ(Fill("<{0}{1}>", absent, static_cast<const char*>(nullptr)), "<>");
}

TEST(Fill, IgnoresCurrentCulture) {
  Culture::SetCurrent(*Culture::Find("de-DE"));
  EXPECT_EQ(Fill("{0:N0} {1}", 98765, 1.5), "98,765 1.5");
}

TEST(Fill, ThrowsForInvalidPlaceholders) {
  // There is one argument, so index 1 is out of range. The other formats are malformed.
  for (std::string_view format : {"{1}", "{", "}", "{}", "{0", "{0;3}", "{x}", "{-1}"})
    EXPECT_THROW(Fill(format, 0), FormatError) << format;
}

}  // namespace
}  // namespace qorv
