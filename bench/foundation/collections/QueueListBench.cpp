#include <benchmark/benchmark.h>

#include <random>
#include <vector>

#include "foundation/collections/QueueList.h"

namespace qorv {
namespace {

struct PathNode {
  int32_t cost;
  int32_t CompareTo(const PathNode& a_other) const { return a_other.cost - cost; }
};

// A path search that adds three nodes for each one it expands. The list is reused for all searches.
void OpenListAddAndPop(benchmark::State& a_state) {
  std::mt19937 random(1);
  std::vector<PathNode> nodes(3 * static_cast<size_t>(a_state.range(0)));
  for (PathNode& node : nodes) node.cost = static_cast<int32_t>(random() >> 2);
  SortedQueueList<PathNode*> open(2048);
  for (auto _ : a_state) {
    for (size_t i = 0; i < nodes.size(); i += 3) {
      for (size_t k = 0; k < 3; ++k) open.Add(&nodes[i + k]);
      benchmark::DoNotOptimize(open.PopEnd());
    }
    open.Clear();
  }
  a_state.SetItemsProcessed(a_state.iterations() * static_cast<int64_t>(nodes.size()));
}
BENCHMARK(OpenListAddAndPop)->Arg(50)->Arg(1000);

}  // namespace
}  // namespace qorv
