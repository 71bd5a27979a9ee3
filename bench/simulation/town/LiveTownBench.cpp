/*
 * Times the work of a live town with many occupants: pushing units apart, loading, listing targets
 * and looking up the targets on a tile. FullTown only records its buildings and walls when
 * constructed. Load() then creates the town, and Fill() does the same and adds units, so the
 * loading benchmark calls Load() alone and the target benchmarks call Fill().
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {
namespace {

using Side = TargetableInstance::BattleSide;

// 100 units in a grid of 10 by 10, at a distance of 2.
void PushUnitsInCrowd(benchmark::State& a_state) {
  TestBattle battle;
  battle.AddUnitKind(1);
  battle.Load();
  battle.StartCombat();
  for (int32_t i = 0; i < 100; ++i) battle.Spawn(1, Side::Attacker, {i % 10 * 2, 0, i / 10 * 2});
  // A first call before the count starts keeps one-time allocations out of the result. The counter
  // is a total over all iterations, not an average.
  battle.town->CalculatePush();
  const size_t before = Allocations();
  for (auto _ : a_state) battle.town->CalculatePush();
  a_state.counters["allocations"] = static_cast<double>(Allocations() - before);
}
BENCHMARK(PushUnitsInCrowd)->Unit(benchmark::kMicrosecond);

// 300 houses, 100 walls and 100 units.
struct FullTown : TestBattle {
  FullTown() {
    AddUnitKind(1);
    std::vector<IntVector2> walls;
    // The houses fill the rows -10 to -1 and the walls below the rows 5 to 8, so their positions
    // do not overlap.
    for (int32_t i = 0; i < 300; ++i) Record(House1, {i % 30 - 15, i / 30 - 10});
    for (int32_t i = 0; i < 100; ++i) walls.push_back({i % 30 - 15, i / 30 + 5});
    Walls(walls);
  }
  void Fill() {
    Load();
    // Odd numbers attack and even ones defend, which gives 50 units to each side.
    for (int32_t i = 0; i < 100; ++i) Spawn(1, i % 2 ? Side::Attacker : Side::Defender, {i % 10 * 3, 0, i / 10 * 3});
  }
};

void LoadFullTown(benchmark::State& a_state) {
  for (auto _ : a_state) {
    a_state.PauseTiming();
    auto town = std::make_unique<FullTown>();
    a_state.ResumeTiming();
    town->Load();
    a_state.PauseTiming();
    // Destroys the town while the clock is paused, so that only Load() is timed.
    town = nullptr;
    a_state.ResumeTiming();
  }
}
BENCHMARK(LoadFullTown)->Unit(benchmark::kMillisecond);

void GetTargets(benchmark::State& a_state) {
  FullTown town;
  town.Fill();
  TownInstance::Targets targets;
  // Fills the list once before counting, as the loop reuses the same list.
  town.town->GetTargets(TargetListType::Both, true, targets);
  const size_t before = Allocations();
  for (auto _ : a_state) town.town->GetTargets(TargetListType::Both, true, targets);
  a_state.counters["targets"] = static_cast<double>(targets.size());
  a_state.counters["allocations"] = static_cast<double>(Allocations() - before);
}
BENCHMARK(GetTargets);

void GetAllTargetsOnTile(benchmark::State& a_state) {
  FullTown town;
  town.Fill();
  std::vector<TargetableInstance*> targets;
  targets.reserve(100);
  int32_t x = 0;
  for (auto _ : a_state) {
    // Cycles through 30 tiles of row 0, with x from -15 to 14, so that successive calls ask for
    // different tiles.
    x = (x + 1) % 30;
    town.town->GetAllTargetsOnTile({x - 15, 0}, targets);
    benchmark::DoNotOptimize(targets.data());
  }
}
BENCHMARK(GetAllTargetsOnTile);

}  // namespace
}  // namespace qorv
