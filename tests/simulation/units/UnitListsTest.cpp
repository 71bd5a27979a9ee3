// Tests for UnitGridTracker and UnitInstancePool.
#include <gtest/gtest.h>

#include "tests/simulation/units/TestBattle.h"

namespace qorv {

using Side = TargetableInstance::BattleSide;

// Rounding towards 0 puts values from both sides of 0 into one cell, which makes it about twice as
// wide as its neighbours. Values outside the grid end up in the border cells, 0 and 39 for 40
// columns.
TEST(UnitGridTracker, MiddleCellIsWider) {
  UnitGridTracker grid;
  grid.InitUnitGrid(40, 40);
  EXPECT_EQ(grid.GridX(FixedValue(-5)), grid.GridX(FixedValue(5)));  // rounded towards 0
  EXPECT_EQ(grid.GridX(FixedValue(-11)), grid.GridX(FixedValue(0)) - 1);
  EXPECT_EQ(grid.GridX(FixedValue(-10000)), 0);
  EXPECT_EQ(grid.GridX(FixedValue(10000)), 39);
}

TEST(UnitGridTracker, TracksMovingUnits) {
  TestBattle battle;
  battle.AddUnitKind(1);
  battle.Load();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, {0, 0, 0});
  std::vector<UnitInstance*> found;
  const auto isNear = [&](FixedVector3 a_point) {
    // The search replaces the contents of found, so a unit from an earlier call does not remain.
    battle.game->UnitGrid->FindUnitsSquare(a_point, FixedValue(5), found);
    return found == std::vector<UnitInstance*>{unit.Get()};
  };
  EXPECT_TRUE(isNear({0, 0, 0}));
  unit->SetPosition(FixedVector3(50, 0, 0));
  // No tick runs here, so the test itself passes the new position on to the grid.
  unit->UpdateUnitGridPosition();
  EXPECT_FALSE(isNear({0, 0, 0}));
  EXPECT_TRUE(isNear({50, 0, 0}));
  unit->RemoveFromWorld();
  EXPECT_FALSE(isNear({50, 0, 0}));
}

TEST(UnitInstancePool, ReusesUnits) {
  // The pool is static and shared by all tests in the process, so the test resets it before and
  // after use.
  UnitInstancePool::ResetAndClearPool();
  UnitInstancePool::InitWithCapacity(2, true);
  const int32_t ready = UnitInstancePool::NewUnitCount();
  const Ref<UnitInstance> first = UnitInstancePool::PopUnit();
  EXPECT_EQ(UnitInstancePool::NewUnitCount(), ready - 1);
  UnitInstancePool::ResetAndClearPool();
  EXPECT_EQ(UnitInstancePool::NewUnitCount(), ready);
  EXPECT_EQ(UnitInstancePool::UsedUnitCount(), 0);
  EXPECT_EQ(UnitInstancePool::PopUnit(), first);

  // If the pool is exhausted, it drops the oldest unit, which stays alive while it is referenced.
  while (UnitInstancePool::NewUnitCount() > 0) UnitInstancePool::PopUnit();
  const int32_t used = UnitInstancePool::UsedUnitCount();
  EXPECT_NE(UnitInstancePool::PopUnit(), first);
  // The count stays the same, because one unit leaves the used ones as another joins them.
  EXPECT_EQ(UnitInstancePool::UsedUnitCount(), used);
  UnitInstancePool::ResetAndClearPool();
}

}  // namespace qorv
