/*
 * Checks effects that let a tower or unit summon creatures, either by time or after the deaths of
 * watched units. The tests compare the number of spawned instances of the owner before and after
 * ticks or kills. Timed summons depend on intervals, a limit of living creatures, stuns, the
 * combat stage and, if asked for, a target in range. For summons on death, several units apply the
 * effect to one owner, and their deaths are counted together until enough have died.
 */
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/effects/summons/CreateUnitOnDeath.h"
#include "simulation/effects/summons/TimedUnitSummons.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

using Side = TargetableInstance::BattleSide;

namespace {

struct UnitSummonTest : testing::Test {
  static constexpr int32_t c_creature = 2;
  TestBattle battle;
  Ref<BuildingInstance> tower;

  UnitSummonTest() {
    battle.AddUnitKind(1);
    // Kinds 2 to 4 can be summoned; kind 1 is used for owners, sources and watched units.
    for (int32_t id = c_creature; id < 5; ++id) battle.AddUnitKind(id);
    battle.AddTowerKind(50);
    battle.RecordTower(50, {0, 0});
    battle.Load();
    battle.StartCombat();
    tower = battle.BuildingAt({0, 0});
  }

  // Returns the ticks in which the tower summons.
  std::vector<int32_t> Summons(int32_t a_ticks) {
    std::vector<int32_t> ticks;
    for (int32_t tick = 1; tick <= a_ticks; ++tick) {
      const int32_t before = tower->SpawnedInstancesCount();
      battle.Tick();
      // Compares the count around a single tick, so a creature that died in the same tick would
      // hide a summon. Tests therefore kill between calls.
      if (tower->SpawnedInstancesCount() > before) ticks.push_back(tick);
    }
    return ticks;
  }
  // Kills the first living creature. The dead leave the list, so repeated calls reach different
  // ones.
  void KillOne() { Ref<TargetableInstance>(tower->SpawnedInstances()[0])->Destroy(true, nullptr); }
};

}  // namespace

TEST_F(UnitSummonTest, WaitsForNextWaveUntilAllAreDead) {
  tower->StatusEffects()->Add(
      New<ReinforceUnitSummon>(tower, c_creature, 1, 3, 300, 15, 0, 2, 0, UnitSummonEffect::EffectList{}, false));
  // The first creature comes in tick 300 + 15 + 1 = 316 and the other two follow 15 ticks apart.
  // Nothing more happens up to tick 700 while the three are alive.
  EXPECT_EQ(Summons(700), (std::vector<int32_t>{316, 331, 346}));
  KillOne();
  KillOne();
  // One survivor is enough to hold back the next wave. Once it dies, the full wait starts again,
  // with the same tick numbers as before.
  EXPECT_EQ(Summons(400), std::vector<int32_t>{});
  KillOne();
  EXPECT_EQ(Summons(346), (std::vector<int32_t>{316, 331, 346}));
}

TEST_F(UnitSummonTest, PeriodicSummonWaitsForLimitAndStun) {
  tower->StatusEffects()->Add(
      New<PeriodicUnitSummon>(tower, c_creature, 1, 2, 90, 0, UnitSummonEffect::EffectList{}, false));
  // With 2 creatures allowed, the summons due from tick 270 on have to wait.
  EXPECT_EQ(Summons(400), (std::vector<int32_t>{90, 180}));
  const auto creature = Cast<UnitInstance>(tower->SpawnedInstances()[0]);
  EXPECT_EQ(creature->TemplateID(), c_creature);
  EXPECT_EQ(creature->Side(), Side::Defender);
  KillOne();
  // The interval of 90 has long passed, so the freed place is filled in the next tick.
  EXPECT_EQ(Summons(10), std::vector<int32_t>{1});
  tower->StatusEffects()->Add(New<Stunned>(tower, 100));
  KillOne();
  // The stun ends in tick 101 and the summon follows in the next one. The interval does not start
  // anew after the stun.
  EXPECT_EQ(Summons(110), std::vector<int32_t>{102});
}

TEST_F(UnitSummonTest, DoesNotSummonAfterBattle) {
  tower->StatusEffects()->Add(
      New<PeriodicUnitSummon>(tower, c_creature, 1, -1, 10, 0, UnitSummonEffect::EffectList{}, false));
  battle.game->Combat->SetStage(CombatManager::Stage::PostCombat);
  EXPECT_EQ(Summons(30), std::vector<int32_t>{});
  battle.game->Combat->SetStage(CombatManager::Stage::PreCombat);  // defenders summon while the attacker is scouting
  // The interval of 10 ran out during the 30 ticks after combat, so the first tick in a stage that
  // permits summons already brings one.
  EXPECT_EQ(Summons(5), std::vector<int32_t>{1});
}

TEST_F(UnitSummonTest, UnitSummonsWithTargetInRange) {
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, {100, 0, 100});
  const Ref<UnitInstance> enemy = battle.Spawn(1, Side::Defender, {121, 0, 100});
  unit->IsLogicStopped = enemy->IsLogicStopped = true;
  unit->StatusEffects()->Add(
      New<PeriodicUnitSummon>(unit, c_creature, 1, -1, 10, 0, UnitSummonEffect::EffectList{}, true));
  unit->EngagedTarget = enemy;
  battle.Ticks(20);
  // The target is 21 away, just too far, although the interval of 10 has passed. At a distance of
  // 20 the summon comes in the next tick.
  EXPECT_EQ(unit->SpawnedInstancesCount(), 0);
  enemy->SetPosition(FixedVector3(120, 0, 100));
  battle.Tick();
  EXPECT_EQ(unit->SpawnedInstancesCount(), 1);
}

