#include <benchmark/benchmark.h>

#include "assets/bundles/BundleManifest.h"
#include "engine/content/Asset.h"
#include "net/ClientConfig.h"
#include "platform/tasks/Runnable.h"
#include "tests/support/TestContentServer.h"

namespace qorv {
namespace {

// A release that ships with the program; its last bundle depends on all others. While files are being read, the game
// clock hardly advances, so that loading does not run into a timeout.
struct ShippedRelease {
  explicit ShippedRelease(int64_t a_bundles) {
    if (!ClientConfig::Get().IsInitialized()) ClientConfig::Get().Load();
    TestContentServer::Release release;
    std::vector<std::string> names;
    for (int64_t i = 0; i < a_bundles; ++i) {
      const std::string name = "Bundle" + std::to_string(i);
      std::vector<Bundle::File> files;
      for (int file = 0; file < 20; ++file) {
        files.push_back({name + "/Text" + std::to_string(i * 20 + file) + ".txt", 0, std::string(5000, 'a')});
      }
      release.push_back(
          {.name = name + ".ab", .files = std::move(files), .includedInPlayer = true, .codes = {"UnlMainGame"}});
      names.push_back(release.back().name);
    }
    names.pop_back();
    release.back().needs = names;
    server.Ship(release);
    const auto packed = TestContentServer::Pack(release, "Root.ab");
    last = release.back().name;
    manifest = New<BundleManifest>();
    manifest->Load(*Bundle::Open(packed.back().second)->Load<TextResource>("BundleManifest.bytes"),
                   ManifestType::BINARY, 1);
  }
  int64_t Run(Routine a_routine) const {
    const RoutineHandle running = Runnable::Run(std::move(a_routine));
    int64_t frames = 0;
    for (; running.Running(); ++frames) FrameLoop::Step(WebRequest::UnfinishedUrls().empty() ? 1.0F / 30 : 0.0001F);
    return frames;
  }

  TestContentServer server;
  std::string last;
  Ref<BundleManifest> manifest;
};

void ChooseDownloads(benchmark::State& a_state) {
  const ShippedRelease release(a_state.range());
  int64_t frames = 0;
  for (auto _ : a_state) frames = release.Run(release.manifest->DownloadContent({"UnlMainGame"}));
  a_state.counters["frames"] = static_cast<double>(frames);
}
BENCHMARK(ChooseDownloads)->Arg(10)->Arg(300)->Unit(benchmark::kMillisecond);

void LoadShippedBundles(benchmark::State& a_state) {
  const ShippedRelease release(a_state.range());
  for (auto _ : a_state) {
    release.Run(release.manifest->LoadBundle(release.last, false, false));
    if (!release.manifest->VerifyRequiredBundles(release.last, true))
      a_state.SkipWithError("The bundles were not loaded.");
    a_state.PauseTiming();
    release.manifest->Unload();
    a_state.ResumeTiming();
  }
}
BENCHMARK(LoadShippedBundles)->Arg(10)->Arg(300)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
