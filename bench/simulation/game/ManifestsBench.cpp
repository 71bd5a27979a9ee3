#include <benchmark/benchmark.h>

#include "engine/content/Content.h"
#include "foundation/types/Types.h"
#include "simulation/game/CoreManager.h"

namespace qorv {
namespace {

// All data managers with the content that ships, as at start-up. Run it from the project's folder.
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

// The check of every file and of what the files name, as each run of the tests does it.
void CheckingTheContent(benchmark::State& a_state) {
  for (auto _ : a_state) {
    Content::SetFolder("content");
    if (!Content::CheckAll()) a_state.SkipWithError("the content is not sound");
  }
}
BENCHMARK(CheckingTheContent)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
