/*
 * Pins down the conventions of the vector, quaternion, matrix, box and plane types, on which code
 * that places or turns things relies. Angles are in degrees, +z is forward, +y up and +x right.
 * Rotations are mostly checked by turning a known axis and comparing the result, since two
 * different quaternions can stand for the same rotation. Degenerate input such as zero vectors,
 * opposite directions or a scale of 0 has defined results here too.
 */
#include "foundation/math/Vectors.h"

#include <gtest/gtest.h>

#include <cmath>

#include "foundation/json/JsonRecords.h"

namespace qorv {
namespace {

constexpr float c_near = 1e-4f;

// Compares by distance, so one tolerance covers the three components together. The message prints
// both vectors because the macro would show just the distance.
void ExpectNear(Vector3 a_actual, Vector3 a_expected, float a_near = c_near) {
  EXPECT_LT(Distance(a_actual, a_expected), a_near)
      << a_actual.x << " " << a_actual.y << " " << a_actual.z << " instead of " << a_expected.x << " " << a_expected.y
      << " " << a_expected.z;
}

TEST(Vectors, RotatesByConvention) {
  ExpectNear(Quaternion::FromEuler({0, 90, 0}) * Vector3::Forward, Vector3::Right);
  ExpectNear(Quaternion::FromEuler({-90, 0, 0}) * Vector3::Forward, Vector3::Up);
  ExpectNear(Quaternion::FromEuler({0, 0, 90}) * Vector3::Right, Vector3::Up);
  // Rotates about z first, then x, then y: +x becomes +y, then +z, then +x again.
  ExpectNear(Quaternion::FromEuler({90, 90, 90}) * Vector3::Right, Vector3::Right);
  // A product applies its right factor first, so this turns by 40 about y and then by 30 about x,
  // like the two separate steps below.
  const Quaternion yawThenPitch = Quaternion::FromEuler({30, 0, 0}) * Quaternion::FromEuler({0, 40, 0});
  ExpectNear(yawThenPitch * Vector3::Forward,
             Quaternion::FromEuler({30, 0, 0}) * (Quaternion::FromEuler({0, 40, 0}) * Vector3::Forward));
}

TEST(Vectors, ConvertsToAndFromEulerAngles) {
  // ToEuler has to return the very angles given, so they lie from 0 up to 360 and no pitch goes
  // past straight up or down. Pitches of 90 and 270 are the poles, where yaw and roll turn about
  // the same axis.
  for (const Vector3 angles : {Vector3(10, 20, 30), Vector3(350, 200, 181), Vector3(0, 0, 0), Vector3(90, 35, 0),
                               Vector3(270, 90, 0), Vector3(0, 270, 0)}) {
    // The angles are compared as plain numbers, so a result of 359.99 instead of 0 would fail.
    ExpectNear(Quaternion::FromEuler(angles).ToEuler(), angles, 1e-2f);
  }
  // If a rotation looks straight down, its roll is included in the yaw.
  ExpectNear(Quaternion::FromEuler({90, 50, 20}).ToEuler(), {90, 30, 0}, 1e-2f);
}

TEST(Vectors, LooksInDirection) {
  // The directions need not have unit length. Straight up and down are included because there the
  // usual up vector is parallel to the direction and can't settle the roll.
  for (const Vector3 direction : {Vector3(1, 0, 0), Vector3(0, 0, -5), Vector3(-1, 2, -3), Vector3(0, 1, 0),
                                  Vector3(0, -1, 0), Vector3(-1, -0.1f, 0.1f)}) {
    const Quaternion look = Quaternion::Look(direction);
    ExpectNear(look * Vector3::Forward, direction.Normalized());
    // Looking must not turn the head upside down. For vertical directions y is about 0, hence the
    // small allowance below it.
    EXPECT_GE((look * Vector3::Up).y, -c_near);
    ExpectNear(Quaternion::Between(Vector3::Forward, direction) * Vector3::Forward, direction.Normalized());
  }
  // Opposite vectors have no unique axis between them, as their cross product is zero. Any
  // perpendicular axis will do, so just the turned vector is checked.
  ExpectNear(Quaternion::Between(Vector3::Up, -Vector3::Up) * Vector3::Up, -Vector3::Up);
}

TEST(Vectors, ReturnsIdentityForZeroVectors) {
  // Zero vectors have no direction to divide out, so these calls give the identity, zero or an
  // angle of 0 rather than NaN.
  EXPECT_EQ(Quaternion::Look(Vector3::Zero), Quaternion::Identity);
  EXPECT_EQ(Quaternion::Between(Vector3::Zero, Vector3::Up), Quaternion::Identity);
  EXPECT_EQ(Quaternion::FromAxis(Vector3::Zero, 90), Quaternion::Identity);
  EXPECT_EQ(Vector3::Zero.Normalized(), Vector3::Zero);
  EXPECT_EQ(Angle(Vector3::Zero, Vector3::Up), 0);
}

TEST(Vectors, Interpolates) {
  EXPECT_EQ(Lerp(2.0f, 4.0f, 1.5f), 4);
  EXPECT_EQ(LerpUnclamped(2.0f, 4.0f, 1.5f), 5);
  EXPECT_EQ(Lerp(Color::Clear, Color::White, 0.5f), Color(0.5f, 0.5f, 0.5f, 0.5f));
  // 0.25^2 * (3 - 2 * 0.25) = 0.15625. Positions past 1 are clamped.
  EXPECT_EQ(SmoothStep(0, 1, 0.25f), 0.15625f);
  EXPECT_EQ(SmoothStep(0, 1, 2), 1);

  const Quaternion quarter = Quaternion::FromEuler({0, 90, 0});
  // Negating all four components gives the same rotation. The blend must still take the short way
  // to 45 degrees, so it has to allow for the sign.
  const Quaternion sameQuarter(-quarter.x, -quarter.y, -quarter.z, -quarter.w);
  ExpectNear(LerpUnclamped(Quaternion::Identity, quarter, 0.5f).ToEuler(), {0, 45, 0}, 1e-2f);
  ExpectNear(LerpUnclamped(Quaternion::Identity, sameQuarter, 0.5f).ToEuler(), {0, 45, 0}, 1e-2f);
  // Going past the end continues the turn. Even steps would give 108 degrees, but the test accepts
  // anything above 95.
  EXPECT_GT(LerpUnclamped(Quaternion::Identity, quarter, 1.2f).ToEuler().y, 95);
}

TEST(Vectors, CalculatesShortestRotation) {
  // The result is the signed shorter way, above -180 and up to 180, so a half turn is +180 in both
  // directions. Full turns drop out: 725 - 2 * 360 = 5.
  EXPECT_EQ(DeltaAngle(350, 10), 20);
  EXPECT_EQ(DeltaAngle(10, 350), -20);
  EXPECT_EQ(DeltaAngle(0, 180), 180);
  EXPECT_EQ(DeltaAngle(180, 0), 180);
  EXPECT_EQ(DeltaAngle(0, 725), 5);
}

TEST(Vectors, EncapsulatesPointsAndBoxes) {
  // The constructor takes centre and full size, so this box reaches from 0 to 2 on each axis. The
  // later one reaches from -1 to 1 and moves the minimum.
  Bounds box({1, 1, 1}, {2, 2, 2});
  box.Encapsulate(Vector3(4, 1, 1));
  EXPECT_EQ(box, Bounds::FromCorners({0, 0, 0}, {4, 2, 2}));
  box.Encapsulate(Bounds({0, 0, 0}, {2, 2, 2}));
  EXPECT_EQ(box.Min(), Vector3(-1, -1, -1));
  // Points on the border count as inside.
  EXPECT_TRUE(box.Contains({4, 2, 2}));
  EXPECT_FALSE(box.Contains({4.1f, 2, 2}));
}

TEST(Vectors, TransformsAndInverts) {
  // Scales first, then rotates, then moves: {1, 1, 1} becomes {2, 3, 4}, then {4, 3, -2}, then
  // {14, 3, -7}. Direction leaves out the move but keeps the scale.
  const Matrix4x4 placement = Matrix4x4::FromPlacement({10, 0, -5}, Quaternion::FromEuler({0, 90, 0}), {2, 3, 4});
  ExpectNear(placement.Point({1, 1, 1}), {10 + 4, 3, -5 - 2});
  ExpectNear(placement.Direction({0, 0, 1}), {4, 0, 0});
  ExpectNear((placement.Inverse() * placement).Point({7, 8, 9}), {7, 8, 9});
  // A scale of 0 flattens space and can't be undone. The 0 in the last corner, where a real
  // inverse of a placement has 1, tells the two apart.
  EXPECT_EQ(Matrix4x4::FromPlacement({}, {}, {1, 0, 1}).Inverse()(3, 3), 0);
}

TEST(Vectors, IntersectsRayWithPlane) {
  const Plane ground(Vector3::Up, 0.0f);
  float distance = -1;
  EXPECT_TRUE(ground.Raycast({{0, 5, 0}, {0, -1, 0}}, distance));
  EXPECT_EQ(distance, 5);
  // The distance is written even when the result is false: negative if the plane lies behind the
  // ray, 0 if the ray runs parallel to it.
  EXPECT_FALSE(ground.Raycast({{0, 5, 0}, {0, 1, 0}}, distance));
  EXPECT_EQ(distance, -5);
  EXPECT_FALSE(ground.Raycast({{0, 5, 0}, {1, 0, 0}}, distance));
  EXPECT_EQ(distance, 0);
}

TEST(Vectors, ConvertsToAndFromJson) {
  const Bounds box({1, 2, 3}, {4, 4, 0.5f});
  // JSON holds half the size as extents, so 4 becomes 2 and 0.5 becomes 0.25.
  EXPECT_EQ(ToJson(box).ToText(), R"({"center":{"x":1.0,"y":2.0,"z":3.0},"extents":{"x":2.0,"y":2.0,"z":0.25}})");
  EXPECT_EQ(FromJson<Bounds>(ToJson(box)), box);
  // The missing b is read as 0.
  EXPECT_EQ(FromJson<Color>(R"({"r":1,"g":0.5,"a":1})"), Color(1, 0.5f, 0));
}

}  // namespace
}  // namespace qorv
