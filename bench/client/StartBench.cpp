// Measures the start of the game up to the player's town, with a game server on this machine, and an idle frame of the
// town.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include "assets/AssetFactory.h"
#include "client/start/QorvSimClient.h"
#include "driver/TestClock.h"
#include "driver/servers/LocalServer.h"
#include "engine/content/Content.h"
#include "engine/device/Network.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "ui/flow/QorvUICentralizer.h"

namespace qorv {
namespace {

void LoadGame() {
  Network::SetKind(NetworkKind::Local);
  Display::SetSize(1136, 640);
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  Content::SetFolder("content");
  AssetFactory::Instance();
  Scenes::Load("MainMenu");
}

void StartUntilTownIsShown(benchmark::State& a_state) {
  const LocalServer server;
  QorvUICentralizer::OnStartupComplete.Add(nullptr, [] { FrameLoop::Quit(); });
  for (auto _ : a_state) {
    LoadGame();
    FrameLoop::Run();
  }
}
BENCHMARK(StartUntilTownIsShown)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);

void IdleFrameOfTown(benchmark::State& a_state) {
  const DateTime now = Clock::Utc();  // the server uses the real time
  TestClock clock;
  clock.SetUtc(now);
  const LocalServer server({.neighbours = true, .offers = true});
  LoadGame();
  // Waits until all requests at the start are answered and the camera has stopped.
  constexpr int c_framesToRest = 600;
  for (int i = 0; i < c_framesToRest;) {
    FrameLoop::Step(1 / 30.0f);
    ::usleep(1000);
    if (QorvSimClient::HasInstance() && Current::Player()) ++i;
  }
  for (auto _ : a_state) FrameLoop::Step(1 / 30.0f);
}
BENCHMARK(IdleFrameOfTown)->Unit(benchmark::kMicrosecond)->Iterations(1000);

}  // namespace
}  // namespace qorv
