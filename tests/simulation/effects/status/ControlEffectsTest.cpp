/*
 * Adds status effects that stun, burn, taunt, delay or protect to units and a tower, lets the
 * battle tick, and checks how effects of one class combine and when they end. The effects go
 * directly into a target's StatusEffectSet, without a result block in between. Timing is part of
 * the checks: a limited effect of n ticks is typically still active after n ticks and gone after
 * one more.
 */
#include "simulation/effects/status/ControlEffects.h"

#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/DamageOverTime.h"
#include "simulation/effects/status/ProtectionEffects.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/effects/status/Taunted.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

using Side = TargetableInstance::BattleSide;

namespace {

struct ControlEffectsTest : testing::Test {
  TestBattle battle;
  Ref<UnitInstance> unit;

  ControlEffectsTest() {
    battle.AddUnitKind(1);
    // Two targets give the tower two guns, and with them the two taunt slots that
    // TowerHasOneTaunterPerGun expects.
    battle.AddTowerKind(50).m_numTargets = 2;
    battle.RecordTower(50, {-10, -10});
    battle.Load();
    battle.StartCombat();
    unit = Spawn({0, 0, 0});
  }
  Ref<UnitInstance> Spawn(FixedVector3 a_position) {
    Ref<UnitInstance> spawned = battle.Spawn(1, Side::Attacker, a_position);
    spawned->IsLogicStopped = true;
    return spawned;
  }
  StatusEffectSet& Set() const { return *unit->StatusEffects(); }
};

}  // namespace

TEST_F(ControlEffectsTest, CombinedStunsUseLongerDuration) {
  Set().Add(New<Stunned>(unit, 30));
  battle.Ticks(20);
  Set().Add(New<Stunned>(unit, 20));
  // Combining restarts the timer with the longer full duration. After 20 ticks the first stun has
  // 10 left and the new one brings 20, yet the unit stays paused for 30 more.
  battle.Ticks(30);
  EXPECT_TRUE(unit->Paused());
  battle.Tick();
  EXPECT_FALSE(unit->Paused());
  EXPECT_EQ(Set().Count(), 0);
}

TEST_F(ControlEffectsTest, CombinesUnlimitedEffectsByClass) {
  Set().Add(New<Invulnerable>(unit, 0));
  Set().Add(New<Invulnerable>(unit, 9));
  Set().Add(New<IgnoreTargetingAll>(unit, 0));
  Set().Add(New<IgnoreTargetingAll>(unit, 9));
  // A duration of 0 means no limit. Invulnerable still takes the 9 and runs out, while
  // IgnoreTargetingAll keeps its 0 and outlasts the ticks below.
  EXPECT_EQ(Set().Get<Invulnerable>().Duration(), 9);
  EXPECT_EQ(Set().Get<IgnoreTargetingAll>().Duration(), 0);
  battle.Ticks(10);
  EXPECT_FALSE(unit->IsInvulnerable);
  EXPECT_FALSE(unit->CanBeTargeted(TargetableInstance::TargetingFlags::AOE));
}

TEST_F(ControlEffectsTest, DamageOverTimeHitsInLastTick) {
  const struct {
    int32_t duration;
    int32_t interval;
    int32_t hits;
  } cases[] = {{89, 30, 3}, {88, 30, 2}, {0, 30, 5}, {4, 0, 5}, {5, 10, 0}};
  for (const auto& [duration, interval, hits] : cases) {
    const Ref<UnitInstance> target = Spawn({0, 0, 0});
    const auto burn = New<DamageOverTime>(target, duration, 7, interval);
    burn->SetSource(unit);
    target->StatusEffects()->Add(burn);
    battle.Ticks(150);
    EXPECT_EQ(120 - target->HP, 7 * hits) << duration << " every " << interval;
  }
}

TEST_F(ControlEffectsTest, BoostsApplyToTotalDamageOverTime) {
  const auto boost = New<ScalableIntPropertyModifier>();
  struct More : Object {
    int32_t Add(int32_t a_damage) { return a_damage + 10; }
  };
  const Ref<More> more = New<More>();
  boost->AddModifier(ModifierOf<&More::Add>(more.Get()));
  const Ref<CombatEffectParticipant> participant = battle.game->Combat->CreateNewCombatEffectParticipant();
  participant->AddCombatEffectData(New<CombatResultModificationData>(boost, nullptr));
  const struct {
    int32_t duration;
    int32_t interval;
    int32_t damage;
    int32_t hits;
  } cases[] = {{60, 30, 12, 2}, {0, 30, 17, 1}, {5, 0, 9, 5}, {5, 10, 17, 1}};
  for (const auto& [duration, interval, damage, hits] : cases) {
    DamageOverTime burn(unit, duration, 7, interval);
    burn.UpdateValuesWithContext(*participant);
    CombatDisplayDataContainer display;
    burn.PopulateDisplayData(display);
    EXPECT_EQ(display.GetDisplayDataByType<DoTDisplayData>()->Damage, damage) << duration << " every " << interval;
    EXPECT_EQ(display.GetDisplayDataByType<DoTDisplayData>()->NumTicks(), hits) << duration << " every " << interval;
  }
}

