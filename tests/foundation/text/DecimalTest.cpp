/*
 * Checks a decimal type with a 96-bit whole number, a sign and a scale of up to 28 places. Most
 * tests go from text through Of to an operation and back through ToText, so they see trailing
 * zeros as well as the value. Results with too many digits are rounded half to even, and values
 * too large are refused with an exception or, when parsing, with false.
 */
#include "foundation/text/Decimal.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <limits>
#include <stdexcept>

namespace qorv {
namespace {

// Reports text that can't be parsed as a failure of the calling test, but still returns a value so
// that the test goes on.
Decimal Of(std::string_view a_text) {
  Decimal value;
  EXPECT_TRUE(Decimal::TryParse(a_text, value)) << a_text;
  return value;
}

// 2^96 - 1, the largest whole number that three 32-bit words hold.
constexpr std::string_view c_largest = "79228162514264337593543950335";

TEST(Decimal, CalculatesExactly) {
  // Sums keep the longer scale (1.50 + 1 = 2.50) and products add the scales (1.20 * -2.5 =
  // -3.000). The product of the tiny factors is 1.5 units of the 28th place, and that half goes to
  // the even 2.
  struct {
    std::string_view left;
    char sign;
    std::string_view right, result;
  } cases[] = {
      {"0.1", '+', "0.2", "0.3"},
      {"1.50", '+', "1", "2.50"},
      {"-5", '+', "3.5", "-1.5"},
      {"3.5", '-', "3.50", "0.00"},
      {"1", '+', "0.0000000000000000000000000001", "1.0000000000000000000000000001"},
      // 30 digits, so one is rounded away.
      {"7922816251426433759354395033", '+', "0.35", "7922816251426433759354395033.4"},
      // A half is rounded to the even neighbour.
      {"79228162514264337593543950334", '+', "0.5", "79228162514264337593543950334"},
      {"79228162514264337593543950333", '+', "0.5", "79228162514264337593543950334"},
      {"1.20", '*', "-2.5", "-3.000"},
      {"0.00000000000001", '*', "0.000000000000015", "0.0000000000000000000000000002"},
      {"79228162514264337593543950335", '*', "0.1", "7922816251426433759354395033.5"},
      {"1", '/', "3", "0.3333333333333333333333333333"},
      {"2", '/', "3", "0.6666666666666666666666666667"},
      {"10.00", '/', "2", "5.00"},
      {"1", '/', "8", "0.125"},
      {"1", '/', "0.004", "250"},
      {"79228162514264337593543950335", '/', "10", "7922816251426433759354395033.5"},
      {"9.99", '/', "-3.33", "-3"},
  };
  for (const auto& row : cases) {
    Decimal left = Of(row.left), right = Of(row.right);
    Decimal result = row.sign == '+'   ? left + right
                     : row.sign == '-' ? left - right
                     : row.sign == '*' ? left * right
                                       : left / right;
    // Compares text, because == would take 0.00 and 0 for equal.
    EXPECT_EQ(result.ToText(), row.result) << row.left << ' ' << row.sign << ' ' << row.right;
  }
}

TEST(Decimal, ComparesByValue) {
  EXPECT_EQ(Of("1.0"), Of("1.00"));
  EXPECT_EQ(Of("-0.0"), Decimal(0));
  EXPECT_LT(Of("-2"), Of("-1.9"));
  EXPECT_LT(Of("79228162514264337593543950334"), Of(c_largest));
  EXPECT_GT(Of("0.0000000000000000000000000001"), Decimal(0));
}

TEST(Decimal, RoundsHalvesToEvenAndTruncates) {
  // An exact half goes to the even digit, so 2.345 gives 2.34 but 2.355 gives 2.36. Anything
  // beyond the half, as in 2.50001, rounds up.
  EXPECT_EQ(Of("2.345").Round(2).ToText(), "2.34");
  EXPECT_EQ(Of("2.355").Round(2).ToText(), "2.36");
  EXPECT_EQ(Of("-2.5").Round().ToText(), "-2");
  EXPECT_EQ(Of("2.50001").Round().ToText(), "3");
  // Asking for more places than there are adds no zeros.
  EXPECT_EQ(Of("1.5").Round(3).ToText(), "1.5");
  EXPECT_EQ(Of("-2.7").ToInt32(), -2);
  // The fraction is cut off before the range is checked, so this still fits although it lies below
  // the minimum.
  EXPECT_EQ(Of("-9223372036854775808.9").ToInt64(), std::numeric_limits<int64_t>::min());
  EXPECT_THROW(Of("9223372036854775808").ToInt64(), std::overflow_error);
  EXPECT_THROW(Of("2147483648").ToInt32(), std::overflow_error);
}

TEST(Decimal, ConvertsToAndFromWords) {
  // The first three words hold 1250, lowest first. The last has the sign in bit 31 and the scale
  // from bit 16, here 2.
  std::array<uint32_t, 4> words = {1250, 0, 0, 0x80020000};
  EXPECT_EQ(Of("-12.50").Words(), words);
  EXPECT_EQ(Decimal::FromWords(words).ToText(), "-12.50");
  EXPECT_EQ(Of(c_largest).Words(), (std::array<uint32_t, 4>{0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF, 0}));
  // A scale of 29 is one more than the type allows.
  EXPECT_THROW(Decimal::FromWords({1, 0, 0, 29 << 16}), std::invalid_argument);
}

TEST(Decimal, ConvertsFloatsBySignificantDigits) {
  // The sum is 0.30000000000000004 as a double. Doubles are taken with 15 significant digits and
  // floats with 7, which hides such binary noise.
  EXPECT_EQ(Decimal(0.1 + 0.2).ToText(), "0.3");
  EXPECT_EQ(Decimal(9.99f).ToText(), "9.99");
  EXPECT_EQ(Decimal(1e20).ToText(), "100000000000000000000");
  // Too small for 28 places, so it becomes 0, whereas values that are too large throw.
  EXPECT_EQ(Decimal(1e-40).ToText(), "0");
  EXPECT_EQ(Decimal(std::numeric_limits<int64_t>::min()).ToText(), "-9223372036854775808");
  EXPECT_THROW(Decimal(1e29), std::overflow_error);
  EXPECT_THROW(Decimal(std::numeric_limits<double>::quiet_NaN()), std::overflow_error);
}

TEST(Decimal, ThrowsOnOverflow) {
  EXPECT_THROW(Of(c_largest) + Decimal(1), std::overflow_error);
  EXPECT_THROW(Of(c_largest) * Decimal(2), std::overflow_error);
  // Dividing by 0.1 makes the value ten times larger. Division by zero has its own exception type.
  EXPECT_THROW(Of(c_largest) / Of("0.1"), std::overflow_error);
  EXPECT_THROW(Decimal(1) / Decimal(0), std::domain_error);
}

TEST(Decimal, ParsesText) {
  // In the long fractions the 29th digit is a 5. Alone it is a half and leaves the even 8, but the
  // far 1 in the next row lifts it to 9, so dropped digits still count.
  struct {
    std::string_view text, result;
  } cases[] = {
      {" +1,234.50 ", "1234.50"},
      {".5", "0.5"},
      {"5.", "5"},
      {"1.25E+2", "125"},
      {"125e-2", "1.25"},
      {"0.00", "0.00"},
      {"0.12345678901234567890123456785", "0.1234567890123456789012345678"},
      {"0.123456789012345678901234567850000000000000000000001", "0.1234567890123456789012345679"},
      {"1e-60", "0.0000000000000000000000000000"},
  };
  for (const auto& row : cases) EXPECT_EQ(Of(row.text).ToText(), row.result) << row.text;

  // The number ending in 335.5 fails because its half rounds to the even 336, one more than the
  // largest value.
  for (std::string_view text : {"", "-", "abc", "1.2.3", "1 2", "--1", "1e", "1e30", "79228162514264337593543950336",
                                "79228162514264337593543950335.5", "100000000000000000000000000000000000000000"}) {
    // Starts at 7 to show that a failed parse resets the value to 0.
    Decimal value = 7;
    EXPECT_FALSE(Decimal::TryParse(text, value)) << text;
    EXPECT_EQ(value, Decimal(0)) << text;
  }
}

}  // namespace
}  // namespace qorv
