/*
 * Checks angle, cone, easing, segment and wrapping helpers against numbers worked out by hand,
 * then a smoother that follows a target. The MathUtility calls depend on their arguments alone,
 * apart from the random one, while VectorSmoother carries position and velocity from one Update to
 * the next. Tolerances appear where trigonometry or gradual smoothing leaves rounding errors.
 */
#include "foundation/math/MathUtility.h"

#include <gtest/gtest.h>

#include "foundation/math/VectorSmoother.h"

namespace qorv {
namespace {

TEST(MathUtility, ChecksRangesOfAngles) {
  // The range from 350 up to 20 passes through 0, so 10 lies inside and 180 outside. -10 counts as
  // 350.
  EXPECT_TRUE(MathUtility::AngleBetween(10, 350, 20));
  EXPECT_FALSE(MathUtility::AngleBetween(180, 350, 20));
  EXPECT_TRUE(MathUtility::AngleBetween(-10, 340, 355));
  // Accepts angles near 0 as well as near 180: 357 is 3 degrees from a full turn, while 10 and 200
  // are too far from both.
  EXPECT_TRUE(MathUtility::AngleInRange(180, 5));
  EXPECT_TRUE(MathUtility::AngleInRange(357, 5));
  EXPECT_FALSE(MathUtility::AngleInRange(10, 5));
  EXPECT_FALSE(MathUtility::AngleInRange(200, 5));
}

TEST(MathUtility, LimitsDirectionsToACone) {
  const float cosine = MathUtility::CosFromDegrees(30);
  // {0, 3, 4} is about 37 degrees off forward, so it is turned to the edge of the cone and keeps
  // its length of 5.
  const Vector3 inside = MathUtility::LimitMaxDeviationAngle({0, 3, 4}, cosine, Vector3::Forward);
  EXPECT_NEAR(Angle(inside, Vector3::Forward), 30, 0.01f);
  EXPECT_NEAR(inside.Magnitude(), 5, 1e-4f);
  EXPECT_GT(inside.y, 0);
  EXPECT_EQ(MathUtility::LimitMaxDeviationAngle({0, 1, 4}, cosine, Vector3::Forward), Vector3(0, 1, 4));
  // With false the limit works the other way: 14 degrees is too close to the axis and is pushed
  // out to 30.
  const Vector3 outside = MathUtility::VecLimitDeviationAngleUtility(false, {0, 1, 4}, cosine, Vector3::Forward);
  EXPECT_NEAR(Angle(outside, Vector3::Forward), 30, 0.01f);
}

TEST(MathUtility, EasesInAndOut) {
  EXPECT_EQ(MathUtility::EaseInOutCubic(0, 10, 4, 2), 10);
  // The arguments are time, start, change and duration. A quarter of the duration gives 10 + 4 / 2
  // * 0.5^3 = 10.25, and times past the end stay at start plus change.
  EXPECT_EQ(MathUtility::EaseInOutCubic(0.5f, 10, 4, 2), 10.25f);
  EXPECT_EQ(MathUtility::EaseInOutCubic(1, 10, 4, 2), 12);
  EXPECT_EQ(MathUtility::EaseInOutCubic(5, Vector3(10, 0, 0), Vector3(4, 1, 0), 2), Vector3(14, 1, 0));
}

TEST(MathUtility, FindsNearestPointOfSegment) {
  const Vector3 start(0, 0, 0), end(10, 0, 0);
  const struct {
    Vector3 point, chosen;
    float distance, projection;
  } cases[] = {{{-3, 4, 0}, start, 5, 0}, {{13, 4, 0}, end, 5, 10}, {{6, 2, 0}, {6, 0, 0}, 2, 6}};
  for (const auto& test : cases) {
    Vector3 chosen;
    float projection;
    // Points beyond an end get that end, and the projection is clamped to 0 or 10. Both distances
    // come from a 3-4-5 triangle.
    EXPECT_EQ(MathUtility::PointToSegmentDistance(test.point, start, end, chosen, projection), test.distance);
    EXPECT_EQ(chosen, test.chosen);
    EXPECT_EQ(projection, test.projection);
  }
}

TEST(MathUtility, WrapsClampsAndBlends) {
  // A point 1 beyond the radius of 4 re-enters 1 inside the opposite side: 5 - 8 = -3.
  EXPECT_EQ(MathUtility::SphericalWrapAround({5, 0, 0}, {0, 0, 0}, 4), Vector3(-3, 0, 0));
  EXPECT_EQ(MathUtility::SphericalWrapAround({3, 0, 0}, {0, 0, 0}, 4), Vector3(3, 0, 0));
  EXPECT_EQ(MathUtility::Clamp(5, 0, 3), 3);
  // The first argument weighs the new value: 0.25 * 8 + 0.75 * 4 = 5.
  EXPECT_EQ(MathUtility::BlendIntoAccumulator(0.25f, 8.0f, 4.0f), 5);
  const Vector3 random = MathUtility::RandomUnitVectorOnXZPlane();
  EXPECT_EQ(random.y, 0);
  EXPECT_NEAR(random.Magnitude(), 1, 1e-5f);
}

TEST(VectorSmoother, ReachesTargetWithoutOvershooting) {
  VectorSmoother smoother({0, 0, 0}, {0, 0, 0});
  float last = 0;
  // Sixty frames make two seconds, several times the smoothing time of 0.3, so x has to rise in
  // every frame and still end close to 10.
  for (int frame = 0; frame < 60; ++frame) {
    const float x = smoother.Update({10, 0, 0}, 0.3f, 1 / 30.0f).x;
    EXPECT_GT(x, last);
    EXPECT_LE(x, 10);
    last = x;
  }
  EXPECT_NEAR(last, 10, 0.01f);

  // A smoothing time of 0 jumps to the target at once and leaves the velocity as it was.
  VectorSmoother jumping({0, 0, 0}, {1, 2, 3});
  EXPECT_EQ(jumping.Update({5, 5, 5}, 0, 1), Vector3(5, 5, 5));
  EXPECT_EQ(jumping.GetVelocity(), Vector3(1, 2, 3));
}

}  // namespace
}  // namespace qorv
