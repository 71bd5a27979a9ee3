#include "foundation/math/FixedMath.h"
#include "tests/foundation/math/Raw.h"

#include <gtest/gtest.h>

namespace qorv {
namespace {

constexpr FixedValue c_one = FixedValue::ONE;
constexpr FixedValue c_negOne = FixedValue::NEGONE;
constexpr FixedValue c_zero = FixedValue::ZERO;

TEST(FixedMath, CalculatesSineAndCosine) {
  EXPECT_EQ(FixedMath::Sin(1024), c_one);
  EXPECT_EQ(FixedMath::Sin(-1024), Raw(-16383));
  EXPECT_EQ(FixedMath::Sin(4096 + 512), Raw(11585));
  EXPECT_EQ(FixedMath::Cos(0), c_one);
  EXPECT_EQ(FixedMath::Cos(2048), Raw(-16383));
  EXPECT_EQ(FixedMath::Cos(INT32_MAX), FixedMath::Sin(1023));
}

TEST(FixedMath, CalculatesArcsineAndArccosineBySearch) {
  const struct {
    FixedValue value;
    int32_t asin, acos;
  } cases[] = {
      {c_one, 1028, 4},   {c_zero, 2048, 1024}, {c_negOne, 3071, 2047}, {FixedValue::POINTFIVE, 1706, 682},
      {Raw(16385), 0, 0}, {Raw(-16385), 0, 0},
  };
  for (const auto& test : cases) {
    EXPECT_EQ(FixedMath::Asin(test.value), test.asin) << test.value.ToString();
    EXPECT_EQ(FixedMath::Acos(test.value), test.acos) << test.value.ToString();
  }
}

TEST(FixedMath, CalculatesArctangent) {
  const struct {
    FixedValue y, x;
    int32_t angle;
  } cases[] = {
      {c_one, c_one, 512},
      {c_one, c_zero, 1024},
      {c_negOne, c_zero, -1024},
      {c_zero, c_one, 0},
      {c_zero, c_negOne, 2048},
      {Raw(-1), c_negOne, -2048},
      {c_negOne, c_negOne, -1536},
      {c_one, c_negOne, 1536},
      {c_zero, c_zero, 0},
      {Raw(1), Raw(1), 512},
      {Raw(3), Raw(1), 814},
      {FixedValue(1), FixedValue(2), 300},
      {FixedValue(3), FixedValue(4), 418},
      {FixedValue(100), FixedValue(1), 1018},
  };
  for (const auto& test : cases) {
    EXPECT_EQ(FixedMath::Atan2(test.y, test.x), test.angle) << test.y.ToString() << " " << test.x.ToString();
  }
}

TEST(FixedMath, CalculatesAbsoluteValueAndSign) {
  EXPECT_EQ(FixedMath::Abs(c_negOne), c_one);
  EXPECT_EQ(FixedMath::Abs(Raw((1 << 28) + 1)), Raw((1 << 28) + 3));
  EXPECT_EQ(FixedMath::Abs(FixedValue::MaxValue), Raw(-INT32_MAX));
  FixedValue exact = FixedValue::MinValue;
  exact.Abs();
  EXPECT_EQ(exact, FixedValue::MaxValue);

  EXPECT_EQ(FixedMath::Sign(Raw(5)), c_one);
  EXPECT_EQ(FixedMath::Sign(Raw(-5)), c_negOne);
  EXPECT_EQ(FixedMath::Sign(Raw(INT32_MIN)), c_zero);
}

TEST(FixedMath, RoundsToIntegers) {
  const struct {
    float value, round, floor, ceiling;
  } cases[] = {{0.5f, 1, 0, 1}, {0.25f, 0, 0, 1}, {2, 2, 2, 2}};
  for (const auto& test : cases) {
    EXPECT_EQ(FixedMath::Round(test.value), FixedValue(test.round)) << test.value;
    EXPECT_EQ(FixedMath::Floor(test.value), FixedValue(test.floor)) << test.value;
    EXPECT_EQ(FixedMath::Ceiling(test.value), FixedValue(test.ceiling)) << test.value;
  }
  EXPECT_EQ(FixedMath::Round(Raw(-8192)), c_zero);
  EXPECT_EQ(FixedMath::Round(Raw(-24576)), c_negOne);
  EXPECT_EQ(FixedMath::Floor(Raw(-4096)), c_negOne);
  EXPECT_EQ(FixedMath::Ceiling(Raw(-4096)), c_zero);
  EXPECT_EQ(FixedMath::Ceiling(FixedValue::MaxValue), Raw(INT32_MIN));
  EXPECT_EQ(FixedMath::Round(FixedValue::MaxValue), Raw(INT32_MIN));
}

TEST(FixedMath, ClampsAndInterpolates) {
  EXPECT_EQ(FixedMath::Clamp(FixedValue(5), FixedValue(10), c_one), FixedValue(10));
  EXPECT_EQ(FixedMath::Lerp(c_zero, c_one, FixedValue::POINTFIVE), FixedValue::POINTFIVE);
  EXPECT_EQ(FixedMath::Lerp(Raw(-1), c_zero, FixedValue::POINTFIVE), Raw(-1));
  EXPECT_EQ(FixedMath::Lerp(Raw(1), c_zero, FixedValue::POINTFIVE), c_zero);
  EXPECT_EQ(FixedMath::Lerp(c_zero, c_one, FixedValue(3)), c_one);
}

TEST(FixedMath, ConvertsDegreesAndCalculatesRotations) {
  EXPECT_EQ(FixedMath::ToFixedAngle(-90.0f), -1024);
  EXPECT_EQ(FixedMath::ToFixedAngle(359.9f), 4094);
  EXPECT_EQ(FixedMath::ToFixedAngle(FixedValue(10)), 113);
  EXPECT_EQ(FixedMath::ToFixedAngle(FixedValue(32)), -365);
  EXPECT_EQ(FixedMath::ToFixedAngle(FixedValue(90)), 295);
  EXPECT_EQ(FixedMath::ToDeg(1), 0.087890625f);

  EXPECT_EQ(FixedMath::DeltaAngle(0, 2048), 2048);
  EXPECT_EQ(FixedMath::DeltaAngle(0, 2049), -2047);
  EXPECT_EQ(FixedMath::DeltaAngle(100, 4000), -196);
  EXPECT_EQ(FixedMath::DeltaAngle(0, 8000), 3904);
}

TEST(FixedMath, RoundsSmallNormalComponentsToZero) {
  EXPECT_EQ(FixedMath::SafeNormalComponent(Raw(127), c_one), c_zero);
  EXPECT_EQ(FixedMath::SafeNormalComponent(Raw(128), c_one), Raw(128));
  EXPECT_EQ(FixedMath::SafeNormalComponent(Raw(-200), c_one), Raw(-200));
}

}  // namespace
}  // namespace qorv
