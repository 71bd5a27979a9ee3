/*
 * Checks where a unit stands to attack and which target it ends up with when walls are in the way.
 * The tests ask the units directly and never advance the battle, so nobody moves away from the
 * spawn positions. GetBestTargetPosition supplies the place, which goes into a TargetInfo together
 * with the target. UpdateTargetIfBlocked then changes that TargetInfo in place if it chooses a
 * wall instead.
 */
#include <gtest/gtest.h>

#include "simulation/town/grid/WallTileOccupant.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {
namespace {

using Side = TargetableInstance::BattleSide;

TEST(UnitAttackPositions, ShootsOverWallsFromClearNodeInRange) {
  TestBattle battle;
  UnitTemplate& kind = battle.AddUnitKind(1);
  kind.MaxAttackRange = FixedValue(28);
  kind.AttackOverWalls = true;
  battle.AddUnitKind(2);
  battle.Record(TestTown::House1, {-10, 0});
  battle.Walls({{0, -2}, {0, -1}, {0, 0}, {0, 1}, {0, 2}});
  battle.Load();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, TestTown::Center(6, 0));
  const Ref<UnitInstance> target = battle.Spawn(2, Side::Defender, TestTown::Center(-1, 0));
  const FixedVector3 place = unit->GetBestTargetPosition(*target);
  EXPECT_LE(FixedVector3::Distance(place, target->Position()), FixedValue(26));
  EXPECT_TRUE(battle.Grid().IsNodeClear(place, unit->PassageRules()));
  EXPECT_TRUE(unit->HasValidAttackTrajectory(place, *target));
  EXPECT_GE(place.x, FixedValue(11));  // on its own side of the wall

  kind.MaxAttackRange = FixedValue(1);
  // The range of the kind was changed after the unit had been spawned, so the unit has to take it
  // over again. With a range of 1 no place across the wall is left, and the target's own position
  // is returned.
  unit->CacheRange();
  EXPECT_EQ(unit->GetBestTargetPosition(*target), target->Position());

  // Kind 2 does not set AttackOverWalls, so the same wall blocks its shots.
  const Ref<UnitInstance> other = battle.Spawn(2, Side::Attacker, TestTown::Center(6, 0));
  EXPECT_FALSE(other->HasValidAttackTrajectory(*target));
}

TEST(UnitAttackPositions, AttacksWallThatBlocksTheWay) {
  TestBattle battle;
  battle.AddUnitKind(1).TargetCategories = {UnitTemplate::TargetCategory::AnyBuilding};
  battle.Record(TestTown::House1, {0, 0});
  battle.WallRing({-4, -4}, {4, 4});
  battle.Load();
  battle.StartCombat();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, TestTown::Center(12, 0));
  const Ref<BuildingInstance> house = battle.At<BuildingTileOccupant>(0, 0)->BuildingInstance();
  TargetInfo target{house, unit->GetBestTargetPosition(*house)};
  bool update = true;
  unit->UpdateTargetIfBlocked(target, update, FixedValue(11), true);
  EXPECT_TRUE(update);
  const auto* wall = As<BuildingInstance>(target.Instance.Get());
  ASSERT_TRUE(wall);
  EXPECT_TRUE(wall->IsWall());
  // The ring is closed, so a wall has to become the target, and column 4 is the side that faces
  // the unit in column 12.
  EXPECT_EQ(wall->Tile->GridPos.X, 4);
}

// Units next to the end of a wall see the wall's middle, whose free sides may be enclosed.
TEST(UnitAttackPositions, AttacksOnlyObstaclesWithinReach) {
  TestBattle battle;
  battle.AddUnitKind(1).TargetCategories = {UnitTemplate::TargetCategory::AnyBuilding};
  battle.Record(TestTown::House1, {-9, 4});
  battle.Record(TestTown::House2, {2, 5});
  battle.WallRing({-4, -4}, {4, 4});
  // Splits the inside of the ring into two closed halves.
  battle.Walls({{0, 3}, {0, 2}, {0, 1}, {0, 0}, {0, -1}, {0, -2}, {0, -3}});
  battle.Load();
  battle.StartCombat();
  const Ref<BuildingInstance> house = battle.BuildingAt({-9, 4});
  for (int32_t x = 5; x <= 9; ++x) {
    for (const int32_t z : {42, 45, 48, 51, 53, 54, 56, 59}) {
      const FixedVector3 start(TestTown::Center(x, 0).x, FixedValue(), FixedValue(z));
      const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, start);
      TargetInfo target{house, unit->GetBestTargetPosition(*house)};
      bool update = true;
      unit->UpdateTargetIfBlocked(target, update, FixedValue(), true);
      EXPECT_NE(target.Instance, house);
      // The unit must be able to walk to the chosen position, which rules out places enclosed by
      // the ring.
      EXPECT_TRUE(battle.Grid().NavTree()->CanNavigateBetween(QuadPoint(start), QuadPoint(target.Position),
                                                              QuadZone::EType::Default))
          << x << ", " << z;
    }
  }
}

TEST(UnitAttackPositions, KeepsTargetIfThereIsAWayAround) {
  TestBattle battle;
  battle.AddUnitKind(1);
  battle.Record(TestTown::House1, {0, 0});
  battle.Walls({{4, -1}, {4, 0}, {4, 1}});
  battle.Load();
  battle.StartCombat();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, TestTown::Center(8, 0));
  const Ref<BuildingInstance> house = battle.At<BuildingTileOccupant>(0, 0)->BuildingInstance();
  TargetInfo target{house, unit->GetBestTargetPosition(*house)};
  bool update = true;
  unit->UpdateTargetIfBlocked(target, update, FixedValue(44), true);
  // The row of three walls has open ends, so the unit can go round it and keeps the house.
  EXPECT_EQ(target.Instance, house);
}

}  // namespace
}  // namespace qorv
