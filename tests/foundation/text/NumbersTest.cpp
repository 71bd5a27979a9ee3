/*
 * Checks writing numbers as text and reading them back. ToText limits doubles to 15 significant
 * digits and floats to 7, and switches to an exponent for very large or small values. TryParse
 * accepts outer blanks and refuses whatever does not fit the type, setting the value to zero or
 * false then.
 */
#include "foundation/text/Numbers.h"

#include <gtest/gtest.h>

#include <limits>

namespace qorv {
namespace {

TEST(Numbers, WritesSignificantDigitsOfFloats) {
  // An exponent appears below 0.0001 and from 1E+15 for doubles or 1E+07 for floats. The choice
  // follows rounding: 999999999999999 stays plain as a double but becomes 1E+15 as a float.
  struct {
    double value;
    std::string_view asDouble, asFloat;
  } cases[] = {
      {0.1, "0.1", "0.1"},
      {-1234567.5, "-1234567.5", "-1234568"},
      {0.0001, "0.0001", "0.0001"},
      {0.00001, "1E-05", "1E-05"},
      {1e7, "10000000", "1E+07"},
      {9999999.6, "9999999.6", "1E+07"},
      {123456789, "123456789", "1.234568E+08"},
      {1e15, "1E+15", "1E+15"},
      {999999999999999, "999999999999999", "1E+15"},
      {0.30000000000000004, "0.3", "0.3"},
      {-0.0, "0", "0"},
      {std::numeric_limits<double>::infinity(), "Infinity", "Infinity"},
  };
  for (const auto& row : cases) {
    EXPECT_EQ(ToText(row.value), row.asDouble);
    EXPECT_EQ(ToText(static_cast<float>(row.value)), row.asFloat);
  }
  EXPECT_EQ(ToText(1.5e-300), "1.5E-300");
}

// T has to be named by the caller, as it selects the range and rules of the parser.
template <class T>
void ExpectRead(std::string_view a_text, T a_value) {
  T value{};
  EXPECT_TRUE(TryParse(a_text, value)) << a_text;
  EXPECT_EQ(value, a_value) << a_text;
}

template <class T>
void ExpectRefused(std::initializer_list<std::string_view> a_texts) {
  for (std::string_view text : a_texts) {
    // Starts at 1, or true, so that the reset by a failed parse shows.
    T value = 1;
    EXPECT_FALSE(TryParse(text, value)) << text;
    EXPECT_EQ(value, T{}) << text;
  }
}

TEST(Numbers, ParsesNumbersInRange) {
  ExpectRead<int32_t>(" +42\n", 42);
  ExpectRead<int64_t>("-9223372036854775808", std::numeric_limits<int64_t>::min());
  ExpectRead<uint64_t>("18446744073709551615", std::numeric_limits<uint64_t>::max());
  ExpectRead<uint8_t>("255", 255);
  // Group signs and exponents are allowed together: -1234.5 * 10 = -12345.
  ExpectRead<double>("-1,234.5e1", -12345);
  // Too small a number is read as 0, but too large a one, such as 1e400 below, is refused.
  ExpectRead<double>("1e-400", 0);
  ExpectRead<float>("0.1", 0.1f);
  // Rounded to 15 digits, the largest double would become 1.79769313486232E+308, which is out of
  // range. Writing and reading together must still return it.
  ExpectRead<double>(ToText(std::numeric_limits<double>::max()), std::numeric_limits<double>::max());
  ExpectRead<bool>(" TRUE ", true);
  ExpectRead<bool>("false", false);

  ExpectRefused<int32_t>({"", "+", "+-1", "1.0", "1 2", "0x10", "2147483648", "ten"});
  ExpectRefused<uint8_t>({"-1", "256"});
  ExpectRefused<uint64_t>({"-1", "18446744073709551616"});
  ExpectRefused<double>({"", "inf", "nan", "-nan(1)", "1e400", "1.2.3", "0x1p3", "1,5x"});
  ExpectRefused<bool>({"1", "yes", ""});
}

TEST(Numbers, ParsesHexadecimalDigits) {
  uint32_t value = 0;
  // Leading zeros don't count towards the limit of 8 digits, so twelve digits fit here, while
  // 100000000 is too large.
  EXPECT_TRUE(TryParseHex(" 0000ffffFFFF ", value));
  EXPECT_EQ(value, 0xFFFFFFFFu);
  for (std::string_view text : {"-1", "+1", "0x1", "100000000", "", "g"}) {
    EXPECT_FALSE(TryParseHex(text, value)) << text;
    EXPECT_EQ(value, 0u) << text;
  }
}

}  // namespace
}  // namespace qorv
