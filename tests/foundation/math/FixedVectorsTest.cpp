#include "foundation/math/FixedVectors.h"

#include <gtest/gtest.h>

#include "foundation/json/JsonRecords.h"
#include "foundation/math/FixedPlane.h"
#include "tests/foundation/math/Raw.h"

namespace qorv {
namespace {

static_assert(sizeof(FixedVector2) == 8 && sizeof(FixedVector3) == 12);

// Multiplying by an integer must not compile, because it would convert to float. A 64-bit integer would be truncated.
template <class A, class B>
concept CanMultiply = requires(A a, B b) { a* b; };
static_assert(CanMultiply<FixedVector2, float> && !CanMultiply<FixedVector2, int> && !CanMultiply<int, FixedVector3>);
static_assert(std::constructible_from<FixedValue, int32_t> && !std::constructible_from<FixedValue, int64_t>);

TEST(FixedVectors, CalculatesLengthsWithLimits) {
  const struct {
    FixedVector2 vector;
    FixedValue length, square;
  } cases[] = {
      {{3, 4}, FixedValue(5), FixedValue(25)},
      {{1, 1}, Raw(23170), FixedValue::TWO},
      {{0, 0}, FixedValue::ZERO, FixedValue::ZERO},
      {Raw(1, 0), FixedValue::Epsilon, FixedValue::Epsilon},
      {Raw(127, -127), FixedValue::Epsilon, FixedValue::Epsilon},
      {Raw(128, 0), Raw(128), FixedValue::Epsilon},
      {{362, 0}, FixedValue(362), FixedValue(362 * 362)},
      {{363, 0}, FixedValue(363), FixedValue::MaxValue},
      {Raw(363 * 16384 + 15, 0), FixedValue(363), FixedValue::MaxValue},  // the lowest 4 bits are lost
      {{5792, 0}, FixedValue(5792), FixedValue::MaxValue},
      {{0, -5793}, FixedValue::MaxValue, FixedValue::MaxValue},
  };
  for (const auto& test : cases) {
    EXPECT_EQ(test.vector.Magnitude(), test.length) << test.vector.ToString();
    EXPECT_EQ(test.vector.SqrMagnitude(), test.square) << test.vector.ToString();
    EXPECT_EQ(test.vector.x_y().Magnitude(), test.length) << test.vector.ToString();
  }
  EXPECT_EQ(FixedVector3(100, 100, 100).Magnitude(), FixedValue(173.205078125f));
  EXPECT_EQ(FixedVector2::Distance({1, 1}, {4, 5}), FixedValue(5));
}

TEST(FixedVectors, Normalises) {
  FixedVector2 unit = Raw(7, 7);
  EXPECT_FALSE(Raw(127, 0).Normalize(unit));
  EXPECT_EQ(unit, Raw(7, 7));
  EXPECT_TRUE(FixedVector2(3, 4).Normalize(unit));
  EXPECT_EQ(unit, Raw(9830, 13107));
  EXPECT_TRUE(Raw(16384, 100).Normalize(unit));
  EXPECT_EQ(unit, FixedVector2(1, 0));

  FixedVector3 direction(0, -7, 0);
  direction.Normalize();
  EXPECT_EQ(direction, FixedVector3::DOWN);
}

TEST(FixedVectors, RoundsDifferentlyForFloatAndFixedFactors) {
  EXPECT_EQ(FixedVector2(1, 0) * -1.0f, Raw(-16383, 0));
  EXPECT_EQ(FixedVector2(1, 0) * FixedValue::NEGONE, Raw(-16384, 0));
  EXPECT_EQ(0.5f * FixedVector2(-1, 0), Raw(-8191, 0));
}

TEST(FixedVectors, AccumulatesStepsExactly) {
  FixedVector2 step(3, 4);
  step.Normalize();
  step = step * FixedValue::POINTONE;
  EXPECT_EQ(step, Raw(982, 1310));
  FixedVector2 position;
  for (int tick = 0; tick < 30; ++tick) position += step;
  EXPECT_EQ(ToJson(position), Json("7314,9984"));
}

TEST(FixedVectors, RotatesInDirectionOfGrowingAngles) {
  EXPECT_EQ(FixedVector2::Forward(0), FixedVector2(0, 1));
  EXPECT_EQ(FixedVector2::Forward(0).Spin90(), FixedVector2::Forward(1024));
  EXPECT_EQ(FixedVector2::Forward(418), Raw(9800, 13130));
  EXPECT_EQ(FixedVector3::Forward(512), FixedVector3(Raw(11585), Raw(0), Raw(11585)));
  EXPECT_EQ(FixedVector3(1, 5, 2).Spin90(), FixedVector3(2, 5, -1));
  EXPECT_EQ(FixedVector3(1, 5, 2).Spin90().Spin180(), FixedVector3(1, 5, 2).Spin270());
  EXPECT_EQ(FixedVector3::Cross({1, 0, 0}, {0, 1, 0}), FixedVector3(0, 0, 1));
}

TEST(FixedVectors, CalculatesHashAndText) {
  EXPECT_EQ(Raw(24576, -8192).GetHashCode(), -14);
  EXPECT_EQ(FixedVector3(1.5f, 0.0f, 2.0f).ToString(), "(1.5, 0, 2)");
}

TEST(FixedVectors, ConvertsToAndFromJson) {
  EXPECT_EQ(ToJson(FixedVector2(1, -1)), Json("4000,ffffc000"));
  EXPECT_EQ(ToJson(FixedVector3(1, -1, 0)), Json("4000,ffffc000,0"));
  EXPECT_EQ(FromJson<FixedVector3>(Json("4000, ffffc000 ,zz")), FixedVector3(1, -1, 0));
  EXPECT_EQ(FromJson<FixedVector2>(Json("4000,0,7")), FixedVector2(1, 0));
  EXPECT_EQ(FromJson<FixedVector2>(R"({"x":{"m_rawValue":16384},"y":{"m_rawValue":0}})"), FixedVector2(1, 0));
  for (const char* damaged : {R"("4000")", "7", R"({"x":{"m_rawValue":1}})"}) {
    EXPECT_THROW(FromJson<FixedVector2>(std::string(damaged)), JsonError) << damaged;
  }
}

TEST(FixedPlane, IntersectsRayWithPlane) {
  const FixedPlane plane({0, 0, 0}, {0, 0, 1}, {0, 1, 0});
  EXPECT_EQ(plane.normal, QuadPoint(FixedValue::NEGONE, FixedValue::ZERO));
  EXPECT_EQ(plane.GetDistanceToPoint(QuadPoint(FixedVector2(-2, 0))), FixedValue::TWO);
  EXPECT_TRUE(plane.GetSide(QuadPoint(FixedVector2(-2, 0))));
  EXPECT_FALSE(plane.GetSide(QuadPoint(FixedVector2(2, 0))));

  const QuadPoint start(FixedVector2(5, 0));
  FixedValue enter;
  EXPECT_TRUE(plane.Raycast({start, QuadPoint(FixedVector2(-1, 0))}, enter));
  EXPECT_EQ(enter, FixedValue(5));
  EXPECT_FALSE(plane.Raycast({start, QuadPoint(FixedVector2(1, 0))}, enter));
  EXPECT_FALSE(plane.Raycast({start, QuadPoint(FixedVector2(0, 1))}, enter));
  EXPECT_EQ(enter, FixedValue::ZERO);

  const FixedPlane none({0, 0, 0}, {1, 1, 1}, {2, 2, 2});
  EXPECT_EQ(none.normal, QuadPoint::ZERO);
}

TEST(FixedRay, NormalisesDirectionsUpToALimit) {
  const auto direction = [](FixedVector2 a_direction) {
    return FixedVector2(FixedRay(QuadPoint::ZERO, QuadPoint(a_direction)).direction);
  };
  EXPECT_EQ(direction({3, 4}), Raw(9830, 13107));
  // Scaled by the root of the squared length, which has a lower limit.
  EXPECT_EQ(direction(Raw(100, 0)), Raw(12800, 0));
  EXPECT_GT(direction({724, 0}).Magnitude(), FixedValue(1.9f));
}

}  // namespace
}  // namespace qorv
