/*
 * Measures one read from a filled set of preferences and the replacement of a whole file.
 */
#include <benchmark/benchmark.h>

#include "engine/storage/Preferences.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"

namespace qorv {
namespace {

// Target: less than 100 ns.
void PreferenceRead(benchmark::State& a_state) {
  // The keys share a long beginning and differ only in the number at the end.
  for (int i = 0; i < 100; ++i) Preferences::Set("SomeLongerPreferenceKey" + std::to_string(i), i);
  for (auto _ : a_state) benchmark::DoNotOptimize(Preferences::Get("SomeLongerPreferenceKey77", 0));
}
BENCHMARK(PreferenceRead);

// Target: less than 10 ms, including the sync.
void ReplaceFileOf1MB(benchmark::State& a_state) {
  std::string bytes(1 << 20, 'x');
  std::string path = Folders::Files() + "/replaced";
  for (auto _ : a_state) Files::Replace(path, bytes);
}
// Waiting for the disk takes no processor time, so real time is what must be measured.
BENCHMARK(ReplaceFileOf1MB)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
