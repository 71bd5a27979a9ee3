#include <benchmark/benchmark.h>

#include "assets/AssetCacher.h"
#include "assets/AssetManifest.h"
#include "engine/content/Asset.h"
#include "engine/content/Build.h"
#include "engine/frame/FrameLoop.h"
#include "foundation/time/Stopwatch.h"

namespace qorv {
namespace {

// Makes an asset manifest of LARGEST_SEEN_MANIFEST_SIZE bytes.
Ref<TextResource> LargeTable(std::vector<int32_t>& a_ids) {
  AMList list;
  for (size_t size = 4; size < AssetManifest::LARGEST_SEEN_MANIFEST_SIZE; size += 5 + list.items.back().ap.size()) {
    const AssetPath path("Buildings/Common/Building" + std::to_string(list.items.size()) + ".tree");
    a_ids.push_back(AssetManifest::GetAssetHashCode(path));
    list.items.push_back({a_ids.back(), path.Path()});
  }
  return New<TextResource>(list.ToByteArray());
}

void LoadLargeAssetManifest(benchmark::State& a_state) {
  std::vector<int32_t> ids;
  const Ref<TextResource> table = LargeTable(ids);
  for (auto _ : a_state) {
    AssetManifest manifest;
    manifest.Load(table, ManifestType::BINARY);
  }
}
BENCHMARK(LoadLargeAssetManifest)->Unit(benchmark::kMillisecond);

void Find100000AssetPaths(benchmark::State& a_state) {
  std::vector<int32_t> ids;
  AssetManifest manifest;
  manifest.Load(LargeTable(ids), ManifestType::BINARY);
  for (auto _ : a_state) {
    for (size_t i = 0; i < 100'000; ++i) benchmark::DoNotOptimize(manifest[ids[i * 7919 % ids.size()]]);
  }
}
BENCHMARK(Find100000AssetPaths)->Unit(benchmark::kMillisecond);

void Cache47Assets(benchmark::State& a_state) {
  constexpr int32_t c_first = 900'000'000;
  std::vector<int32_t> ids;
  for (int32_t i = 0; i < 47; ++i) {
    ids.push_back(c_first + i);
    Build("Batch" + std::to_string(i)).Id(ids.back()).Child(Build("Part")).Register();
  }
  AssetCacher& cacher = AssetCacher::Get();
  double longest = 0;
  for (auto _ : a_state) {
    bool isComplete = false;
    cacher.CacheAssetsAsync(ids, 1, [&] { isComplete = true; });
    while (!isComplete) {
      const Stopwatch frame = Stopwatch::Started();
      FrameLoop::Step(1.0F / 30);
      longest = std::max(longest, frame.Milliseconds());
    }
    cacher.ClearCache(false);
  }
  a_state.counters["longest frame, ms"] = longest;
}
BENCHMARK(Cache47Assets)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
