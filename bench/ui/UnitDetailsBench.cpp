// Opens the details of 100 units one after another, and builds the rows of each twice.
#include <benchmark/benchmark.h>

#include <vector>

#include "driver/screens/ScreenGame.h"
#include "engine/frame/FrameLoop.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/UnitDetailsUI.h"

namespace qorv {
namespace {

void DetailsOf100Units(benchmark::State& a_state) {
  ScreenGame game("content", "Trained");
  auto* details = game.Open("UnitDetailsUI").Get<UnitDetailsUI>();
  std::vector<int32_t> kinds;
  for (const Ref<UnitTemplate>& unit : UnitManager::Get().Manifest->UnitTemplates) {
    // Only templates marked as citizens are used. There must be at least one, since the loop below
    // divides by the number of kinds.
    if (unit->IsCitizen) kinds.push_back(unit->UnitTemplateID);
  }
  std::vector<Ref<CitizenData>> units;
  for (size_t i = 0; i < 100; ++i) {
    // Goes through all kinds at level 1, then again at level 2, and returns to 1 after level 10.
    // With 30 kinds, units 0 to 29 have level 1, units 30 to 59 level 2 and units 90 to 99 level
    // 4.
    const int32_t level = static_cast<int32_t>(1 + i / kinds.size() % 10);
    units.push_back(New<CitizenData>(kinds[i % kinds.size()], level));
    game.Player().Town->AllCitizens.push_back(units.back());
  }
  for (auto _ : a_state) {
    for (const Ref<CitizenData>& unit : units) {
      // The first call switches to another unit, the second displays the one already shown. With
      // one frame per unit, an iteration makes 200 calls and runs 100 frames.
      for (int i = 0; i < 2; ++i) details->DisplayCitizen(unit.Get(), false);
      FrameLoop::Step(1 / 30.0f);
    }
  }
  DestroyNow(&details->Owner());
}
BENCHMARK(DetailsOf100Units)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
