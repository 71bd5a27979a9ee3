/*
 * Checks how units turn, walk, jump and get around obstacles. The units have their own logic
 * stopped, so they move when a test gives an order or a push and then advances the battle or calls
 * MovementUpdate. Tests with obstacles build a second battle, because the fixture's battle is
 * already loaded as an empty town. A full turn has 4096 steps: 0 faces along z, 1024 along x and
 * 2048 against z.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "tests/simulation/units/TestBattle.h"

namespace qorv {

using Side = TargetableInstance::BattleSide;

namespace {

struct UnitMovementTest : testing::Test {
  // Runs after the members are initialized, so the kind is added before the town is loaded.
  UnitMovementTest() { battle.Load(); }
  Ref<UnitInstance> Add(FixedVector3 a_position = {0, 0, 0}) {
    const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, a_position);
    unit->IsLogicStopped = true;  // only moves when the test calls MoveToTarget
    return unit;
  }
  TestBattle battle;
  UnitTemplate& kind = battle.AddUnitKind(1);
};

}  // namespace

TEST_F(UnitMovementTest, TurnsTowardsPathBeforeWalking) {
  const Ref<UnitInstance> unit = Add();
  int completed = 0;
  unit->OnMoveComplete.Add(nullptr, [&] { ++completed; });
  ASSERT_TRUE(unit->MoveToTarget({110, 0, 0}, true, false));

  battle.Tick();
  // The unit turns on the spot by up to 136 per tick. Eight ticks would give 1088, so the last
  // step is cut to reach exactly 1024, and walking begins in the ninth tick.
  EXPECT_EQ(unit->Rotation(), 136);
  battle.Ticks(7);
  EXPECT_EQ(unit->Rotation(), 1024);
  EXPECT_EQ(unit->Position(), FixedVector3());
  battle.Tick();
  EXPECT_EQ(unit->Position().x.m_rawValue, 6006);
  battle.Ticks(298);
  EXPECT_EQ(unit->Position().x.m_rawValue, 299 * 6006);
  EXPECT_TRUE(unit->MovingToLocation());
  EXPECT_EQ(completed, 0);
  // This tick reports the arrival without a further step.
  battle.Tick();
  EXPECT_EQ(completed, 1);
  EXPECT_FALSE(unit->MovingToLocation());
  EXPECT_EQ(unit->Position().x.m_rawValue, 299 * 6006);
}

TEST_F(UnitMovementTest, TurningSpeedDependsOnWalkingSpeed) {
  // The turn speed is per second: 1023.6875 over 30 ticks gives about 34 per frame, and the
  // stationary rate is four times as high.
  EXPECT_EQ(kind.MaxTurnSpeed(), FixedValue(1023.6875f));
  EXPECT_EQ(kind.MaxTurnPerFrame().ToInt(), 34);
  EXPECT_EQ(kind.MaxStationaryTurnPerFrame().ToInt(), 136);
  EXPECT_EQ(kind.InverseMovingTurnAngleRange().m_rawValue, 16);
}

TEST_F(UnitMovementTest, TurnsInPlace) {
  const Ref<UnitInstance> unit = Add();
  bool turned = false;
  unit->OnTurnComplete.Add(nullptr, [&] { turned = true; });
  unit->TurnToFaceTarget({0, 0, -50});
  const int32_t ticks = battle.TicksUntil([&] { return turned; });
  // The half turn of 2048 uses the lower rate of 34 here: 60 full steps and the two extra ticks
  // make 62.
  EXPECT_EQ(ticks, 2048 / 34 + 2);  // one tick for the remaining angle, and one to detect the end
  EXPECT_EQ(std::abs(unit->Rotation()), 2048);
  EXPECT_EQ(unit->Position(), FixedVector3());
}

TEST_F(UnitMovementTest, DropsPushWhilePaused) {
  const Ref<UnitInstance> unit = Add();
  unit->SetPushVec({FixedValue(1), FixedValue(0)});
  unit->SetPaused(true);
  // The paused update discards the push, so it does not take effect later.
  unit->MovementUpdate();
  unit->SetPaused(false);
  unit->MovementUpdate();
  EXPECT_EQ(unit->Position(), FixedVector3());
  unit->SetPushVec({FixedValue(1), FixedValue(0)});
  unit->MovementUpdate();
  EXPECT_EQ(unit->Position(), FixedVector3(1, 0, 0));
}

TEST_F(UnitMovementTest, JumpRunsThroughAllPhases) {
  const Ref<UnitInstance> unit = Add();
  unit->JumpStartDuration = FixedValue(0.5f);
  unit->StartJump();
  EXPECT_FALSE(unit->ReadyToLand());
  // Half a second is 15 ticks, and the unit is ready to land after 17.
  EXPECT_EQ(battle.TicksUntil([&] { return unit->ReadyToLand(); }), 17);
  unit->EndJump(false);
  EXPECT_TRUE(unit->Jumping());
  battle.Tick();  // JumpEndDuration is 0
  EXPECT_FALSE(unit->Jumping());
}

TEST_F(UnitMovementTest, ReturnsDefaultsWithoutWaypoint) {
  const Ref<UnitInstance> unit = Add();
  EXPECT_EQ(unit->WaypointPos(), FixedVector3());
  EXPECT_FALSE(unit->WaypointNode());
  EXPECT_TRUE(std::isnan(unit->IdealYaw()));
  EXPECT_TRUE(unit->PathingFailed());
  EXPECT_EQ(UnitInstance::SimplePow(FixedValue(2), 10), FixedValue(1024));
  EXPECT_EQ(UnitInstance::SimplePow(FixedValue(2), 0), FixedValue(1));
}

TEST_F(UnitMovementTest, WalksAroundBuildings) {
  TestBattle other;
  other.AddUnitKind(1);
  other.Record(TestTown::House3, {2, -1});
  other.Load();
  const Ref<UnitInstance> unit = other.Spawn(1, Side::Attacker, TestTown::Center(0, 0));
  unit->IsLogicStopped = true;
  const FixedVector3 goal = TestTown::Center(7, 0);
  ASSERT_TRUE(unit->MoveToTarget(goal, false, false));
  bool leftTheLine = false;
  const int32_t ticks = other.TicksUntil([&] {
    // The condition also samples the path. A deviation of more than 11, the width of a tile, shows
    // that the unit went around the house.
    leftTheLine |= FixedMath::Abs(unit->Position().z - goal.z) > FixedValue(11);
    return !unit->MovingToLocation();
  });
  EXPECT_GT(ticks, 0);
  EXPECT_TRUE(leftTheLine);
  EXPECT_LT((unit->Position() - goal).Magnitude(), FixedValue(1));
}

// Units that push each other, or turn early, leave their path. Then a wall may be in their way.
TEST_F(UnitMovementTest, WalksAroundEndOfWall) {
  TestBattle other;
  other.AddUnitKind(1);
  other.Walls({{-4, 0}, {-3, 0}, {-2, 0}, {-1, 0}, {0, 0}});
  other.Load();
  const auto walkSouth = [&](float a_x) {
    const Ref<UnitInstance> unit = other.Spawn(1, Side::Attacker, {FixedValue(a_x), FixedValue(), FixedValue(20)});
    unit->IsLogicStopped = true;
    unit->MoveToTarget({FixedValue(a_x), FixedValue(), FixedValue(-20)}, true, false);
    EXPECT_GT(other.TicksUntil([&] { return !unit->MovingToLocation(); }, 300), 0) << a_x;
    return unit->Position().z.ToFloat();
  };
  // The wall ends at x = 11, so these units start 3 to 7 away from its end and get around it. At
  // -20 the end is 31 away, and the unit stops in front of the wall.
  for (const float x : {4.0f, 6.0f, 8.0f}) EXPECT_NEAR(walkSouth(x), -20, 1) << x;
  EXPECT_GT(walkSouth(-20), 0);  // stops, because the wall is too long
}

// A unit that turns takes very short steps. Inside a wall, it could be pushed through it.
TEST_F(UnitMovementTest, TurningUnitStaysOutOfWall) {
  TestBattle other;
  other.AddUnitKind(1);
  other.Walls({{-1, 0}, {0, 0}, {1, 0}});
  other.Load();
  const FixedVector3 edge(5, 0, 11);  // of the wall
  const Ref<UnitInstance> unit = other.Spawn(1, Side::Attacker, edge + FixedVector3(0, 0, 10));
  unit->IsLogicStopped = true;
  unit->SetRotation(2048);
  unit->MoveToTarget(edge, true, false);
  other.Ticks(3);
  // Puts the unit exactly on the edge and sends it sideways to a goal 0.5 inside the wall, so even
  // a tiny step straight towards it would enter the wall.
  unit->SetPosition(edge);
  unit->MoveToTarget(edge + FixedVector3(20.0f, 0.0f, -0.5f), true, false);
  other.Tick();
  EXPECT_GE(unit->Position().z, edge.z);
}

TEST_F(UnitMovementTest, SlowedUnitsWalkAlongWalls) {
  TestBattle other;
  other.AddUnitKind(1);
  other.Walls({{-4, 0}, {-3, 0}, {-2, 0}, {-1, 0}, {0, 0}});
  other.Load();
  for (const int32_t direction : {-1, 1}) {
    const FixedVector3 start(FixedValue(-20), FixedValue(), FixedValue(-1));
    const Ref<UnitInstance> unit = other.Spawn(1, Side::Attacker, start);
    unit->IsLogicStopped = true;
    unit->SetWalkSpeed(FixedValue(0.75f));
    unit->MoveToTarget(start + FixedVector3(20 * direction, 0, 0), true, false);
    other.Ticks(300);
    // Ten seconds at a speed of 0.75 allow 7.5 at most, so more than 6 means that the wall beside
    // the unit hardly held it up. The factor makes the distance positive for both directions.
    EXPECT_GT((unit->Position().x - start.x).ToFloat() * static_cast<float>(direction), 6);
    // Clears the start for the unit that walks in the other direction.
    unit->RemoveFromWorld();
  }
}

}  // namespace qorv
