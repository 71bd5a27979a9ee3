/*
 * Times two sides of the world map: turning the layout of a point into town data, and asking which
 * points are completed. The layout is filled cell by cell once, and only its conversion is timed.
 * The completion benchmarks read a constant map of 200 points and change nothing.
 */
#include <benchmark/benchmark.h>

#include "simulation/world/POIData.h"
#include "tests/simulation/world/TestWorldMap.h"

namespace qorv {
namespace {

// Builds the town for an attack on a point of the map: 32 x 32 cells with a surrounding wall, roads and 100 buildings.
void CreateTownFromFullLayout(benchmark::State& a_state) {
  TestBattle battle;
  const auto poi = New<POIData>("POIs/Full.json");
  POIGrid& layout = *poi->LayoutData->Grid;
  for (int32_t x = -16; x < 16; ++x) {
    for (int32_t y = -16; y < 16; ++y) {
      const bool isEdge = x == -16 || x == 15 || y == -16 || y == 15;
      if (isEdge) {
        const auto wall = New<POIWall>();
        wall->Tier = 1;
        layout.AddObject(wall, x, y);
      } else if (x % 3 == 0 || y % 3 == 0) {
        layout.AddObject(New<POIRoad>(), x, y);
      } else {
        layout.AddObject(New<POIBuilding>(TestTown::House2, IntVector2{2, 2}, 1, 0, false), x, y);
      }
    }
  }
  // Passes the finished grid through the steps for saving and loading, in that order, before it is
  // used.
  layout.PreSave();
  layout.PostLoad();
  for (auto _ : a_state) benchmark::DoNotOptimize(POIData::MakeTownData(poi.Get(), battle.game.Get(), true));
}
BENCHMARK(CreateTownFromFullLayout)->Unit(benchmark::kMillisecond);

// 200 points in one region, each with its own layout.
struct WideMap : TestWorldMap {
  WideMap() {
    for (int32_t id = 0; id < 200; ++id) {
      AddLayout("Region1/Point" + std::to_string(id));
      // Takes the key of the layout that was added just before, so the two calls must stay in this
      // order.
      AddPoint(id).m_poiLocation = layouts.back()->POIInfo()->m_keyName;
    }
    Load(R"({"RegionsData":[{"TID":1}]})");
  }
};

void CountCompletedPoints(benchmark::State& a_state) {
  const WideMap world;
  for (auto _ : a_state) benchmark::DoNotOptimize(world.Map().GetRegion(1)->CompletedPOIAmount());
}
BENCHMARK(CountCompletedPoints)->Unit(benchmark::kMicrosecond);

void IsPointCompleted(benchmark::State& a_state) {
  const WideMap world;
  // Asks for the point with the highest id, the last one added.
  for (auto _ : a_state) benchmark::DoNotOptimize(world.Map().HasCompletedPOI(199));
}
BENCHMARK(IsPointCompleted)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
