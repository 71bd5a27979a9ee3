#include <benchmark/benchmark.h>

#include "assets/startup/UIPatching.h"
#include "engine/scene/Scenes.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/time/Stopwatch.h"
#include "net/ClientConfig.h"
#include "tests/support/TestContentServer.h"

namespace qorv {
namespace {

// A cold start to the main scene with all content on the device, at 30 frames per second. The real time is what the
// player waits; the CPU time is the work done meanwhile.
void ColdStart(benchmark::State& a_state) {
  TestContentServer server;
  TestContentServer::Release release{
      {.name = "Lang.ab", .files = {{"Strings/Global.txt", 0, "Hello\nHello"}}, .alwaysLoaded = true},
      {.name = "Lgn.ab"},
      {.name = "PE.ab"},
      {.name = "Main.ab", .files = {{"Levels/MainMenu.scene", 0, "[]"}}}};
  while (release.size() < static_cast<size_t>(a_state.range())) {
    release.push_back({.name = "Bundle" + std::to_string(release.size()) + ".ab"});
  }
  for (TestBundle& bundle : release) {
    bundle.includedInPlayer = true;
    bundle.codes = {"UnlMainGame"};
    for (int i = 0; i < 20; ++i) {
      bundle.files.push_back({bundle.name + "/" + bundle.name + std::to_string(i) + ".txt", 0, std::string(5000, 'a')});
    }
  }
  server.Ship(release);
  server.Publish("", release);
  server.Put("/versions.txt", "1.8a r0");
  Content::SetFolder("content");
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  ClientConfig::Get().Load();  // reads the addresses of `server`
  ClientVersion("1.8a", "").SetLocalRelease();
  int64_t frames = 0;
  for (auto _ : a_state) {
    frames = 0;
    Scenes::Load("PatchingScene");
    do {
      const Stopwatch frame = Stopwatch::Started();
      FrameLoop::Step(1.0F / 30);
      ::usleep(static_cast<useconds_t>(std::max(0.0, 33'333 - 1000 * frame.Milliseconds())));
    } while (++frames < 3000 && Scenes::ActiveName() != "MainMenu");
    if (frames == 3000) a_state.SkipWithError("The main scene was not loaded within 3000 frames.");
  }
  a_state.counters["frames"] = static_cast<double>(frames);
}
BENCHMARK(ColdStart)->Arg(10)->Arg(300)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
