/*
 * Times the two halves of keeping a currency ledger: adding to a currency between Ledger::Start
 * and Ledger::Stop, and handing entries to a LedgerRegistry that is opened on a file. Each
 * iteration covers a whole batch of 10,000 changes, so the reported time is that of the batch.
 */
#include <benchmark/benchmark.h>

#include "foundation/files/Folders.h"
#include "net/ports/LoginIDsPort.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/currency/LedgerRegistry.h"

namespace qorv {
namespace {

PurchaseInfo Reward(int a_number) {
  PurchaseInfo info(LedgerReason::Reward);
  info.transactionReferenceNumber = std::to_string(a_number);
  return info;
}

// The cost of 10,000 changes in one frame on the main thread.
void Add10000LedgerEntries(benchmark::State& a_state) {
  const auto gold = New<Currency>(TenderType::Basic, 1, "Gold", Decimal());
  const PurchaseInfo info = Reward(1);
  for (auto _ : a_state) {
    Ledger::Start();
    for (int i = 0; i < 10000; ++i) gold->Add(1, &info);
    Ledger::Stop();
  }
}
BENCHMARK(Add10000LedgerEntries)->Unit(benchmark::kMillisecond);

// The cost of storing 10,000 changes, which the worker thread does.
void Store10000LedgerEntries(benchmark::State& a_state) {
  LedgerRegistry registry(Folders::Files() + "/Ledger.db");
  for (auto _ : a_state) {
    LedgerRegistry::Entries entries;
    // The entries are built within the timed part, so their creation counts towards the result
    // along with Update().
    for (int i = 0; i < 10000; ++i) entries.push_back(New<Ledger::Entry>("G", 1, i, Reward(i)));
    registry.Update(entries);
    a_state.PauseTiming();
    // Drains the registry while the clock is paused, so that no batch is stored on top of the
    // entries of the one before.
    while (!registry.IsEmpty()) {
      registry.MarkSent(LoginIDsPort::Get().CID());
      registry.Flush();
    }
    a_state.ResumeTiming();
  }
}
BENCHMARK(Store10000LedgerEntries)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
