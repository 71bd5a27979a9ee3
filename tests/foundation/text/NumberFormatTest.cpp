/*
 * Checks how numbers are written by standard formats, such as N2, and by custom ones made of # and
 * 0. Values are first reduced to the digits their type can hold and then rounded with halves away
 * from zero. Signs for groups and decimals come from a culture passed to the call, never from the
 * current one by itself.
 */
#include "foundation/text/NumberFormat.h"

#include <gtest/gtest.h>

#include <limits>

#include "foundation/text/Decimal.h"
#include "foundation/text/Numbers.h"

namespace qorv {
namespace {

TEST(NumberFormat, SupportsAllFormats) {
  // In custom formats 0 always shows a digit and # just a needed one, so 0 with "#.#" is empty.
  // Percent multiplies by 100 first: 0.12345 becomes 12.345 and then 12.35%. Three sections serve
  // positive, negative and zero values, chosen after rounding, so -0.001 shows no minus.
  struct {
    double value;
    std::string_view format, text;
  } cases[] = {
      {1234567.5, "N1", "1,234,567.5"},
      {1234567.5, "F0", "1234568"},
      {-1234.5, "N0", "-1,235"},
      {999.999, "N2", "1,000.00"},
      {2.675, "F2", "2.68"},  // slightly below 2.675 in binary, but rounded by its 15 significant digits
      {0.25, "F1", "0.3"},
      {0.05, "F1", "0.1"},
      {0.04, "F1", "0.0"},
      {-0.04, "F1", "0.0"},
      {1e20, "N0", "100,000,000,000,000,000,000"},
      {0.5, "F5", "0.50000"},
      {1.005, "f", "1.01"},
      {5, "0.00", "5.00"},
      {0, "0.00", "0.00"},
      {10.25, "#.#", "10.3"},
      {10, "#.#", "10"},
      {0, "#.#", ""},
      {1234567, "#,##0", "1,234,567"},
      {0, "#,##0", "0"},
      {1294467072 / 1048576.0, "#,###.0", "1,234.5"},
      {0.5, "#,###.0", ".5"},
      {0.12345, "#0.00%", "12.35%"},
      {0, "#0.00%", "0.00%"},
      {1.5, "+0.00;-0.00;+0.00", "+1.50"},
      {-1.5, "+0.00;-0.00;+0.00", "-1.50"},
      {-0.001, "+0.00;-0.00;+0.00", "+0.00"},
      {-3, "0000", "-0003"},
      {std::numeric_limits<double>::quiet_NaN(), "N2", "NaN"},
  };
  for (const auto& row : cases) EXPECT_EQ(FormatNumber(row.value, row.format), row.text) << row.format;
}

TEST(NumberFormat, FormatsIntegersByTheirWidth) {
  // Hexadecimal digits follow the width of the type, so a negative int has 8 digits and an int64_t
  // 16.
  EXPECT_EQ(FormatNumber(16384, "x"), "4000");
  EXPECT_EQ(FormatNumber(-16384, "x"), "ffffc000");
  EXPECT_EQ(FormatNumber(int64_t{-1}, "X"), "FFFFFFFFFFFFFFFF");
  EXPECT_EQ(FormatNumber(10, "X2"), "0A");
  EXPECT_EQ(FormatNumber(42, "00000"), "00042");
  // The minimum has no positive counterpart in int64_t, so its digits can't come from plain
  // negation.
  EXPECT_EQ(FormatNumber(std::numeric_limits<int64_t>::min(), "N0"), "-9,223,372,036,854,775,808");
  EXPECT_EQ(FormatNumber(std::numeric_limits<uint64_t>::max(), "F0"), "18446744073709551615");
  EXPECT_EQ(FormatNumber(Decimal(1) / 8, "F2"), "0.13");
  EXPECT_EQ(FormatNumber(0.15f, "F1"), "0.2") << "by the 7 digits of a float";
}

TEST(NumberFormat, UsesCultureOnlyIfPassed) {
  constexpr double c_value = 1234567.5;
  struct {
    std::string_view name, shown, plain;
  } cases[] = {
      {"fr-FR", "1\u00A0234\u00A0567,5", "1234567,5"},
      {"de-DE", "1.234.567,5", "1234567,5"},
      {"en-US", "1,234,567.5", "1234567.5"},
  };
  for (const auto& row : cases) {
    const Culture* culture = Culture::Find(row.name);
    ASSERT_TRUE(culture) << row.name;
    // Makes each culture current in turn, so that the calls without a culture would show it if
    // they used it.
    Culture::SetCurrent(*culture);
    EXPECT_EQ(FormatNumber(c_value, "N1", Culture::Current()), row.shown);
    // An empty format uses the decimal sign of the culture but forms no groups.
    EXPECT_EQ(FormatNumber(c_value, "", Culture::Current()), row.plain);
    EXPECT_EQ(FormatNumber(c_value, "N1"), "1,234,567.5");
    EXPECT_EQ(ToText(c_value), "1234567.5");
  }
  EXPECT_FALSE(Culture::Find("xx-XX"));

  // Changes a copy, so the shared culture stays as it is. An empty sign leaves the groups out.
  Culture ungrouped = *Culture::Find("de-DE");
  ungrouped.groupSign = "";
  EXPECT_EQ(FormatNumber(c_value, "N2", ungrouped), "1234567,50");
}

TEST(NumberFormat, RejectsInvalidFormats) {
  // "x2" fails because 1.5 is no integer, "N1000" because it asks for too many places.
  for (std::string_view format : {"Q2", "Nx", "N-1", "x2", "N1000", "abc"})
    EXPECT_THROW(FormatNumber(1.5, format), FormatError) << format;
}

}  // namespace
}  // namespace qorv
