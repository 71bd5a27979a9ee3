#include "foundation/math/FixedValue.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <stdexcept>

#include "foundation/json/JsonRecords.h"
#include "tests/foundation/math/Raw.h"

namespace qorv {
namespace {

static_assert(sizeof(FixedValue) == 4);
static_assert(!std::is_convertible_v<int, FixedValue>, "whole numbers would lose a raw unit as floats");

TEST(FixedValue, ConvertsFloatsInSinglePrecision) {
  const struct {
    float value;
    int32_t raw;
  } cases[] = {
      {1.0f, 16384},
      {-1.0f, -16383},
      {0.5f, 8192},
      {-0.5f, -8191},
      {0.1f, 1638},
      {-0.1f, -1637},
      {-2.0f, -32767},
      {0.00003f, 0},
      {-0.00003f, 0},
      {100.5f, 100 * 16384 + 8192},
      {512.00006f, 8388610},  // adding 0.5 rounds the sum to single precision
      {1e30f, INT32_MAX},
      {-1e30f, INT32_MIN},
      {131072.0f, INT32_MAX},
      {-131072.0f, INT32_MIN},
      {std::numeric_limits<float>::infinity(), INT32_MAX},
      {std::nanf(""), 0},
  };
  for (const auto& test : cases) EXPECT_EQ(FixedValue(test.value).m_rawValue, test.raw) << test.value;
  EXPECT_EQ(FixedValue(-0.1), FixedValue(-0.1f));
}

TEST(FixedValue, ConvertsIntegersExactlyAndWraps) {
  EXPECT_EQ(FixedValue(-1), FixedValue::NEGONE);
  EXPECT_EQ(FixedValue(131071).m_rawValue, 131071 * 16384);
  EXPECT_EQ(FixedValue(131072).m_rawValue, INT32_MIN);
  EXPECT_EQ(Raw(-1).ToInt(), -1);
  EXPECT_EQ(Raw(32767).ToInt(), 1);
  EXPECT_EQ(Raw(-4096).FractionalPart(), 0.75f);
}

TEST(FixedValue, WrapsSums) {
  EXPECT_EQ(FixedValue::MaxValue + FixedValue::Epsilon, Raw(INT32_MIN));
  EXPECT_EQ(-FixedValue::MinValue, FixedValue::MaxValue);
  EXPECT_EQ(-Raw(INT32_MIN), Raw(INT32_MIN));
  EXPECT_EQ(FixedValue::TWO - 3, FixedValue::NEGONE);
  EXPECT_EQ(FixedValue::TWO - 0.5f, Raw(24576));
}

TEST(FixedValue, RoundsProductsDownAndWraps) {
  EXPECT_EQ(Raw(1) * Raw(1), Raw(0));
  EXPECT_EQ(Raw(-1) * Raw(1), Raw(-1));
  EXPECT_EQ(Raw(-1) * Raw(16383), Raw(-1));
  EXPECT_EQ(FixedValue(1.5f) * FixedValue(1.5f), FixedValue(2.25f));
  EXPECT_EQ(FixedValue::TWO * FixedValue(65536), Raw(INT32_MIN));
  EXPECT_EQ(FixedValue(4) * FixedValue(65536), FixedValue::ZERO);
}

TEST(FixedValue, RoundsQuotientsTowardZeroAndWraps) {
  EXPECT_EQ(FixedValue::ONE / FixedValue(3), Raw(5461));
  EXPECT_EQ(FixedValue::NEGONE / FixedValue(3), Raw(-5461));
  EXPECT_EQ(FixedValue::ONE / FixedValue::Epsilon, FixedValue(16384));
  EXPECT_EQ(FixedValue::SIXTEEN / FixedValue::Epsilon, FixedValue::ZERO);
  EXPECT_EQ(Raw(INT32_MIN) / FixedValue::NEGONE, Raw(INT32_MIN));
  EXPECT_THROW(FixedValue::ONE / FixedValue::ZERO, std::domain_error);
}

TEST(FixedValue, RoundsSquareRootsDown) {
  for (const int32_t raw : {0, 1, 2, 3, 4096, 16383, 16384, 32768, 1 << 28, INT32_MAX - 1, INT32_MAX}) {
    FixedValue root = Raw(raw);
    root.Sqrt();
    const int64_t square = int64_t{raw} * 16384;
    EXPECT_LE(int64_t{root.m_rawValue} * root.m_rawValue, square) << raw;
    EXPECT_GT((root.m_rawValue + int64_t{1}) * (root.m_rawValue + int64_t{1}), square) << raw;
  }
  FixedValue negative = FixedValue::NEGONE;
  try {
    negative.Sqrt();
    FAIL();
  } catch (const std::invalid_argument& error) {
    EXPECT_STREQ(error.what(), "Square roots of negative numbers not supported!");
  }
  EXPECT_EQ(negative, FixedValue::NEGONE);
}

TEST(FixedValue, ComparesByWrappedDifference) {
  EXPECT_EQ(FixedValue(3).CompareTo(FixedValue::ONE), 32768);
  EXPECT_LT(FixedValue::MaxValue.CompareTo(FixedValue::NEGONE), 0);
  EXPECT_GT(FixedValue::MaxValue, FixedValue::NEGONE);
}

TEST(FixedValue, ConvertsToText) {
  EXPECT_EQ(FixedValue::ONE.ToString(), "1");
  EXPECT_EQ(FixedValue::POINTONE.ToString(), "0.09997559");
  EXPECT_EQ(FixedValue::Epsilon.ToString(), "6.103516E-05");
  EXPECT_EQ(FixedValue(-100000.5f).ToString(), "-100000.5");
}

TEST(FixedValue, ConvertsToHexadecimalJson) {
  EXPECT_EQ(ToJson(FixedValue::ONE), Json("4000"));
  EXPECT_EQ(ToJson(FixedValue::NEGONE), Json("ffffc000"));
  EXPECT_EQ(ToJson(FixedValue::ZERO), Json("0"));
  for (const char* text : {"FFFFC000", " ffffc000 ", "00ffffc000"}) {
    EXPECT_EQ(FromJson<FixedValue>(Json(text)), FixedValue::NEGONE) << text;
  }
  for (const char* text : {"0x4000", "-4000", "+4000", "", "4g", "100000000"}) {
    EXPECT_EQ(FromJson<FixedValue>(Json(text)), FixedValue::ZERO) << text;
  }
  EXPECT_EQ(FromJson<FixedValue>(R"({"m_rawValue":-16384})"), FixedValue::NEGONE);
  for (const char* damaged : {"16384", "null", "{}", "[]", R"({"m_rawValue":4294967296})"}) {
    EXPECT_THROW(FromJson<FixedValue>(std::string(damaged)), JsonError) << damaged;
  }
}

}  // namespace
}  // namespace qorv
