/*
 * Checks how status effects change a unit's or building's speed, damage, hit points, area range
 * and attack cooldown. The tests change a template first, then load the battle and start combat,
 * add effects to the target's StatusEffectSet and read the modified property back. Time moves only
 * through the battle's Tick and Ticks, so durations are exact tick counts: an effect of n ticks is
 * still there after n ticks and ends in the next one. A duration of 0 means that the effect does
 * not run out. Several tests add a second effect of the same class to see whether it replaces,
 * extends, restarts or stacks with the first.
 */
#include "simulation/effects/status/ModifierEffects.h"

#include "simulation/effects/status/BuffBuildingsEffect.h"
#include "simulation/effects/status/PeriodicModifyDamage.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/status/Stunned.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

namespace {

struct ModifierEffectsTest : testing::Test {
  TestBattle battle;
  // This reference points into the battle, so battle must stay declared above it: members are
  // initialized in order of declaration. Tests change the template through it before they call
  // Start.
  UnitTemplate& kind = battle.AddUnitKind(1);

  // Loads the battle and starts combat before spawning, so a test has to finish its template
  // changes first. Stopping the unit's logic does not stop its status effects, which still count
  // their ticks.
  Ref<UnitInstance> Start() {
    battle.Load();
    battle.StartCombat();
    Ref<UnitInstance> unit = battle.Spawn(1, TargetableInstance::BattleSide::Attacker, {0, 0, 0});
    unit->IsLogicStopped = true;
    return unit;
  }
};

}  // namespace

TEST_F(ModifierEffectsTest, StrongerSlowReplacesWeakerOne) {
  kind.MoveSpeed = FixedValue(10);
  const Ref<UnitInstance> unit = Start();
  unit->StatusEffects()->Add(New<SlowMoveSpeed>(unit, 60, 0.2f));
  // The results are compared as raw values because 0.2 and 0.3 have no exact fixed-point form. The
  // two raw values, 131070 and 114690, stand at about 8 to 7, like the remaining shares 1 - 0.2
  // and 1 - 0.3.
  EXPECT_EQ(unit->WalkSpeed(), FixedValue::FromRaw(131070));
  battle.Ticks(10);
  unit->StatusEffects()->Add(New<SlowMoveSpeed>(unit, 30, 0.3f));
  EXPECT_EQ(unit->WalkSpeed(), FixedValue::FromRaw(114690));
  // The second slow lasts 30 ticks from when it was added, so it still holds here and ends in the
  // tick after. By then 41 ticks have passed, fewer than the 60 of the first slow, and full speed
  // shows that the replaced effect does not come back.
  battle.Ticks(30);
  EXPECT_EQ(unit->WalkSpeed(), FixedValue::FromRaw(114690));
  battle.Tick();
  EXPECT_EQ(unit->WalkSpeed(), FixedValue(10));
}

TEST_F(ModifierEffectsTest, EqualSlowOnlyExtendsDuration) {
  const Ref<UnitInstance> unit = Start();
  const auto first = New<SlowMoveSpeed>(unit, 50, 0.5f);
  unit->StatusEffects()->Add(first);
  battle.Ticks(40);
  // Of the 50 ticks, 10 are left. A new duration of 5 must not shorten that, while the 40 added
  // next is longer and takes over.
  unit->StatusEffects()->Add(New<SlowMoveSpeed>(unit, 5, 0.5f));
  EXPECT_EQ(first->TimeLeft(), 10);
  unit->StatusEffects()->Add(New<SlowMoveSpeed>(unit, 40, 0.5f));
  EXPECT_EQ(first->TimeLeft(), 40);
  // Duration 0 counts as longer than any remaining time, so the effect that was already in the set
  // becomes untimed. The set still holds the first object, not one of those added later.
  unit->StatusEffects()->Add(New<SlowMoveSpeed>(unit, 0, 0.5f));
  EXPECT_FALSE(first->IsTimed());
  EXPECT_EQ(unit->StatusEffects()->TryGet<SlowMoveSpeed>(), first);
}

TEST_F(ModifierEffectsTest, AppliesFractionsBeforeFlatAmounts) {
  kind.MoveSpeed = FixedValue(2);
  const Ref<UnitInstance> unit = Start();
  for (const bool isFlatFirst : {false, true}) {
    const Ref<StatusEffect> percent = New<ModifyMoveSpeedPercent>(unit, 0, 0.5f);
    const Ref<StatusEffect> flat = New<ModifyMoveSpeedFlat>(unit, 0, 0.25f);
    unit->StatusEffects()->Add(isFlatFirst ? flat : percent);
    unit->StatusEffects()->Add(isFlatFirst ? percent : flat);
    // The fraction applies to the base speed and the flat amount follows: 2 * 1.5 + 0.25 = 3.25.
    // Going by the order of adding would give (2 + 0.25) * 1.5 = 3.375 when the flat effect comes
    // first.
    EXPECT_EQ(unit->WalkSpeed(), FixedValue(3.25f));
    unit->StatusEffects()->ClearStatusEffects();
    EXPECT_EQ(unit->WalkSpeed(), FixedValue(2));
  }
}

