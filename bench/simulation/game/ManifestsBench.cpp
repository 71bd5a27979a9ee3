#include <benchmark/benchmark.h>

#include "engine/content/Content.h"
#include "foundation/types/Types.h"
#include "simulation/game/CoreManager.h"

namespace qorv {
namespace {

// Creates all data managers with the shipped content, as at start-up. Run it from the project's folder.
void StartDataManagers(benchmark::State& a_state) {
  for (auto _ : a_state) {
    Content::SetFolder("content");
    std::vector<Ref<Object>> managers;
    for (const TypeInfo* type : Types::Derived(CoreManager::StaticType())) {
      if (type->CanCreate()) managers.push_back(type->Create());
    }
    benchmark::DoNotOptimize(managers);
  }
}
BENCHMARK(StartDataManagers)->Unit(benchmark::kMillisecond);

// Checks every content file and its references, as the tests do.
void CheckContent(benchmark::State& a_state) {
  for (auto _ : a_state) {
    Content::SetFolder("content");
    if (!Content::CheckAll()) a_state.SkipWithError("The content has errors.");
  }
}
BENCHMARK(CheckContent)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
