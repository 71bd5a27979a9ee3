/*
 * Times the ticks of a running battle under three loads: units on the move, towers against many
 * attackers, and projectiles in flight. Each benchmark sets up its battle once and lets it run on,
 * so an iteration continues from the state that the last one left. Where allocations are counted,
 * CountAllocations reports them as an average per iteration.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/units/TowerControl.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {
namespace {

using Side = TargetableInstance::BattleSide;

void CountAllocations(benchmark::State& a_state, size_t a_count) {
  a_state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(a_count), benchmark::Counter::kAvgIterations);
}

// 100 units that walk back and forth side by side. A frame may run up to 8 ticks, or 6300 after the device was
// suspended.
void TickOfMovingUnits(benchmark::State& a_state) {
  TestBattle battle;
  battle.AddUnitKind(1);
  battle.Load();
  std::vector<Ref<UnitInstance>> units;
  for (int32_t i = 0; i < 100; ++i) {
    // The units start 12 apart in 10 rows of 10, with x from -140 to -32 and z from -60 to 48.
    units.push_back(battle.Spawn(1, Side::Attacker, {i % 10 * 12 - 140, 0, i / 10 * 12 - 60}));
    units.back()->IsLogicStopped = true;
  }
  size_t allocations = 0;
  int32_t tick = 0;
  for (auto _ : a_state) {
    // Gives new orders every 400 timed ticks: 150 forwards at tick 0, 150 back at 400, forwards
    // again at 800. The way is added to each unit's current position.
    if (tick % 400 == 0) {
      a_state.PauseTiming();
      const FixedVector3 way{tick % 800 == 0 ? 150 : -150, 0, 0};
      for (const Ref<UnitInstance>& unit : units) unit->MoveToTarget(unit->Position() + way, true, false);
      // These ticks are neither timed nor added to the tick counter, so the rhythm of 400 stays
      // intact.
      battle.Ticks(20);  // the units turn around
      a_state.ResumeTiming();
    }
    ++tick;
    // Measured around the single tick, which leaves out the allocations made by the orders above.
    const size_t before = Allocations();
    battle.Tick();
    allocations += Allocations() - before;
  }
  CountAllocations(a_state, allocations);
}
BENCHMARK(TickOfMovingUnits)->Unit(benchmark::kMicrosecond);

// 60 towers with two targets each against 100 attackers that cannot be killed within the benchmark.
void ThousandTicksOfTowers(benchmark::State& a_state) {
  TestBattle battle;
  // A reference to the template itself, so the changes below reach the towers. They are made
  // before the towers are recorded and loaded.
  TowerDataTemplate& kind = battle.AddTowerKind(50);
  kind.m_numTargets = 2;
  kind.m_maxRotSpeed = 90;
  battle.AddUnitKind(1).LevelData[0]->Health = 1000000000;
  for (int32_t i = 0; i < 60; ++i) battle.RecordTower(50, {i % 10 * 3 - 15, i / 10 * 3 - 9});
  battle.Load();
  battle.StartCombat();
  for (int32_t i = 0; i < 100; ++i) {
    // The attackers form 4 rows of 25, with x from -150 to 138 and z from 100 to 136.
    battle.Spawn(1, Side::Attacker, {i % 25 * 12 - 150, 0, i / 25 * 12 + 100})->IsLogicStopped = true;
  }
  for (auto _ : a_state) battle.Ticks(1000);
}
BENCHMARK(ThousandTicksOfTowers)->Unit(benchmark::kMillisecond);

// 1000 projectiles in flight.
void TickOfLiveEffects(benchmark::State& a_state) {
  TestBattle battle;
  battle.AddUnitKind(1).AttackEffectData = {TestBattle::Damage(
      1, SerializedCombatEffectInfo::CreateSerializedProjectileInfo(
             0, 0, 0, PositionSelectTime::Start, CombatResultTargetSelector::Primary, FixedValue(0.03f)))};
  battle.Load();
  battle.StartCombat();
  const Ref<UnitInstance> attacker = battle.Spawn(1, Side::Attacker, {0, 0, 0});
  const Ref<UnitInstance> target = battle.Spawn(1, Side::Defender, {100, 0, 0});
  for (int32_t i = 0; i < 1000; ++i) CombatEffectsHelper::PlayUnitAttackEffects(attacker.Get(), target.Get(), 0);
  CombatEffectContainer& effects = *battle.game->Combat->m_combatEffects;
  // The first update runs before the count, so that allocations made only then do not distort the
  // average.
  effects.LogicUpdate();
  const size_t before = Allocations();
  for (auto _ : a_state) effects.LogicUpdate();
  CountAllocations(a_state, Allocations() - before);
}
// The projectiles are launched once and not replaced, so the fixed number of iterations limits how
// long they have to stay in flight.
BENCHMARK(TickOfLiveEffects)->Iterations(10000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
