/*
 * Plays timed effects and checks in which ticks they hurt a unit. The constructor starts the
 * battle and spawns source and target 100 apart, Play starts an effect between them, and Hits
 * advances the battle and turns lost health into tick numbers. Hits counts from 1 in each call, so
 * ticks spent earlier, also by battle.Ticks, have to be subtracted from the expected values.
 */
#include "simulation/effects/timing/CombatResultEffect.h"

#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/effects/targets/TargetSelectCombatResultData.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "tests/simulation/effects/TestEffect.h"

namespace qorv {

namespace {

// Each hit causes a damage of 10.
struct ResultEffectTest : TestEffect {
  using Ticks = std::vector<int32_t>;

  Ref<CombatEffectLevelResults> results;
  Ref<UnitInstance> source;
  Ref<UnitInstance> target;

  ResultEffectTest() {
    const auto block = New<CombatResultData>();
    block->m_damage = Damage(10);
    // The block in second place hurts the target of the effect. SelectAlongTheWay puts a block in
    // first place instead, which searches for its targets.
    results = New<CombatEffectLevelResults>(nullptr, block);
    Start();
    source = Spawn(Side::Attacker, {0, 0, 0});
    target = Spawn(Side::Defender, {100, 0, 0});
  }

  // Returns the effects that were created, so that a test can destroy them early or see that there
  // are none.
  CombatEffectsHelper::EffectList Play(CombatResultEffectInfo& a_info) {
    CombatEffectsHelper::EffectList effects;
    CombatEffectsHelper::PlayCombatResultEffect(
        *battle.game->Combat->CreateNewCombatEffectParticipant(target.Get(), source.Get()), results, a_info, -1,
        &effects);
    return effects;
  }
  // Returns the ticks in which the unit is hit, once per hit.
  Ticks Hits(const UnitInstance& a_unit, int32_t a_ticks) {
    Ticks hits;
    for (int32_t tick = 1; tick <= a_ticks; ++tick) {
      const int32_t before = a_unit.HP;
      battle.Tick();
      // Adds the tick once per 10 points lost, so two hits in one tick are listed twice.
      for (int32_t hp = a_unit.HP; hp < before; hp += 10) hits.push_back(tick);
    }
    return hits;
  }
  // Makes the effect hit all enemies on its way.
  void SelectAlongTheWay() {
    const auto line = New<TargetSelectCombatResultData>();
    line->m_selectType = CombatTargetSelectType::Line;
    line->m_targetType = Enums::EffectTargetFilter::EnemyUnits;
    line->m_lineWidth = FixedValue(4);
    line->m_distance = FixedValue(120);
    line->m_damage = Damage(10);
    results = New<CombatEffectLevelResults>(line, nullptr);
  }

