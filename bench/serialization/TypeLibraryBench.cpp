#include <benchmark/benchmark.h>

#include <random>

#include "foundation/types/Types.h"
#include "serialization/metadata/TypeIndex.h"

namespace qorv::MetadataGen {
namespace {

void DescribeAllTypes(benchmark::State& a_state) {
  const std::vector<const TypeInfo*> types = Types::All();
  for (auto _ : a_state) {
    TypeIndex index;
    for (const TypeInfo* type : types) index.AddType(&Reflect(*type));
    index.Graph.BuildImplicitLinks();
    benchmark::DoNotOptimize(index.Graph.Resolve());
  }
}
BENCHMARK(DescribeAllTypes)->Unit(benchmark::kMillisecond);

// The worst case for ordering: nearly every type depends on all others, directly or indirectly.
void OrderCyclicTypes(benchmark::State& a_state) {
  TypeGraph graph;
  std::vector<TypeTemplatePtr> types;
  for (int i = 0; i < a_state.range(0); ++i) {
    types.push_back(std::make_shared<TypeTemplate>());
    types.back()->FullName = "Type" + std::to_string(i);
    graph.Add(types.back());
  }
  std::minstd_rand random;
  const auto any = [&] { return types[random() % types.size()]; };
  for (size_t i = 0; i < 4 * types.size(); ++i) graph.Add(any(), any());
  for (auto _ : a_state) benchmark::DoNotOptimize(graph.Resolve());
}
BENCHMARK(OrderCyclicTypes)->Arg(500)->Arg(4000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv::MetadataGen