TEST_F(ModifierEffectsTest, KeepsWeakerOfTwoNegativeBoosts) {
  kind.MoveSpeed = FixedValue(4);
  const Ref<UnitInstance> unit = Start();
  unit->StatusEffects()->Add(New<ModifyMoveSpeedPercent>(unit, 0, -FixedValue(0.5f)));
  unit->StatusEffects()->Add(New<ModifyMoveSpeedPercent>(unit, 0, -FixedValue(0.25f)));
  // The numerically higher fraction wins, so -0.25 replaces -0.5 and the speed is 4 * 0.75 = 3.
  // Keeping -0.5 would give 2, and adding both up would give 1.
  EXPECT_EQ(unit->WalkSpeed(), FixedValue(3));
}

TEST_F(ModifierEffectsTest, StacksDamageUntilEffectIsRemoved) {
  const Ref<UnitInstance> unit = Start();
  const StackingPercentDamage prototype(unit, 0.25f);
  // Each Add needs an object of its own, hence the clones. Their fractions add up to 0.75, so 100
  // becomes 175; multiplying 1.25 three times would give about 195.
  for (int i = 0; i < 3; ++i) unit->StatusEffects()->Add(prototype.Clone());
  EXPECT_EQ(unit->GetModifiedDamage(100), 175);
  // One Remove takes away the whole stack, not just one of the three additions.
  unit->StatusEffects()->Remove<StackingPercentDamage>();
  EXPECT_EQ(unit->GetModifiedDamage(100), 100);
}

TEST_F(ModifierEffectsTest, KeepsCurrentHPWhenBoostEnds) {
  kind.LevelData[0]->Health = 300;
  const Ref<UnitInstance> unit = Start();
  unit->HP = 200;
  unit->StatusEffects()->Add(New<ModifyHP>(unit, 0, 50));
  EXPECT_EQ(unit->MaxHP(), 350);
  // A flat boost raises current and maximum hit points by the same 50. When it ends, only the
  // maximum drops, so the unit may keep 250 of 300, and could even stay above its maximum.
  EXPECT_EQ(unit->HP, 250);
  unit->StatusEffects()->Remove<ModifyHP>();
  EXPECT_EQ(unit->MaxHP(), 300);
  EXPECT_EQ(unit->HP, 250);

  unit->StatusEffects()->Add(New<ModifyPercentHP>(unit, 0, 0.5f));
  // The fraction scales the current hit points: 250 * 1.5 = 375. Half of the 300 maximum on top
  // would give 400.
  EXPECT_EQ(unit->HP, 375);
  unit->StatusEffects()->Add(New<ModifyHP>(unit, 0, -1000));  // does not kill the unit
  EXPECT_EQ(unit->HP, 1);
  unit->HP = 0;
  // The lower limit of 1 must not revive a unit that already has 0 hit points.
  unit->StatusEffects()->Add(New<ModifyHPPercent>(unit, 0, 0.5f));
  EXPECT_EQ(unit->HP, 0);
}

TEST_F(ModifierEffectsTest, BoostsChangeTheirPropertyUntilTheyEnd) {
  const Ref<UnitInstance> unit = Start();
  // Reads three properties at once, in the order damage, area range, cooldown ticks, so each case
  // also proves that the other two stay unchanged.
  const auto numbers = [&] {
    return std::vector<int32_t>{unit->GetModifiedDamage(100), unit->GetModifiedAreaRange(FixedValue(10)).ToInt(),
                                unit->GetModifiedAttackCooldownInTicks()};
  };
  const std::vector<int32_t> plain = {100, 10, 30};
  const std::vector<std::pair<Ref<StatusEffect>, std::vector<int32_t>>> cases = {
      {New<ModifyDamagePercent>(unit, 9, 0.5f), {150, 10, 30}},
      {New<ModifyAlliedPercentWeaponDamage>(unit, 9, 0.25f), {125, 10, 30}},
      {New<ModifyAreaRadius>(unit, 9, FixedValue(4)), {100, 14, 30}},
      {New<ModifyAttackCooldownFlat>(unit, 9, 0.5f), {100, 10, 45}},
      {New<SlowAttack>(unit, 9, 1.0f), {100, 10, 60}}};
  for (const auto& [effect, changed] : cases) {
    // The table's effects serve as prototypes and a clone goes into the set. With a duration of 9,
    // the clone is gone after the 10 ticks below, which leaves the unit plain for the next case.
    unit->StatusEffects()->Add(effect->Clone());
    EXPECT_EQ(numbers(), changed) << effect->Type().Name();
    battle.Ticks(10);
    EXPECT_EQ(numbers(), plain) << effect->Type().Name();
  }
}

