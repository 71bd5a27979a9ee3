#include <benchmark/benchmark.h>

#include "engine/content/Content.h"
#include "foundation/types/Types.h"
#include "simulation/game/CoreManager.h"

namespace qorv {
namespace {

// Creates all data managers with the shipped content, as at start-up. Run it from the project's folder.
void StartingTheDataManagers(benchmark::State& a_state) {
  for (auto _ : a_state) {
    Content::SetFolder("content");
    std::vector<Ref<Object>> managers;
    for (const TypeInfo* type : Types::Derived(CoreManager::StaticType())) {
      if (type->CanCreate()) managers.push_back(type->Create());
    }
    benchmark::DoNotOptimize(managers);
  }
}
BENCHMARK(StartingTheDataManagers)->Unit(benchmark::kMillisecond);

// Checks every content file and its references, as the tests do.
void CheckingTheContent(benchmark::State& a_state) {
  for (auto _ : a_state) {
    Content::SetFolder("content");
    if (!Content::CheckAll()) a_state.SkipWithError("the content is not sound");
  }
}
BENCHMARK(CheckingTheContent)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
