// Measures showing a town: merging its roads into one mesh, drawing the zones, and travelling to another town and back.
#include <benchmark/benchmark.h>

#include "client/start/QorvSimClient.h"
#include "client/town/AreaMesh.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "driver/screens/ScreenGame.h"
#include "engine/content/Content.h"
#include "engine/frame/FrameLoop.h"
#include "platform/pools/PrefillHelper.h"
#include "server/battle/PlayerRecord.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/land/EnvironmentManager.h"
#include "tests/simulation/town/TestTown.h"

namespace qorv {
namespace {

void DrawZonesOfTown(benchmark::State& a_state) {
  AreaMesh& mesh = AreaMesh::Workspace();
  for (auto _ : a_state) {
    mesh.Clear({32, 32});
    for (int32_t x = 0; x < 32; ++x) {
      for (int32_t y = 0; y < 32; ++y) {
        if ((x * y) % 7 != 0) mesh.AddTile(x, y, x > 20);
      }
    }
    mesh.Build(Color::White, Color::Black);
  }
}
BENCHMARK(DrawZonesOfTown);

void MergeRoadsOfTown(benchmark::State& a_state) {
  Content::SetFolder("content");
  TestTown town;
  town.Load();
  const Ref<EnvironmentManager> lands = New<EnvironmentManager>();
  const Ref<TownRenderer> renderer = New<TownRenderer>(town.town);
  renderer->LoadEnvironmentAsync(Enums::ENVITYPE::FOREST, false);
  while (PrefillHelper::AsyncCaching()) FrameLoop::Step(1 / 30.0f);
  renderer->SpawnOutskirts();
  for (int i = 0; i < 1024; ++i) {
    renderer->GetShape(static_cast<RoadTileOccupant::Shape>(i % 5), {static_cast<float>(i), 0, 0}, {});
  }
  for (auto _ : a_state) {
    renderer->RemoveShapeOrVariant(renderer->GetShape(RoadTileOccupant::Shape::Turn, {}, {}));
    renderer->CreateShapeMeshes();
    a_state.PauseTiming();
    FrameLoop::Step(1 / 30.0f);
    a_state.ResumeTiming();
  }
  renderer->DestroyAll();
}
BENCHMARK(MergeRoadsOfTown)->Unit(benchmark::kMicrosecond);

void VisitOtherTown(benchmark::State& a_state) {
  ScreenGame game("content", "Trained");
  game.Client().PlayerDataContainer = ReadPlayer("content", "Trained");
  Exchange::Start();
  TownClientManager& towns = *SceneObject::Clone(*Content::Load<SceneObject>("Game/Town"))->Get<TownClientManager>();
  const auto load = [&] {
    do FrameLoop::Step(1 / 30.0f);
    while (towns.IsLoadingTown());
  };
  load();
  for (auto _ : a_state) {
    towns.PreviewTown(ReadPlayer("content", "Rival")->Town);
    load();
    towns.ReturnHome();
    load();
  }
}
BENCHMARK(VisitOtherTown)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
