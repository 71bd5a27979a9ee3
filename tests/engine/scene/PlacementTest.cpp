/*
 * Checks how a SceneObject derives its world position, rotation and scale from its own local
 * values and those of its parents. Each test starts with a fresh parent and child from the
 * fixture, sets some values on one side and reads the result on the other, so both directions of
 * the conversion are covered. Comparisons use a small tolerance, except where a value must come
 * back exactly.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/scene/SceneObject.h"

namespace qorv {
namespace {

void ExpectNear(Vector3 a_value, Vector3 a_expected) {
  EXPECT_LT(Distance(a_value, a_expected), 1e-4f) << a_value.x << " " << a_value.y << " " << a_value.z;
}

struct PlacementTest : testing::Test {
  SceneObject* parent = SceneObject::New("parent");
  SceneObject* child = SceneObject::New("child", parent);
};

TEST_F(PlacementTest, AppliesPlacementOfParent) {
  parent->SetPosition({1, 2, 3});
  parent->SetAngles({0, 90, 0});
  parent->SetLocalScale({2, 2, 2});
  child->SetLocalPosition({0, 0, 1});
  // The local point (0, 0, 1) is scaled to (0, 0, 2), turned to (2, 0, 0) and then moved by (1, 2,
  // 3).
  ExpectNear(child->Position(), {3, 2, 3});  // a yaw of 90 degrees points along +x
  ExpectNear(child->Forward(), {1, 0, 0});
  ExpectNear(child->WorldScale(), {2, 2, 2});
  ExpectNear(child->PointToLocal(child->PointToWorld({4, 5, 6})), {4, 5, 6});
  ExpectNear(child->VectorToWorld({0, 0, 1}), {2, 0, 0});

  const uint32_t version = child->PlacementVersion();
  EXPECT_EQ(child->PlacementVersion(), version);
  parent->SetPosition({0, 0, 0});
  // Reading the version leaves it unchanged, but moving the parent must raise the version of the
  // child too.
  EXPECT_GT(child->PlacementVersion(), version);
  child->SetPosition({5, 0, 0});
  // The offset (5, 0, 0) turned back by 90 degrees is (0, 0, 5), and the scale of 2 halves it.
  ExpectNear(child->LocalPosition(), {0, 0, 2.5f});
}

TEST_F(PlacementTest, KeepsWorldOrLocalPlacementForNewParent) {
  parent->SetPosition({10, 0, 0});
  parent->SetAngles({0, 90, 0});
  parent->SetLocalScale({2, 2, 2});
  SceneObject* guest = SceneObject::New("guest");
  guest->SetPosition({1, 1, 1});
  guest->SetAngles({0, 45, 0});
  guest->SetParent(parent, Keep::World);
  ExpectNear(guest->Position(), {1, 1, 1});
  ExpectNear(guest->Angles(), {0, 45, 0});
  ExpectNear(guest->WorldScale(), {1, 1, 1});
  guest->SetLocalPosition({1, 0, 0});
  guest->SetParent(nullptr, Keep::Local);
  // Keep::Local carries the local position over unchanged, so the comparison can be exact.
  EXPECT_EQ(guest->Position(), Vector3(1, 0, 0));
}

// The content of lists is scaled only along x and y, with a z scale of 0.
TEST_F(PlacementTest, ConvertsPositionsWithZeroDepthScale) {
  parent->SetPosition({10, 20, 0});
  parent->SetLocalScale({2, 4, 0});
  child->SetPosition({14, 28, 0});
  // (14 - 10) / 2 = 2 and (28 - 20) / 4 = 2; z must give 0 instead of a division by zero.
  ExpectNear(child->LocalPosition(), {2, 2, 0});
  ExpectNear(child->PointToLocal({16, 32, 5}), {1, 1, 0});
  SceneObject* guest = SceneObject::New("guest");
  guest->SetPosition({3, 4, 0});
  guest->SetParent(child, Keep::World);
  ExpectNear(guest->Position(), {3, 4, 0});
}

// Buildings store their angle as a truncated integer, so 90 must not become 89.
TEST_F(PlacementTest, ReturnsAnglesAsTheyWereSet) {
  SceneObject* mesh = SceneObject::New("mesh", child);
  for (int step = 0; step < 4; ++step) {
    parent->SetAngles({0, 0, 0});
    parent->Turn(Vector3::Up, static_cast<float>(90 * step));
    EXPECT_EQ(parent->Angles().y, 90 * step);
    EXPECT_EQ(mesh->Angles().y, 90 * step);
  }
  // Angles are returned as given, not wrapped into 0 to 360 or recalculated from the rotation.
  parent->SetLocalAngles({-10, 370, 0.1f});
  EXPECT_EQ(parent->LocalAngles(), Vector3(-10, 370, 0.1f));
}

TEST_F(PlacementTest, LookAtOwnPositionGivesIdentity) {
  parent->SetPosition({1, 2, 3});
  parent->LookAt({1, 2, 3});
  // The direction to the own position has no length, so there is nothing to turn towards.
  EXPECT_EQ(parent->Rotation(), Quaternion::Identity);
  parent->LookAt({1, 2, -3});
  ExpectNear(parent->Forward(), {0, 0, -1});
  parent->SetLocalScale({0, 0, 0});
  child->SetPosition({1, 1, 1});
  EXPECT_FALSE(std::isnan(child->Position().x));
}

}  // namespace
}  // namespace qorv