TEST_F(UnitSummonTest, CreatureLevelDependsOnSource) {
  // The entry is copied out first because assign replaces the contents of the vector that holds
  // it. All levels then share this entry; only their number matters here.
  const auto level = battle.units->FindUnit(c_creature)->LevelData[0];
  battle.units->FindUnit(c_creature)->LevelData.assign(8, level);
  battle.units->FindUnit(1)->LevelData.assign(10, level);
  const SummonCreatueLevelOverrideData data;
  const auto levelFor = [&](int32_t a_sourceLevel) {
    const Ref<UnitInstance> source =
        TownInstance::CreateCombatant(*battle.game, 1, Side::Attacker, a_sourceLevel, false, true, false);
    return data.GetSummonedCreatureLevelData(*source, c_creature);
  };
  // The creature's level is not the source's level: with 10 entries for the source and 8 for the
  // creature, 5 becomes 3 and 1 becomes 0.
  EXPECT_EQ(levelFor(5), 3);
  EXPECT_EQ(levelFor(1), 0);
}

namespace {

struct SummonOnDeathTest : UnitSummonTest {
  std::vector<Ref<UnitInstance>> watched;

  SummonOnDeathTest() {
    for (int32_t i = 0; i < 5; ++i) {
      // The units stand 20 apart, so a place of death tells which one died.
      watched.push_back(battle.Spawn(1, Side::Defender, {-100 + 20 * i, 0, -100}));
      watched.back()->IsLogicStopped = true;
    }
  }
  // Lets the first a_count of the watched units apply the effect to a_owner.
  void Apply(const Ref<TargetableInstance>& a_owner, size_t a_count, int32_t a_deaths = 3,
             std::vector<int32_t> a_ids = {}, int32_t a_maxActive = 0) {
    // Each watched unit is the source of its own effect, while all effects go to the same owner.
    for (size_t i = 0; i < a_count; ++i) {
      const auto effect = New<CreateUnitOnDeath>(a_owner, c_creature, a_ids, 2, 1, a_maxActive == 0 ? -1 : a_maxActive,
                                                 CombatResultTargetSelector::Source, a_deaths, 0, 0, 0, 0,
                                                 UnitSummonEffect::EffectList{}, UnitSummonEffect::EffectList{}, false);
      effect->SetSource(watched[i]);
      a_owner->StatusEffects()->Add(effect);
    }
    battle.Tick();
  }
  void Kill(size_t a_index) { watched[a_index]->Destroy(true, nullptr); }
};

}  // namespace

TEST_F(SummonOnDeathTest, SummonsWhereLastWatchedUnitDied) {
  Apply(tower, 5);
  Apply(tower, 4);  // the fifth unit is not watched any more
  Kill(0);
  // This death does not count, since the second round of effects came from the first four units
  // only. Units 0, 1 and 2 make up the three deaths needed.
  Kill(4);
  Kill(1);
  EXPECT_EQ(tower->SpawnedInstancesCount(), 0);
  // The position is read before the unit is destroyed, to compare it with the place of the summon.
  const FixedVector3 place = watched[2]->Position();
  Kill(2);
  ASSERT_EQ(tower->SpawnedInstancesCount(), 1);
  EXPECT_EQ(tower->SpawnedInstances()[0]->Position(), place);
  // This is the first death of a new count. It alone keeps the effect in place after the creature
  // has died too.
  Kill(3);
  battle.Tick();
  KillOne();
  battle.Tick();
  EXPECT_TRUE(tower->StatusEffects()->Contains<CreateUnitOnDeath>());  // a death is still counted
}

TEST_F(SummonOnDeathTest, RemovesItselfWhenNothingIsPending) {
  Apply(tower, 1, 1);
  Kill(0);
  battle.Tick();
  // No watched unit is left, but the effect stays as long as its creature lives and goes in the
  // tick after that one's death.
  EXPECT_TRUE(tower->StatusEffects()->Contains<CreateUnitOnDeath>());
  KillOne();
  battle.Tick();
  EXPECT_FALSE(tower->StatusEffects()->Contains<CreateUnitOnDeath>());
}

TEST_F(SummonOnDeathTest, SelectsCreatureByNumberOfSameUnits) {
  const Ref<UnitInstance> owner = watched[4];  // one of five units of this type
  Apply(owner, 3, 1, {2, 3, 4});
  const int32_t id = battle.game->Combat->GetNextCombatEffectID();
  Kill(1);
  ASSERT_EQ(owner->SpawnedInstancesCount(), 1);
  // With the few units of this type on the field, the second of the three ids is chosen. After
  // eight more have been spawned, the next death selects the last id.
  EXPECT_EQ(owner->SpawnedInstances()[0]->TemplateID(), 3);
  EXPECT_GT(battle.game->Combat->GetNextCombatEffectID(), id + 1);  // selecting the creature also takes an id
  for (int i = 0; i < 8; ++i) battle.Spawn(1, Side::Defender, {100, 0, 100})->IsLogicStopped = true;
  Kill(2);
  ASSERT_EQ(owner->SpawnedInstancesCount(), 2);
  EXPECT_EQ(owner->SpawnedInstances()[1]->TemplateID(), 4);
}

}  // namespace qorv