TEST_F(ControlEffectsTest, TowerHasOneTaunterPerGun) {
  const Ref<BuildingInstance> tower = battle.BuildingAt({-10, -10});
  const FixedVector3 place = tower->Position();
  const Ref<UnitInstance> far = Spawn(place + FixedVector3(90, 0, 0));
  const Ref<UnitInstance> middle = Spawn(place + FixedVector3(60, 0, 0));
  const Ref<UnitInstance> near = Spawn(place + FixedVector3(30, 0, 0));
  const auto taunt = [&](const Ref<UnitInstance>& a_source) {
    const auto taunted = New<Taunted>(tower, 60);
    taunted->SetSource(a_source);
    tower->StatusEffects()->Add(taunted);
  };
  const auto taunters = [&] {
    std::vector<TargetableInstance*> all;
    if (const auto taunted = tower->StatusEffects()->TryGet<Taunted>()) {
      for (int32_t i = 0; i < taunted->GetSourceCount(); ++i) all.push_back(taunted->GetTargetAtIndex(i));
    }
    return all;
  };
  using Units = std::vector<TargetableInstance*>;
  taunt(far);
  taunt(near);  // ignored: the slots are created in the first tick
  battle.Tick();
  EXPECT_EQ(taunters(), (Units{far.Get(), nullptr}));
  battle.Ticks(30);
  taunt(middle);
  taunt(near);
  // The middle unit fills the free slot, then the near one replaces the farthest taunter. The far
  // unit, at distance 90, can no longer push out those at 30 and 60.
  EXPECT_EQ(taunters(), (Units{near.Get(), middle.Get()}));
  taunt(far);
  EXPECT_EQ(taunters(), (Units{near.Get(), middle.Get()}));
  near->Destroy(true, nullptr);
  battle.Ticks(60);
  // The accepted taunts restarted the 60 ticks, so the effect is still there. The slot of the
  // destroyed unit stays empty and the other one does not move up.
  EXPECT_EQ(taunters(), (Units{nullptr, middle.Get()}));
  battle.Tick();
  EXPECT_FALSE(tower->StatusEffects()->Contains<Taunted>());
}

TEST_F(ControlEffectsTest, DelayedMoveHappensUnlessReplaced) {
  int32_t calls = 0;
  const auto add = [&](int32_t a_worth, const Ref<UnitInstance>& a_source) {
    // The worths 1, 10 and 100 let the sum show which of the moves have happened.
    const auto delay = New<ChangePositionDelay>(unit, 10, [&calls, a_worth] { calls += a_worth; });
    delay->SetSource(a_source);
    Set().Add(delay);
  };
  const Ref<UnitInstance> holder = Spawn({50, 0, 0});
  unit->SetResultPrioritySourceID(holder->InstanceID());
  add(1, unit);
  add(10, unit);  // does not hold the lock
  Set().Remove<ChangePositionDelay>();
  // Removing a waiting delay carries out its move at once. The 10 was refused, so only the 1 is
  // counted.
  EXPECT_EQ(calls, 1);

  add(1, unit);
  add(100, holder);
  EXPECT_EQ(calls, 1);
  battle.Ticks(11);
  // The lock holder's delay has replaced the waiting one, whose move is lost: 1 + 100, without a
  // second 1.
  EXPECT_EQ(calls, 101);
}

TEST_F(ControlEffectsTest, SuppressesDeploymentUnlessStunned) {
  const Ref<BuildingInstance> tower = battle.BuildingAt({-10, -10});
  tower->StatusEffects()->Add(New<SuppressDeployment>(tower, 0));
  EXPECT_TRUE(battle.town->DeploymentZonesSuppressed);
  // A stunned tower stops suppressing, but its effect stays in the set and works again once the
  // stun is over.
  tower->StatusEffects()->Add(New<Stunned>(tower, 5));
  battle.Ticks(2);
  EXPECT_FALSE(battle.town->DeploymentZonesSuppressed);
  battle.Ticks(6);
  EXPECT_TRUE(battle.town->DeploymentZonesSuppressed);
  tower->StatusEffects()->Remove<SuppressDeployment>();
  EXPECT_FALSE(battle.town->DeploymentZonesSuppressed);

  Set().Add(New<SuppressDeployment>(unit, 0));  // a unit's StatusEffectSet has no parent
  EXPECT_FALSE(battle.town->DeploymentZonesSuppressed);
}

TEST_F(ControlEffectsTest, CanJumpOverWallsDuringEffect) {
  Set().Add(New<WallJump>(unit, 10, 2, 5.0f, 0.5f, 0.25f));
  EXPECT_EQ(unit->WallThreshold(), 2);
  EXPECT_EQ(unit->WallJumpSpeed, FixedValue(5));
  battle.Ticks(11);
  EXPECT_EQ(unit->WallThreshold(), 0);
  EXPECT_EQ(unit->WallJumpSpeed, FixedValue(0));
}

}  // namespace qorv