TEST_F(ModifierEffectsTest, IntegerSumsWrap) {
  const Ref<UnitInstance> unit = Start();
  unit->StatusEffects()->Add(New<ModifyWeaponDamage>(unit, 0, INT32_MAX));
  // 2 + INT32_MAX is one more than INT32_MIN after wrapping around.
  EXPECT_EQ(unit->GetModifiedDamage(2), INT32_MIN + 1);
  unit->StatusEffects()->Remove<ModifyWeaponDamage>();
  // With an interval of 0, both steps count at once, before any tick. Twice INT32_MAX plus 2 is
  // 2^32, which wraps to 0.
  unit->StatusEffects()->Add(New<PeriodicModifyDamage>(unit, 0, INT32_MAX, 0, 2));
  EXPECT_EQ(unit->GetModifiedDamage(2), 0);
}

TEST_F(ModifierEffectsTest, DamageOfTowerGrowsOverTime) {
  battle.AddTowerKind(50);
  battle.RecordTower(50, {0, 0});
  battle.Load();
  battle.StartCombat();
  const Ref<BuildingInstance> tower = battle.BuildingAt({0, 0});
  StatusEffectSet& effects = *tower->StatusEffects();
  // Adds 5 damage per 30 ticks, for at most 3 steps: 10, 15, 20, 25.
  effects.Add(New<PeriodicModifyDamage>(tower, 0, 5, 30, 3));
  const auto damageAfter = [&](int32_t a_ticks) {
    battle.Ticks(a_ticks);
    return tower->GetModifiedDamage(10);
  };
  EXPECT_EQ(damageAfter(29), 10);
  EXPECT_EQ(damageAfter(1), 15);
  effects.Add(New<Stunned>(tower, 100));  // ends in the 101st tick
  // The damage reached so far stays during the stun, but no step is added. Afterwards a full 30
  // ticks are needed, since the stun began right after a step.
  EXPECT_EQ(damageAfter(101), 15);
  EXPECT_EQ(damageAfter(29), 15);
  EXPECT_EQ(damageAfter(1), 20);
  // Another 90 ticks would allow three steps, but only one is left before the limit.
  EXPECT_EQ(damageAfter(90), 25);
  // Adding the effect again restarts the growth, so the damage falls from 25 back to 10 without a
  // tick.
  effects.Add(New<PeriodicModifyDamage>(tower, 0, 5, 30, 3));
  EXPECT_EQ(damageAfter(0), 10);

  // The tower attacks twice as fast, so its damage also grows twice as fast.
  effects.Add(New<ModifyPercentAttackCooldown>(tower, 0, -0.5f));
  EXPECT_EQ(damageAfter(15), 15);
}

TEST_F(ModifierEffectsTest, BuffsNearbyBuildingsUnlessStunned) {
  battle.AddTowerKind(50).m_targetingCategory = Enums::TARGETINGCATEGORY::DEFENSE;
  // The towers at x = 2 and x = 8 lie inside and outside the range of 30. The house is as near as
  // the closer tower and differs only in its type.
  for (const int32_t x : {0, 2, 8}) battle.RecordTower(50, {x, 0});
  battle.Record(TestTown::House1, {0, 2});
  battle.Load();
  battle.StartCombat();
  const Ref<BuildingInstance> support = battle.BuildingAt({0, 0});
  const auto damages = [&] {
    std::vector<int32_t> all;
    for (const IntVector2 tile : {IntVector2(0, 0), {2, 0}, {8, 0}, {0, 2}}) {
      all.push_back(battle.BuildingAt(tile)->GetModifiedDamage(100));
    }
    return all;
  };
  const auto buff =
      New<BuffBuildingsEffect>(Enums::BuildingType::TOWER, New<ModifyPercentWeaponDamage>(nullptr, 0, 0.5f), 30.0f);
  buff->SetTarget(support);
  support->StatusEffects()->Add(buff);
  const std::vector<int32_t> none{100, 100, 100, 100};
  // The supporting tower does not buff itself, so only the second entry changes.
  const std::vector<int32_t> supported{100, 150, 100, 100};
  EXPECT_EQ(damages(), supported);
  support->StatusEffects()->Add(New<Stunned>(support, 5));
  battle.Tick();
  EXPECT_EQ(damages(), none);
  // The stun of 5 ticks ends in the sixth tick after it was added. Eight ticks in all leave time
  // for the buff to be applied again.
  battle.Ticks(7);
  EXPECT_EQ(damages(), supported);
  support->StatusEffects()->Remove<BuffBuildingsEffect>();
  EXPECT_EQ(damages(), none);

  // The effect to apply may be missing in the content.
  const auto nothing = New<BuffBuildingsEffect>(Enums::BuildingType::TOWER, nullptr, 30.0f);
  nothing->SetTarget(support);
  support->StatusEffects()->Add(nothing);
  EXPECT_EQ(damages(), none);

  // A unit's StatusEffectSet has no parent, so its effects cannot find the town.
  battle.AddUnitKind(1);
  const Ref<UnitInstance> unit = battle.Spawn(1, TargetableInstance::BattleSide::Defender, {0, 0, 30});
  // The original is bound to the tower, so the unit gets a clone with its own target.
  const Ref<StatusEffect> lost = buff->Clone();
  lost->SetTarget(unit);
  unit->StatusEffects()->Add(lost);
  EXPECT_EQ(damages(), none);
}

}  // namespace qorv
