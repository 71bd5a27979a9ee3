// A frame of a fight with 60 health bars of walking units, a third of which lose health.
#include <benchmark/benchmark.h>

#include <cmath>
#include <vector>

#include "client/start/QorvSimClient.h"
#include "driver/screens/ScreenGame.h"
#include "engine/frame/FrameLoop.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/combat/InWorld_Healthbar.h"

namespace qorv {
namespace {

void FrameWith60HealthBars(benchmark::State& a_state) {
  constexpr int32_t c_full = 100000;
  const ScreenGame game("content", "");
  std::vector<SceneObject*> units;
  std::vector<InWorld_Healthbar*> bars;
  for (int i = 0; i < 60; ++i) {
    units.push_back(SceneObject::New("Unit"));
    bars.push_back(UIManager::Get().OpenUI<InWorld_Healthbar>(game.Client().UISettings()->HealthbarTID()));
    const auto type = static_cast<HealthBarType>(i % 5);
    // With i % 5, each of the five types gets 12 of the 60 bars. Only type 2 is given the number
    // 7, the others get -1.
    bars.back()->ShowHealthBar(units.back(), type, i % 5 == 2 ? 7 : -1, Enums::RARITY::COMMON);
  }
  int32_t frame = 0;
  const auto step = [&] {
    ++frame;
    for (size_t i = 0; i < units.size(); ++i) {
      // An angle in radians. Units walk on a circle of radius 50, one radian apart, and advance by
      // 1/30 per frame, so every position changes in every frame.
      const float way = static_cast<float>(frame) / 30 + static_cast<float>(i);
      units[i]->SetPosition({50 * std::cos(way), 0, 50 * std::sin(way)});
      // Falls by one per frame and starts again at c_full: 99999 in frame 1, 1 in frame 99999,
      // 100000 in the next. It never reaches 0.
      const int32_t left = c_full - frame % c_full;
      if (i % 3 == 0) bars[i]->SetFill(static_cast<float>(left) / c_full, left);
    }
    FrameLoop::Step(1 / 30.0f);
  };
  // The frames after opening the bars are left out of the timing.
  for (int i = 0; i < 60; ++i) step();
  for (auto _ : a_state) step();
}
BENCHMARK(FrameWith60HealthBars)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
