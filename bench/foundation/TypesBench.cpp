/*
 * Measures two costly cases of the type lookup: filling the lists from nothing and searching for a
 * member that does not exist.
 */
#include <benchmark/benchmark.h>

#include "platform/tasks/Runnable.h"
#include "platform/types/Reflection_Extension.h"

namespace qorv {
namespace {

void FillTypeLists(benchmark::State& a_state) {
  for (auto _ : a_state) {
    // Without this only the first pass would fill the lists, and the others would read the cache.
    Reflection_Extension::ClearCache();
    const ModuleList modules = Reflection_Extension::GetCachedAssemblies();
    for (const std::string& module : *modules) benchmark::DoNotOptimize(Reflection_Extension::GetCachedTypes(module));
  }
}
BENCHMARK(FillTypeLists);

void FindMemberThroughTheBases(benchmark::State& a_state) {
  using enum BindingFlags;
  for (auto _ : a_state) {
    // No member has this name, so the search cannot stop early at a match.
    benchmark::DoNotOptimize(
        TypeExtension::FindMember(TypeOf<Runnable>(), "NoSuchMember", Instance | Static | Public | NonPublic));
  }
}
BENCHMARK(FindMemberThroughTheBases);

}  // namespace
}  // namespace qorv