  static constexpr auto c_primary = CombatResultTargetSelector::Primary;
};

}  // namespace

TEST_F(ResultEffectTest, InstantEffectLandsAfterItsDuration) {
  CombatTargetedEffectInfo info(0, 0, 0, PositionSelectTime::Start, c_primary);
  Play(info);
  EXPECT_EQ(Hits(*target, 5), Ticks{1});
  info.m_frameStart = 3;
  info.m_frameDuration = 4;
  Play(info);
  // Start 3 plus duration 4 gives tick 7. With both at 0, the effect above lands in the first
  // tick.
  EXPECT_EQ(Hits(*target, 20), Ticks{7});
}

TEST_F(ResultEffectTest, ProjectileFollowsTargetWithSelectTimeImpact) {
  for (const auto& [selects, tick] : {std::pair(PositionSelectTime::Start, 105), {PositionSelectTime::Impact, 155}}) {
    CombatProjectileEffectInfo info(0, 5, 0, selects, c_primary, FixedValue(30));
    target->SetPosition(FixedVector3(100, 0, 0));
    Play(info);
    battle.Ticks(50);
    // Moves the target in mid-flight. At a speed of 30 the projectile covers 1 per tick: with
    // Start it keeps its course of 100 and lands in tick 5 + 100 = 105, with Impact it has to fly
    // 150 and lands in tick 155.
    target->SetPosition(FixedVector3(150, 0, 0));
    EXPECT_EQ(Hits(*target, 150), Ticks{tick - 50});
  }
}

TEST_F(ResultEffectTest, IntervalProjectileHitsEachTargetOnce) {
  SelectAlongTheWay();
  const Ref<UnitInstance> between = Spawn(Side::Defender, {45, 0, 0});
  CombatIntervalProjectileEffectInfo info(0, 0, 0, PositionSelectTime::Start, c_primary, FixedValue(300));
  Play(info);
  const int32_t before = target->HP;
  // At a speed of 300 the projectile covers 10 per tick and passes x = 45 between ticks 4 and 5.
  EXPECT_EQ(Hits(*between, 20), Ticks{5});
  EXPECT_EQ(target->HP, before - 10);
}

TEST_F(ResultEffectTest, GrowingAreaHitsEachTargetOnce) {
  const auto circle = New<TargetSelectCombatResultData>();
  circle->m_selectType = CombatTargetSelectType::Circle;
  circle->m_targetType = Enums::EffectTargetFilter::EnemyUnits;
  circle->m_radius = FixedValue(40);
  circle->m_damage = Damage(10);
  results = New<CombatEffectLevelResults>(circle, nullptr);
  const Ref<UnitInstance> near = Spawn(Side::Defender, {100, 0, 15});
  CombatExpandingEffectInfo info(0, 20, 0, PositionSelectTime::Start, c_primary);
  Play(info);
  // The radius grows to 40 in 20 ticks, so by 2 per tick. At a distance of 15 the unit is outside
  // in tick 7 (14) and inside in tick 8 (16).
  EXPECT_EQ(Hits(*near, 40), Ticks{8});
  EXPECT_EQ(target->HP, 990);
}

TEST_F(ResultEffectTest, AuraPausesDuringStunOfSource) {
  CombatPeriodicEffectInfo info(1, 30, 0, 10, c_primary);
  Play(info);
  EXPECT_EQ(Hits(*target, 60), (Ticks{10, 20, 30}));
  // -1 lets the aura go on without end.
  info.m_frameDuration = -1;
  Play(info);
  EXPECT_EQ(Hits(*target, 25), (Ticks{10, 20}));
  source->StatusEffects()->Add(New<Stunned>(source, 30));
  // The last pulse was 5 ticks ago, so the next one was due in tick 5. The stun of 30 ticks holds
  // up the wait and moves it to tick 36.
  EXPECT_EQ(Hits(*target, 40), (Ticks{36}));
  source->Destroy(true, nullptr);
  // The death of its source ends even an endless aura.
  EXPECT_EQ(Hits(*target, 40), Ticks{});
}

TEST_F(ResultEffectTest, SupportsMaximumDuration) {
  // Adding a single tick to INT32_MAX overflows int32_t, and an end time computed that way would
  // already lie in the past.
  const auto endless = New<CombatPeriodicEffectInfo>(1, INT32_MAX, 0, 10, c_primary);
  Play(*endless);
  EXPECT_EQ(Hits(*target, 25), (Ticks{10, 20}));
}

TEST_F(ResultEffectTest, ToggleAlwaysRunsTwice) {
  CombatToggleEffectInfo info(0, 30, 0);
  Play(info);
  EXPECT_EQ(Hits(*target, 60), (Ticks{1, 30}));
  const auto effects = Play(info);
  battle.Ticks(5);
  battle.game->Combat->m_combatEffects->DestroyEffects(effects);
  // Destroying the effect early does not drop the second run; it comes in the next tick instead of
  // tick 30.
  EXPECT_EQ(Hits(*target, 60), Ticks{1});
}

TEST_F(ResultEffectTest, AppliesResultsAtHealthBreakpoints) {
  CombatHealthIncrementEffectInfo info(0, -1, 0, {0.75f, 0.5f, 0.25f}, false);
  Play(info);
  EXPECT_EQ(Hits(*target, 5), Ticks{});
  source->HP = 400;
  // 400 of 1000 is below both 0.75 and 0.5, so the two results come in the same tick.
  EXPECT_EQ(Hits(*target, 5), (Ticks{1, 1}));
  source->StatusEffects()->Add(New<Stunned>(source, 10));
  battle.Ticks(2);
  source->HP = 200;
  // Falling below 0.25 has no effect during the stun. The result is held back, not lost, and
  // follows once the stun is over.
  EXPECT_EQ(Hits(*target, 5), Ticks{});
  EXPECT_EQ(Hits(*target, 20).size(), 1u);

  source->HP = 1000;
  Play(info);
  battle.Ticks(2);
  source->Destroy(false, nullptr);
  // The new effect has passed no breakpoint yet, so the death of the source releases all three at
  // once. The first effect has used up its own and adds nothing.
  EXPECT_EQ(Hits(*target, 5), (Ticks{1, 1, 1}));
}

TEST_F(ResultEffectTest, CreatesNoEffectWithoutOrigin) {
  CombatToggleEffectInfo toggle(0, 30, 0);
  CombatPeriodicEffectInfo aura(0, 30, 0, 10, c_primary);
  CombatRandomEffectInfo random(0, 0, 0, FixedValue(10));
  CombatTargetedEffectInfo instant(0, 0, 0, PositionSelectTime::Start, c_primary);
  // The target is still there, but these three effects start from the source.
  source = nullptr;
  EXPECT_TRUE(Play(toggle).empty());
  EXPECT_TRUE(Play(aura).empty());
  EXPECT_TRUE(Play(random).empty());
  target = nullptr;
  EXPECT_TRUE(Play(instant).empty());
}

}  // namespace qorv
