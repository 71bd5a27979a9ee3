/*
 * Checks how units in a town push each other apart and how walls limit such a push. TownPushTest
 * loads a town with a walking and a flying kind; its tests spawn two units, call CalculatePush and
 * read the push vectors. The last test builds its own walled yard, sets push vectors by hand and
 * lets MovementUpdate turn them into movement.
 */
#include <gtest/gtest.h>

#include "simulation/units/navigation/NodePassageRules.h"
#include "tests/simulation/units/TestBattle.h"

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

TEST_F(TownPushTest, PushesUnitWithHigherIdMore) {
  const auto first = Spawn(1, Side::Attacker, {0, 0, 0}), second = Spawn(1, Side::Attacker, {3, 0, 0});
  ASSERT_LT(first->InstanceID(), second->InstanceID());
  town->CalculatePush();
  // At a distance of 3 the units share a push of 1: 0.4 for the lower id and 0.6 for the higher
  // one. At distance 0, as in the next test, the shares add up to 4 in the same proportion.
  EXPECT_NEAR(first->PushVec().x.ToFloat(), -0.4f, 0.001f);
  EXPECT_NEAR(second->PushVec().x.ToFloat(), 0.6f, 0.001f);
  EXPECT_EQ(first->PushVec().y, FixedValue());
}

TEST_F(TownPushTest, SeparatesUnitsAtSamePositionAlongX) {
  const auto first = Spawn(1, Side::Attacker, {1, 0, 1}), second = Spawn(1, Side::Defender, {1, 0, 1});
  town->CalculatePush();
  EXPECT_NEAR(first->PushVec().x.ToFloat(), -1.6f, 0.01f);
  EXPECT_NEAR(second->PushVec().x.ToFloat(), 2.4f, 0.01f);
}

TEST_F(TownPushTest, GroundAndAirUnitsDoNotPushEachOther) {
  const auto first = Spawn(1, Side::Attacker, {0, 0, 0}), second = Spawn(2, Side::Attacker, {3, 0, 0});
  town->CalculatePush();
  EXPECT_EQ(first->PushVec().x, FixedValue());
  EXPECT_EQ(second->PushVec().x, FixedValue());
}

// Pushes a unit along the walls and into the corners of a small yard.
TEST(TownPush, DoesNotMoveUnitsThroughWalls) {
  constexpr int32_t c_half = 3;
  TestBattle yard;
  yard.AddUnitKind(1);
  yard.WallRing({-c_half, -c_half}, {c_half, c_half});
  yard.Load();
  yard.StartCombat();
  const Ref<UnitInstance> unit = yard.Spawn(1, TestBattle::Side::Attacker, TestTown::Center(0, 0));
  const NodePassageRules rules{false, 0, true};
  const auto random = New<RandomManager>();
  random->ResetSequence(1);
  const auto within = [&](int32_t a_length) { return random->NextFixed(FixedValue(-a_length), FixedValue(a_length)); };
  for (int32_t i = 0; i < 3000; ++i) {
    if (i % 10 == 0) {
      // The free space inside the ring reaches 27.5 from the middle, so 27 keeps the place inside,
      // while a target up to 60 away often lies beyond the walls.
      const FixedVector3 place = TestTown::Center(0, 0) + FixedVector3(within(27), FixedValue(), within(27));
      if (yard.Grid().IsNodeClear(place, rules)) unit->SetPosition(place);
      unit->MoveToTarget(TestTown::Center(0, 0) + FixedVector3(within(60), FixedValue(), within(60)), true, true);
    }
    const std::string before = unit->Position().ToString();
    unit->SetPushVec({within(6), within(6)});
    unit->MovementUpdate();
    const FixedVector3 after = unit->Position();
    ASSERT_TRUE(yard.Grid().IsNodeClear(after, rules)) << i << ": " << before << " to " << after.ToString();
    const IntVector2 tile = GridData::WorldToGridCoordinatesFloorInt(after.x.ToFloat(), after.z.ToFloat());
    // The wall tiles themselves are at 3, so a tile at 4 would mean that the unit has crossed the
    // ring.
    ASSERT_LE(std::max(std::abs(tile.X), std::abs(tile.Y)), c_half) << i << ": " << before;
  }
}

}  // namespace
}  // namespace qorv
