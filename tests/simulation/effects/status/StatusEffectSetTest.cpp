/*
 * Covers how a StatusEffectSet stores, combines, advances and removes its effects, and how single
 * effects act on their owner. The fixture offers one unit whose own logic is stopped, so changes
 * come from the effects added to it. Effects sit in slots that are visited in order, and several
 * results depend on that order. Other tests look at stuns, which deactivate some effects and pause
 * their target, and at an effect that destroys the building it belongs to.
 */
#include "simulation/effects/status/StatusEffectSet.h"

#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/effects/status/ControlEffects.h"
#include "simulation/effects/status/DamageOverTime.h"
#include "simulation/effects/status/ModifierEffects.h"
#include "simulation/effects/status/PeriodicModifyDamage.h"
#include "simulation/effects/status/ProtectionEffects.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/units/TowerControl.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

namespace {

struct StatusEffectSetTest : testing::Test {
  TestBattle battle;
  Ref<UnitInstance> unit;

  StatusEffectSetTest() {
    battle.AddUnitKind(1);
    battle.Load();
    battle.StartCombat();
    unit = battle.Spawn(1, TargetableInstance::BattleSide::Attacker, {0, 0, 0});
    unit->IsLogicStopped = true;
  }
  StatusEffectSet& Set() const { return *unit->StatusEffects(); }
  // Lists the effects in the order in which the set visits them, as plain pointers, so tests
  // compare identity and not content.
  std::vector<const StatusEffect*> Order() const {
    std::vector<const StatusEffect*> order;
    Set().ForEach([&](StatusEffect& a_effect) { order.push_back(&a_effect); });
    return order;
  }
};

}  // namespace

TEST_F(StatusEffectSetTest, EndedEffectSkipsNextOneAndFreesSlot) {
  const auto a = New<Invulnerable>(unit, 2);
  const auto b = New<AvoidanceAll>(unit, 0);
  const auto c = New<AvoidanceGeneral>(unit, 0);
  for (const Ref<StatusEffect>& effect : {Ref<StatusEffect>(a), Ref<StatusEffect>(b), Ref<StatusEffect>(c)}) {
    Set().Add(effect);
  }
  battle.Ticks(2);
  EXPECT_TRUE(unit->IsInvulnerable);
  battle.Tick();
  EXPECT_FALSE(unit->IsInvulnerable);
  // When the first effect ends in the third tick, its neighbour b is passed over in that tick,
  // while c is advanced as usual.
  EXPECT_EQ(b->Elapsed(), 2);
  EXPECT_EQ(c->Elapsed(), 3);

  const auto d = New<IgnoreTargetingAll>(unit, 0);
  const auto e = New<IgnoreTargetingAOE>(unit, 0);
  // The freed first slot is filled before the list grows, so d comes before b, and e goes to the
  // end.
  Set().Add(d);
  Set().Add(e);
  EXPECT_EQ(Order(), (std::vector<const StatusEffect*>{d.Get(), b.Get(), c.Get(), e.Get()}));
}

TEST_F(StatusEffectSetTest, CombinesOnlyEffectsOfExactClass) {
  Set().Add(New<ModifyPercentAttackCooldown>(unit, 0, 0.5f));
  Set().Add(New<SlowAttack>(unit, 0, 0.5f));
  EXPECT_EQ(Set().Count(), 2);
  // The fractions of the two classes add up on the base of 30 ticks: 30 * (1 + 0.5 + 0.5) = 60.
  // The SlowAttack of 0.25 added next meets the stronger one of its class and changes nothing.
  EXPECT_EQ(unit->GetModifiedAttackCooldownInTicks(), 60);
  Set().Add(New<SlowAttack>(unit, 0, 0.25f));
  EXPECT_EQ(Set().Count(), 2);
  EXPECT_EQ(unit->GetModifiedAttackCooldownInTicks(), 60);
}

