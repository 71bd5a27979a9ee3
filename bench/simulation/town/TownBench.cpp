/*
 * Times the grid of a town: loading it, placing and removing buildings, finding paths, testing
 * lines of sight and measuring the distance to a building. Most towns here come from AddHouses,
 * which must run before Load() because it only records the buildings. Benchmarks that change the
 * grid undo the change with the clock paused, so each iteration meets the same town.
 */
#include <benchmark/benchmark.h>

#include "simulation/units/navigation/NodePassageRules.h"
#include "simulation/units/navigation/PathResult.h"
#include "tests/simulation/town/TestTown.h"

namespace qorv {
namespace {

constexpr NodePassageRules c_rules{false, 0, true};

// Adds buildings of 3 by 3 tiles in rows.
void AddHouses(TestTown& a_town, int32_t a_count, int32_t a_columns) {
  for (int32_t i = 0; i < a_count; ++i) {
    // A step of 5 leaves 2 free tiles between buildings that are 3 wide, and half of the extent is
    // subtracted to centre them. For 24 buildings in 6 columns, x runs from -15 to 10 and y from
    // -10 to 5.
    a_town.Record(TestTown::House3,
                  {i % a_columns * 5 - a_columns * 5 / 2, i / a_columns * 5 - a_count / a_columns * 5 / 2});
  }
}

// 100 buildings and 300 walls, each of which needs a free id.
void LoadTown(benchmark::State& a_state) {
  for (auto _ : a_state) {
    a_state.PauseTiming();
    auto town = std::make_unique<TestTown>();
    for (int32_t i = 0; i < 100; ++i) town->Record(TestTown::House1, {i % 10 * 2 - 10, i / 10 * 2 - 10});
    std::vector<IntVector2> walls;
    // The walls take the odd rows from -15 to 13 and the houses above the even rows, so no two
    // records share a position.
    for (int32_t i = 0; i < 300; ++i) walls.push_back({i % 20 - 10, i / 20 * 2 - 15});
    town->Walls(walls);
    a_state.ResumeTiming();
    town->Load();
    a_state.PauseTiming();
    town = nullptr;
    a_state.ResumeTiming();
  }
}
BENCHMARK(LoadTown)->Unit(benchmark::kMillisecond);

void PlaceBuilding(benchmark::State& a_state) {
  TestTown town;
  AddHouses(town, 24, 6);
  town.Load();
  const Ref<BuildingInstance> building = town.manager->FindBuilding(TestTown::House2)->CreateInstance(town.game.Get());
  // This position lies beyond the rows of houses, the last of which is recorded at y 5.
  const auto occupant = New<BuildingTileOccupant>(building, IntVector2(-14, 13));
  for (auto _ : a_state) {
    town.Grid().AddOccupant(occupant, true, true);
    a_state.PauseTiming();
    // Takes the building out again, so that the next iteration finds the place free.
    town.Grid().RemoveOccupant(occupant, true, false, true, false, true);
    a_state.ResumeTiming();
  }
}
BENCHMARK(PlaceBuilding)->Unit(benchmark::kMicrosecond);

void UpdateTreeAfterDestruction(benchmark::State& a_state) {
  TestTown town;
  AddHouses(town, 24, 6);
  town.Load();
  const Ref<TileOccupant> building = town.Grid().GetBuildings(false)[9];
  for (auto _ : a_state) {
    town.Grid().RemovePathNodeOccupant(*building, true);
    a_state.PauseTiming();
    // Puts the building back, as the next iteration removes the same one.
    town.Grid().AddPathNodeOccupant(*building, true);
    a_state.ResumeTiming();
  }
}
BENCHMARK(UpdateTreeAfterDestruction)->Unit(benchmark::kMicrosecond);

void FindPath(benchmark::State& a_state, int32_t a_size, int32_t a_houses, int32_t a_columns) {
  TestTown town(a_size, a_size);
  AddHouses(town, a_houses, a_columns);
  town.Load();
  PathResult result;
  // The path leads from one corner to the opposite one, a tile inside the border: from -15 to 14
  // on both axes for a size of 32, and from -19 to 18 for 40.
  const FixedVector3 from = TestTown::Center(1 - a_size / 2, 1 - a_size / 2);
  const FixedVector3 to = TestTown::Center(a_size / 2 - 2, a_size / 2 - 2);
  for (auto _ : a_state) {
    town.Grid().GeneratePath(c_rules, from, to, false, false, result);
  }
  a_state.counters["points"] = static_cast<double>(result.m_path.size());
}
BENCHMARK_CAPTURE(FindPath, TownOf32With24Buildings, 32, 24, 6);
BENCHMARK_CAPTURE(FindPath, FullTownOf40, 40, 49, 7);

void LineOfSight(benchmark::State& a_state) {
  TestTown town(40, 40);
  AddHouses(town, 49, 7);
  town.Load();
  const QuadNavTree& tree = *town.Grid().NavTree();
  const QuadPoint from(TestTown::Center(-19, 14));
  int32_t x = 0;
  for (auto _ : a_state) {
    // Moves the end point along row 16, with x from -18 to 17, so that the lines differ in angle
    // and length.
    x = (x + 1) % 36;
    benchmark::DoNotOptimize(tree.IsLineOfSight(from, QuadPoint(TestTown::Center(x - 18, 16)), c_rules));
  }
}
BENCHMARK(LineOfSight);

void DistanceFromPoint(benchmark::State& a_state) {
  TestTown town;
  const Ref<BuildingInstance> building = town.Place(TestTown::House3, {0, 0});
  int32_t x = 0;
  for (auto _ : a_state) {
    // As 7 and 200 have no common factor, x takes all 200 values before it repeats. The points
    // then range from -100 to 99 in x and from 0 to 99 in z.
    x = (x + 7) % 200;
    benchmark::DoNotOptimize(building->DistanceFromPoint(FixedVector3(x - 100, 0, x / 2)));
  }
}
BENCHMARK(DistanceFromPoint);

}  // namespace
}  // namespace qorv
