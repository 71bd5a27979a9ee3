/*
 * Runs small fights and checks whom units attack, when they shoot and how they cope with walls,
 * gates and jumps. The fixture provides a fighting kind and a passive one, whose health is so high
 * that it outlasts a fight unless a test lowers it. TicksUntil advances the battle until a
 * condition holds, and the tests take a result above 0 as success. Shots advances it for a fixed
 * time and returns the frame numbers of the attacks.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/effects/status/Taunted.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

using Category = UnitTemplate::TargetCategory;
using Side = TargetableInstance::BattleSide;

namespace {

struct Added : Object {
  explicit Added(FixedValue a_amount) : amount(a_amount) {}
  FixedValue Add(FixedValue a_value) { return a_value + amount; }
  FixedValue amount;
};

struct UnitFightTest : testing::Test {
  TestBattle battle;
  UnitTemplate& kind = battle.AddUnitKind(1);
  // Stands still and has no targets.
  UnitTemplate& dummy = battle.AddUnitKind(2);
  UnitFightTest() {
    dummy.TargetCategories = {Category::None};
    dummy.LevelData[0]->Health = 1000000;
  }
  // Starts a fight with a gate in a ring of walls.
  void StartAroundGate(IntVector2 a_tile) {
    // Loads the town itself, so other buildings must be recorded before the call. The ring is
    // loaded as plain walls, and the one at a_tile is then exchanged for a gate, so the tile must
    // lie on the ring.
    battle.WallRing({-3, -3}, {3, 3});
    battle.Load();
    battle.town->RemoveBuilding(*battle.BuildingAt(a_tile), false, false);
    const Ref<BuildingInstance> gate =
        battle.manager->GetWallTemplate(WallType::Gate)->CreateInstance(battle.game.Get());
    battle.town->AddBuilding(New<GateTileOccupant>(gate, a_tile, 1, nullptr), true);
    battle.StartCombat();
  }
  // Returns the ticks in which units attack.
  std::vector<int32_t> Shots(int32_t a_ticks) {
    std::vector<int32_t> shots;
    // The event reports attacks of all units in the battle, with one entry per shot. The handler
    // uses a local vector and is therefore removed before the method returns.
    const EventToken token = battle.game->Combat->OnInstanceAttack.Add(
        nullptr, [&](CombatEffectParticipant&) { shots.push_back(battle.game->Logic->FrameNumber()); });
    battle.Ticks(a_ticks);
    battle.game->Combat->OnInstanceAttack.Remove(token);
    return shots;
  }
};

}  // namespace

TEST_F(UnitFightTest, AppliesPercentageBeforeFlatCooldownModifiers) {
  battle.Load();
  battle.StartCombat();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, {0, 0, 0});
  battle.Spawn(2, Side::Defender, {10, 0, 0});
  EXPECT_EQ(unit->GetModifiedAttackCooldownInTicks(), 30);
  const Ref<Added> half = New<Added>(FixedValue(0.5f));
  const Ref<Added> seconds = New<Added>(FixedValue(0.2f));
  // The percentage adds 0.5 of 30 ticks and gives 45. The flat 0.2 is in seconds, or 6 ticks, and
  // gives 51. Scaled by the percentage as well, it would be 9 ticks and 54 in total.
  unit->AddAttackCooldownModifier(ModifierOf<&Added::Add>(half.Get()), UnitInstance::ModifierPriority::Percentage);
  EXPECT_EQ(unit->GetModifiedAttackCooldownInTicks(), 45);
  unit->AddAttackCooldownModifier(ModifierOf<&Added::Add>(seconds.Get()), UnitInstance::ModifierPriority::Flat);
  EXPECT_EQ(unit->GetModifiedAttackCooldownInTicks(), 51);

  const std::vector<int32_t> shots = Shots(200);
  ASSERT_GE(shots.size(), 3u);
  EXPECT_EQ(shots[1] - shots[0], 51);
  EXPECT_EQ(shots[2] - shots[1], 51);
}

TEST_F(UnitFightTest, AttacksUnitThatStandsInGate) {
  dummy.LevelData[0]->Health = 50;
  const IntVector2 tile(0, 3);
  StartAroundGate(tile);
  const Ref<UnitInstance> guard = battle.Spawn(2, Side::Defender, TestTown::Center(tile.X, tile.Y));
  battle.Spawn(1, Side::Attacker, TestTown::Center(0, 7));
  EXPECT_GT(battle.TicksUntil([&] { return guard->IsDead(); }, 3000), 0);
}

// The attackers push each other, so that none of them reaches its attack position.
TEST_F(UnitFightTest, CrowdAttacksUnitThatStandsInGate) {
  dummy.LevelData[0]->Health = 50;
  kind.MaxAttackRange = FixedValue(8);
  kind.PathTolerance = FixedValue(22);
  StartAroundGate({3, 2});
  const FixedVector3 gate = TestTown::Center(3, 2);
  const Ref<UnitInstance> guard = battle.Spawn(2, Side::Defender, gate);
  // A second defender stands close by as another possible target, but the test waits for the guard
  // in the gate to die.
  battle.Spawn(2, Side::Defender, gate + FixedVector3(FixedValue(-1.7f), FixedValue(), FixedValue(4)));
  for (const auto& [x, y] : {std::pair(7, 9), {8, 9}, {7, 10}, {8, 10}}) {
    battle.Spawn(1, Side::Attacker, TestTown::Center(x, y));
  }
  EXPECT_GT(battle.TicksUntil([&] { return guard->IsDead(); }, 3000), 0);
}

// The gate is narrower than its tile. The unit is next to the gate, and the wall in its way is out of range.
TEST_F(UnitFightTest, WalksFromGateToWallInItsWay) {
  kind.TargetCategories = {Category::AnyBuilding};
  kind.MaxAttackRange = FixedValue(8);
  battle.Record(TestTown::House1, {-9, -3});
  StartAroundGate({0, -3});
  battle.Spawn(1, Side::Attacker, TestTown::Center(0, -3) + FixedVector3(4.0f, 0.0f, 4.5f));
  EXPECT_FALSE(Shots(300).empty());
}

// The attacker is in range, but the corner of the wall blocks the shots.
TEST_F(UnitFightTest, DefenderWalksAroundCorner) {
  kind.MaxAttackRange = FixedValue(8);
  dummy.MoveSpeed = FixedValue();
  battle.WallRing({-3, -3}, {3, 3});
  battle.Load();
  battle.StartCombat();
  const FixedVector3 corner = TestTown::Center(3, 3);
  const Ref<UnitInstance> attacker = battle.Spawn(2, Side::Attacker, corner + FixedVector3(4.6f, 0.0f, -0.4f));
  // The offsets of the two units differ by 3.5 and 4.5, a distance of about 5.7, which is within
  // the range of 8. The attacker cannot move, so the defender has to find a free line of fire.
  battle.Spawn(1, Side::Defender, corner + FixedVector3(1.1f, 0.0f, 4.1f));
  EXPECT_GT(battle.TicksUntil([&] { return attacker->HP < attacker->MaxHP(); }, 300), 0);
}

TEST_F(UnitFightTest, DefenderLeavesTargetItCannotReach) {
  dummy.MoveSpeed = FixedValue();
  battle.WallRing({-3, -3}, {3, 3});
  battle.Load();
  battle.StartCombat();
  battle.Spawn(1, Side::Defender, TestTown::Center(0, 0));
  battle.Spawn(2, Side::Attacker, TestTown::Center(6, 0));
  // Gives the defender time to deal with the attacker outside the closed ring. The second attacker
  // appears inside, and it is hit only if the defender has not stayed fixed on the first.
  battle.Ticks(60);
  const Ref<UnitInstance> attacker = battle.Spawn(2, Side::Attacker, TestTown::Center(-2, 0));
  EXPECT_GT(battle.TicksUntil([&] { return attacker->HP < attacker->MaxHP(); }, 300), 0);
}

TEST_F(UnitFightTest, LandsIfTargetFallsDuringJump) {
  kind.TargetCategories = {Category::AnyBuilding, Category::WallBuilding};
  battle.Record(TestTown::House1, {0, 0});
  battle.WallRing({-4, -4}, {4, 4});
  battle.Load();
  battle.StartCombat();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, TestTown::Center(8, 0));
  unit->SetWallThreshold(3);
  unit->JumpStartDuration = unit->JumpEndDuration = FixedValue(0.5f);
  const FixedValue nearWall = TestTown::Center(5, 0).x;
  // The house must fall while the unit is in the air and close to the ring, so the test stops if
  // that moment never comes. Column 5 is the one next to the ring.
  ASSERT_GT(battle.TicksUntil([&] { return unit->Jumping() && unit->Position().x < nearWall; }), 0);
  battle.BuildingAt({0, 0})->Destroy(true, nullptr);
  EXPECT_GT(battle.TicksUntil([&] { return !unit->Jumping(); }, 300), 0);
  // Walls are in the target categories too, so the unit has something left to attack after the
  // landing.
  EXPECT_GT(Shots(300).size(), 5u);  // at the wall
}

// Both attack from the same position, which is on the wall.
TEST_F(UnitFightTest, JumpingUnitsLandDespitePushes) {
  kind.TargetCategories = {Category::AnyBuilding};
  battle.Record(TestTown::House1, {0, 0});
  battle.WallRing({-1, -1}, {1, 1});
  battle.Load();
  battle.StartCombat();
  for (const int32_t x : {8, 9}) {
    const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, TestTown::Center(x, 1));
    unit->SetWallThreshold(3);
    unit->JumpStartDuration = unit->JumpEndDuration = FixedValue(0.2f);
  }
  const Ref<BuildingInstance> house = battle.BuildingAt({0, 0});
  EXPECT_GT(battle.TicksUntil([&] { return house->HP <= 0; }, 1000), 0);
}

TEST_F(UnitFightTest, StunCancelsPendingShot) {
  kind.AttackEffectData = {
      TestBattle::Damage(10, SerializedCombatEffectInfo::CreateSerializedInstantInfo(
                                 5, 0, 0, PositionSelectTime::Start, CombatResultTargetSelector::Primary))};
  battle.Load();
  battle.StartCombat();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, {0, 0, 0});
  const Ref<UnitInstance> target = battle.Spawn(2, Side::Defender, {10, 0, 0});
  // The full cooldown of 30 shows that the attack has just begun. One tick later its damage is
  // still pending, and the stun has to release the amount reserved on the target.
  ASSERT_GT(battle.TicksUntil([&] { return unit->AttackCooldownTime() == 30; }), 0);
  battle.Tick();
  unit->StatusEffects()->Add(New<Stunned>(unit, 10));
  EXPECT_EQ(target->GetHPAfterAllReservedDamage(), target->HP);

  const int32_t stunned = battle.game->Logic->FrameNumber();
  const std::vector<int32_t> shots = Shots(40);
  ASSERT_FALSE(shots.empty());
  // The next shot comes sooner than a full cooldown after the stun, so the cancelled shot does not
  // cost the unit its 30 ticks.
  EXPECT_LT(shots[0] - stunned, 20);
  EXPECT_EQ(target->HP, 1000000 - 10);  // the cancelled shot has not hit
}

TEST_F(UnitFightTest, FiresAllShotsAtSingleTarget) {
  kind.NumAttackTargets = 3;
  battle.Load();
  battle.StartCombat();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, {0, 0, 0});
  battle.Spawn(2, Side::Defender, {10, 0, 0});
  const std::vector<int32_t> shots = Shots(30);
  ASSERT_EQ(shots.size(), 3u);
  // The list is in tick order, so equal first and last entries mean that all three shots fell in
  // one tick.
  EXPECT_EQ(shots[0], shots[2]);
}

TEST_F(UnitFightTest, ChecksTargetCategoriesInOrder) {
  battle.Record(TestTown::House1, {3, 0});
  battle.Load();
  battle.StartCombat();
  kind.TargetCategories = {Category::TowerBuilding, Category::AnyBuilding, Category::EnemyUnit};
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, {0, 0, 0});
  const Ref<UnitInstance> near = battle.Spawn(2, Side::Defender, {5, 0, 0});
  // No tower exists, so the second category decides, and the house wins although the defender is
  // closer. With Any in front, the defender is found instead.
  EXPECT_EQ(unit->FindPotentialTarget(FixedValue()), battle.At<BuildingTileOccupant>(3, 0)->BuildingInstance());
  kind.TargetCategories = {Category::Any, Category::AnyBuilding};
  EXPECT_EQ(unit->FindPotentialTarget(FixedValue()), near);
  kind.TargetCategories = {};
  EXPECT_FALSE(unit->FindPotentialTarget(FixedValue()));
}

TEST_F(UnitFightTest, RoundsDistanceDownForRange) {
  battle.Load();
  battle.StartCombat();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, {0, 0, 0});
  const Ref<UnitInstance> target = battle.Spawn(2, Side::Defender, {0, 0, 0});
  target->SetPosition(FixedVector3(20.99f, 0.0f, 0.0f));
  EXPECT_TRUE(unit->TargetInRange(target.Get(), unit->Position()));
  target->SetPosition(FixedVector3(21, 0, 0));
  EXPECT_FALSE(unit->TargetInRange(target.Get(), unit->Position()));
  // The limit itself is out of range: 21 squared is 441, which equals RangeSquared, while 20.99 is
  // still below it.
  EXPECT_EQ(unit->RangeSquared(), FixedValue(441));
  target->SetPosition(FixedVector3(100, 0, 0));
  EXPECT_FALSE(unit->TargetInSightRange(*target));
}

TEST_F(UnitFightTest, TauntedUnitAttacksTaunter) {
  kind.TargetCategories = {Category::AnyBuilding};
  battle.Record(TestTown::House1, {3, 0});
  battle.Load();
  battle.StartCombat();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, {0, 0, 0});
  const Ref<UnitInstance> taunter = battle.Spawn(2, Side::Defender, {15, 0, 0});
  const Ref<Taunted> taunt = New<Taunted>(unit, 60, true);
  // The unit's categories allow only buildings, so a unit as target shows that the taunt overrides
  // them. The 10 ticks stay within its duration of 60.
  taunt->SetSource(taunter);
  unit->StatusEffects()->Add(taunt);
  battle.Ticks(10);
  EXPECT_EQ(unit->SuggestedTarget().Instance, taunter);
}

TEST_F(UnitFightTest, CitizenSharesReservedTarget) {
  kind.IsCitizen = true;
  battle.Load();
  battle.StartCombat();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, {0, 0, 0});
  const Ref<UnitInstance> other = battle.Spawn(1, Side::Attacker, {5, 0, 0});
  const Ref<UnitInstance> target = battle.Spawn(2, Side::Defender, {10, 0, 0});
  target->ReserveDamage(other.Get(), target->HP);
  // A citizen accepts a target whose HP are already reserved in full by another unit. The search
  // itself adds a reservation for the citizen, which is released before the same search runs for
  // an ordinary unit and finds nothing.
  EXPECT_EQ(unit->FindPotentialTarget(FixedValue()), target);
  EXPECT_TRUE(target->HasReservedDamage(unit.Get()));
  kind.IsCitizen = false;
  target->ReleaseDamage(unit.Get());
  EXPECT_FALSE(unit->FindPotentialTarget(FixedValue()));
}

// Compares every tick of two runs of the same battle.
TEST_F(UnitFightTest, SameInputsCauseSameBattle) {
  const auto fight = [] {
    TestBattle battle;
    battle.AddUnitKind(1);
    battle.Record(TestTown::House2, {3, 3});
    battle.Walls({{-3, 5}, {-2, 5}, {-1, 5}, {0, 5}, {1, 5}, {2, 5}});
    battle.Load();
    battle.StartCombat();
    // Both runs need the same random sequence from the first tick on.
    battle.game->Random->ResetSequence(42);
    std::vector<Ref<UnitInstance>> units;
    std::vector<int32_t> states;
    for (int32_t i = 0; i < 5; ++i) units.push_back(battle.Spawn(1, Side::Defender, {20 * i - 40, 0, 70}));
    for (int32_t tick = 0; tick < 900; ++tick) {
      // Adds an attacker every 15 ticks from tick 0 to 285, until there are 20 beside the 5
      // defenders. The list keeps dead units as well, so they count and remain part of the
      // recorded states.
      if (tick % 15 == 0 && units.size() < 25) {
        units.push_back(battle.Spawn(1, Side::Attacker, {5 * (tick / 15) - 50, 0, -60}));
      }
      battle.Tick();
      for (const Ref<UnitInstance>& unit : units) {
        const FixedVector3 position = unit->Position();
        states.insert(states.end(), {position.x.m_rawValue, position.z.m_rawValue, unit->Rotation(), unit->HP});
      }
    }
    // Ensures that the units have really fought, since two runs without any contact would match
    // too easily.
    EXPECT_TRUE(std::ranges::any_of(units, [](const auto& a_unit) { return a_unit->HP <= 0; }));
    // One more random number can reveal runs that drew a different count of numbers without a
    // visible effect.
    states.push_back(battle.game->Random->NextInt(0, INT32_MAX));
    return states;
  };
  const std::vector<int32_t> first = fight();
  EXPECT_EQ(first, fight());
}

}  // namespace qorv
