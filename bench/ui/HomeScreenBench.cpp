// Measures the home screen while gold, gems and dust fly into its resource bars at the same time.
#include <benchmark/benchmark.h>

#include <vector>

#include "driver/screens/ScreenGame.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {
namespace {

void FrameWithThreeShowers(benchmark::State& a_state) {
  ScreenGame game("content", "Trained");
  std::vector<SeenScreen> huds;
  for (const char* hud : {"WorldRegionTownNameHUDUI", "TownHUDUI", "ResourceHUD"}) huds.push_back(game.Open(hud));
  WorldRegionTownNameHUDUI& top = WorldRegionTownNameHUDUI::Get();
  // The showers get a plain pointer to these settings, so this Ref has to live until the last
  // frame has run.
  const auto settings = New<ResourceShowerSettings>();
  const auto step = [&] {
    // Starts the next three showers only when none is active any more. The load therefore repeats
    // for as long as the benchmark runs, without showers piling up, and some of the measured
    // frames include starting them.
    if (!top.HasActiveResourceShowers()) {
      for (const Enums::RTYPE type : {Enums::RTYPE::GOLD, Enums::RTYPE::TP, Enums::RTYPE::DUST}) {
        top.GenerateResourceShower({568, 320, 0}, type, 1000, -1, settings.Get());
      }
    }
    FrameLoop::Step(1 / 60.0f);
  };
  // One second of frames, in which the first showers start, passes before the timing.
  for (int i = 0; i < 60; ++i) step();
  for (auto _ : a_state) step();
  for (const SeenScreen& hud : huds) DestroyNow(hud.Top());
}
BENCHMARK(FrameWithThreeShowers)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
