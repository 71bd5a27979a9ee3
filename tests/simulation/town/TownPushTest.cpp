#include <gtest/gtest.h>

#include "simulation/units/TestBattle.h"

namespace qorv {
namespace {

struct TownPushTest : testing::Test, TestBattle {
  UnitTemplate& ground = AddUnitKind(1);
  UnitTemplate& flying = AddUnitKind(2);

  TownPushTest() {
    flying.MovementType = EMovementType::Air;
    Load();
    StartCombat();
  }
};

TEST_F(TownPushTest, TheYoungerOneGivesWayMore) {
  const auto first = Spawn(1, Side::Attacker, {0, 0, 0}), second = Spawn(1, Side::Attacker, {3, 0, 0});
  ASSERT_LT(first->InstanceID(), second->InstanceID());
  town->CalculatePush();
  EXPECT_NEAR(first->PushVec().x.ToFloat(), -0.4f, 0.001f);
  EXPECT_NEAR(second->PushVec().x.ToFloat(), 0.6f, 0.001f);
  EXPECT_EQ(first->PushVec().y, FixedValue());
}

TEST_F(TownPushTest, WhoStandsOnOnePointPartsAlongX) {
  const auto first = Spawn(1, Side::Attacker, {1, 0, 1}), second = Spawn(1, Side::Defender, {1, 0, 1});
  town->CalculatePush();
  EXPECT_NEAR(first->PushVec().x.ToFloat(), -1.6f, 0.01f);
  EXPECT_NEAR(second->PushVec().x.ToFloat(), 2.4f, 0.01f);
}

TEST_F(TownPushTest, GroundAndAirDoNotTouch) {
  const auto first = Spawn(1, Side::Attacker, {0, 0, 0}), second = Spawn(2, Side::Attacker, {3, 0, 0});
  town->CalculatePush();
  EXPECT_EQ(first->PushVec().x, FixedValue());
  EXPECT_EQ(second->PushVec().x, FixedValue());
}

}  // namespace
}  // namespace qorv
