#include <benchmark/benchmark.h>

#include "storage/SecureData.h"

namespace qorv {
namespace {

// One change of a currency's balance.
void ChangeSecureBalance(benchmark::State& a_state) {
  SecureDecimal balance(100);
  for (auto _ : a_state) balance = balance.Data() + Decimal(1);
}
BENCHMARK(ChangeSecureBalance);

}  // namespace
}  // namespace qorv
