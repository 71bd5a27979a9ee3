#include <benchmark/benchmark.h>

#include <random>
#include <vector>

#include "foundation/math/FixedMath.h"
#include "foundation/math/FixedVectors.h"

namespace qorv {
namespace {

// Returns random offsets as units measure them, from a few tiles to the width of a town.
std::vector<FixedVector3> Offsets() {
  std::mt19937 random(1);
  std::vector<FixedVector3> offsets(4096);
  const auto component = [&] { return FixedValue::FromRaw(static_cast<int32_t>(random()) >> (8 + random() % 6)); };
  for (FixedVector3& offset : offsets) offset = {component(), FixedValue::ZERO, component()};
  return offsets;
}

template <class F>
void OnOffsets(benchmark::State& a_state, F a_work) {
  const std::vector<FixedVector3> offsets = Offsets();
  size_t i = 0;
  for (auto _ : a_state) benchmark::DoNotOptimize(a_work(offsets[i++ % offsets.size()]));
}

void VectorMagnitude(benchmark::State& a_state) {
  OnOffsets(a_state, [](const FixedVector3& a_v) { return a_v.Magnitude(); });
}
BENCHMARK(VectorMagnitude);

void VectorSqrMagnitude(benchmark::State& a_state) {
  OnOffsets(a_state, [](const FixedVector3& a_v) { return a_v.SqrMagnitude(); });
}
BENCHMARK(VectorSqrMagnitude);

void VectorNormalize(benchmark::State& a_state) {
  OnOffsets(a_state, [](FixedVector3 a_v) {
    a_v.Normalize();
    return a_v;
  });
}
BENCHMARK(VectorNormalize);

void Atan2(benchmark::State& a_state) {
  OnOffsets(a_state, [](const FixedVector3& a_v) { return FixedMath::Atan2(a_v.x, a_v.z); });
}
BENCHMARK(Atan2);

}  // namespace
}  // namespace qorv
