#include <benchmark/benchmark.h>

#include "storage/SecureData.h"

namespace qorv {
namespace {

// As a balance changes.
void ReadAndWriteABalance(benchmark::State& a_state) {
  SecureDecimal balance(100);
  for (auto _ : a_state) balance = balance.Data() + Decimal(1);
}
BENCHMARK(ReadAndWriteABalance);

}  // namespace
}  // namespace qorv
