// Measures opening the world map and a region and closing the map again. The first visit creates all objects and is not
// measured.
#include <benchmark/benchmark.h>

#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "driver/screens/ScreenGame.h"
#include "engine/content/Content.h"
#include "engine/frame/FrameLoop.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/MapActions.h"
#include "server/battle/PlayerRecord.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapInstance.h"

namespace qorv {
namespace {

void Answer() {
  const std::vector<Ref<ServerAction>> waiting = ServerActionManager::Get().WaitingActions();
  for (const Ref<ServerAction>& action : waiting) {
    if (As<UpdatePeriodicPOIStateAction>(action) && action->OnActionProcessed) {
      std::exchange(action->OnActionProcessed, nullptr)(*action, Value());
    }
  }
}

void OpenAndCloseMaps(benchmark::State& a_state) {
  ScreenGame game("content", "Trained");
  game.Client().PlayerDataContainer = ReadPlayer("content", "Trained");
  Exchange::Start();
  auto& towns = *SceneObject::Clone(*Content::Load<SceneObject>("Game/Town"))->Get<TownClientManager>();
  auto& map = *SceneObject::Clone(*Content::Load<SceneObject>("Game/WorldMap"))->Get<WorldMapClientManager>();
  const auto wait = [&](const bool& a_waits) {
    do {
      Answer();
      FrameLoop::Step(1 / 30.0f);
    } while (a_waits);
  };
  const auto load = [&] {
    do FrameLoop::Step(1 / 30.0f);
    while (towns.IsLoadingTown());
  };
  load();
  game.Game().CurrentTown->RemoveActiveCitizens();  // no walking citizens in the measured frames
  while (!map.WorldMapObject()) FrameLoop::Step(1 / 30.0f);
  RegionData& region = *game.Game().Player->Map->GetRegion(1);
  const auto visit = [&] {
    map.OpenWorldMap(true);
    wait(map.LoadingMap);
    map.SetupRegionMap(&region, nullptr);
    wait(map.LoadingMap);
    map.CloseMap();
  };
  visit();
  for (auto _ : a_state) visit();
}
BENCHMARK(OpenAndCloseMaps)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