TEST_F(StatusEffectSetTest, StunDeactivatesExistingEffects) {
  const auto ramp = New<PeriodicModifyDamage>(unit, 0, 5, 30, 3);
  const auto slow = New<SlowMoveSpeed>(unit, 0, 0.5f);
  Set().Add(ramp);
  Set().Add(slow);
  Set().Add(New<Stunned>(unit, 10));
  // The stun takes effect on adding, without a tick, and does not touch every effect: the slow
  // stays active.
  EXPECT_FALSE(ramp->Active());
  EXPECT_TRUE(slow->Active());
  // The first ramp is removed so that the next one enters as a new effect instead of being
  // combined with it. An effect added during the stun starts out active.
  Set().Remove<PeriodicModifyDamage>();
  const auto late = New<PeriodicModifyDamage>(unit, 0, 5, 30, 3);
  Set().Add(late);
  EXPECT_TRUE(late->Active());
  battle.Ticks(11);
  EXPECT_FALSE(Set().Contains<Stunned>());
}

// Builds its own battle because the tower must be recorded before Load, which the fixture has
// already called.
TEST(StunnedTest, StaysPausedAfterBattle) {
  TestBattle battle;
  battle.AddUnitKind(1);
  battle.AddTowerKind(50);
  battle.RecordTower(50, {0, 0});
  battle.Load();
  battle.StartCombat();
  const Ref<UnitInstance> unit = battle.Spawn(1, TargetableInstance::BattleSide::Defender, {50, 0, 0});
  const Ref<BuildingInstance> tower = battle.BuildingAt({0, 0});
  const auto stunBoth = [&] {
    unit->StatusEffects()->Add(New<Stunned>(unit, 10));
    tower->StatusEffects()->Add(New<Stunned>(tower, 10));
  };
  stunBoth();
  battle.Ticks(11);
  EXPECT_FALSE(unit->Paused());
  EXPECT_FALSE(tower->TowerControl->Paused());
  stunBoth();
  // The first round shows that the end of a stun lifts the pause during combat. After this change
  // of stage, the stun still ends in time, but both targets stay paused.
  battle.game->Combat->SetStage(CombatManager::Stage::PostCombat);
  battle.Ticks(11);
  EXPECT_FALSE(unit->StatusEffects()->Contains<Stunned>());
  EXPECT_TRUE(unit->Paused());
  EXPECT_TRUE(tower->TowerControl->Paused());
}

TEST_F(StatusEffectSetTest, EffectCanDestroyItsBuilding) {
  const Ref<BuildingInstance> house = battle.Place(TestTown::House2, {5, 5});  // 100 hit points
  house->EnterCombatMode();
  // Deals 60 damage every 2 ticks: the house has 40 of 100 hit points after tick 2 and is
  // destroyed in tick 4.
  Ref<DamageOverTime> burn = New<DamageOverTime>(house, 0, 60, 2);
  burn->SetSource(unit);
  house->StatusEffects()->Add(std::move(burn));
  house->StatusEffects()->Add(New<AvoidanceAll>(house, 0));
  battle.Ticks(3);
  EXPECT_EQ(house->HP, 40);
  battle.Tick();
  EXPECT_TRUE(house->IsDestroyed());
  // The set is emptied while it is advancing its effects, including the untimed one behind the
  // burn.
  EXPECT_EQ(house->StatusEffects()->Count(), 0);
}

TEST_F(StatusEffectSetTest, ImmunitySetsAvoidanceFlags) {
  using enum AvoidanceFlags;
  EXPECT_FALSE(unit->IsAvoiding(General));
  Set().Add(New<AvoidanceGeneral>(unit, 0));
  EXPECT_TRUE(unit->IsAvoiding(General));
  // The flags work in one direction: avoiding All includes General, but avoiding General does not
  // include All. None is not avoided in either case.
  EXPECT_FALSE(unit->IsAvoiding(All));
  EXPECT_FALSE(unit->IsAvoiding(None));
  Set().Remove<AvoidanceGeneral>();
  Set().Add(New<AvoidanceAll>(unit, 0));
  EXPECT_TRUE(unit->IsAvoiding(General));
  EXPECT_FALSE(unit->IsAvoiding(None));
}

TEST_F(StatusEffectSetTest, ThrowsWhenActivatedWithoutTarget) {
  // An effect made without arguments has no target, so there is nothing to make invulnerable.
  EXPECT_THROW(New<Invulnerable>()->SetActive(true), MissingObject);
}

}  // namespace qorv
