/*
 * Times a store whose catalog is generated as JSON text: reloading 5,000 items, filling a shelf
 * with 1,000, and writing the journal of a purchase. The two catalog benchmarks go through
 * BenchStore, which has to be opened before they use Catalog. The journal benchmark needs no store
 * and calls TransactionReceiptDB directly.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "driver/screens/ScreenGame.h"
#include "store/shop/shelves/QorvCatalogStoreCategory.h"
#include "tests/store/TestStore.h"

namespace qorv {
namespace {

struct BenchStore : TestStore {
  // The fixture is a GoogleTest class, whose TestBody is pure virtual. The empty body makes it
  // possible to create the store as a local variable of a benchmark.
  void TestBody() override {}

  // Opens the store with `a_count` items in one category.
  void OpenWith(int32_t a_count) {
    std::string skus;
    std::string bundles;
    for (int32_t i = 0; i < a_count; ++i) {
      const std::string number = std::to_string(i);
      const char* comma = i > 0 ? ", " : "";
      // Both lists grow together, so each entry of the category names a bundle that exists. For i
      // = 2 this appends the quoted name item2, and the bundle below gets the sku item2 and the
      // position 2.
      skus += comma + ("\"item" + number + "\"");
      bundles += comma + (R"({"sku": "item)" + number + R"(", "title": "Item )" + number +
                          R"(", "description": "Gold, and tokens of common units.", "image": "", "banner": "",)" +
                          R"("position": )" + number + R"(, "cost": 20, "sale": 20, "currency": "premium",)" +
                          R"("currencyType": "QV-QS-PREMIUM-1", "type": "consumable", "tags": [], "expireTime": "",)" +
                          R"("offer": false, "publicRelId": "", "purchasable": 1,)" +
                          R"("products": [{"quantity": 1, "itemId": "Safe11", "price": 1}]})");
    }
    Open(bundles, R"({"name": "All", "displayName": "All", "imagePath": "", "position": 1, "tags": [], "skus": [)" +
                      skus + "]}");
  }
};

// Returns the CPU time of the calling thread, which does not depend on other processes.
double SecondsOfThisThread() {
  timespec time{};
  ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  // For example, 2 seconds and 500,000,000 nanoseconds give 2.5.
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Reports the longest frame while 5,000 items are reloaded.
void ReloadCatalogOf5000Items(benchmark::State& a_state) {
  BenchStore store;
  store.OpenWith(5000);
  double slowest = 0;
  for (auto _ : a_state) {
    bool isThere = false;
    Catalog::Get().UpdateFromServer("C1", [&](bool) { isThere = true; });
    double longest = 0;
    // `after` stays 0 until the callback has set the flag, then 20 more frames run. Work that the
    // answer spreads over the following frames is therefore measured too. The end of the loop
    // depends on the callback being called.
    for (int32_t after = 0; after < 20; after += isThere ? 1 : 0) {
      // Only the step lies between the two readings, so the pause after it is not part of the
      // frame.
      const double start = SecondsOfThisThread();
      FrameLoop::Step(1.0f / 30);
      longest = std::max(longest, SecondsOfThisThread() - start);
      ::usleep(1000);
    }
    slowest = std::max(slowest, longest);
    // With UseManualTime the library takes this value as the time of the pass, so the result is
    // the mean of the longest frames. The counter below holds the worst frame of all passes.
    a_state.SetIterationTime(longest);
  }
  a_state.counters["slowest_ms"] = slowest * 1000;
}
BENCHMARK(ReloadCatalogOf5000Items)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);

// Runs on the main thread: each step of a purchase of two products is written to disk before the next one begins.
void WriteJournalOfPurchase(benchmark::State& a_state) {
  TransactionReceiptDB journal;
  int32_t count = 0;
  for (auto _ : a_state) {
    // The references run R1, R2 and so on, so no pass repeats an earlier one. The token is the
    // same in each pass, which is why the entry is removed at the end.
    const std::string reference = "R" + std::to_string(++count);
    journal.Add("token", "", Purchasing::State::Store);
    journal.Update("token", reference, Purchasing::State::ReceiptValidation);
    // Each product is noted as owed before it is marked as created. The owed notes are removed
    // only after the purchase has reached Completed.
    for (const char* product : {"Safe11", "CrystalPack1"}) {
      journal.HasCreatedItem(reference, product);
      journal.AddOwed({.transRefNum = reference, .product = product, .quantity = 1, .sku = "pack", .mailKey = ""});
      journal.CreatedItem(reference, product);
    }
    journal.Update("token", reference, Purchasing::State::Completed);
    for (const char* product : {"Safe11", "CrystalPack1"}) journal.RemoveOwed(reference, product);
    journal.Remove("token");
  }
}
BENCHMARK(WriteJournalOfPurchase)->Unit(benchmark::kMillisecond);

void FillShelfOf1000Items(benchmark::State& a_state) {
  BenchStore store;
  store.OpenWith(1000);
  std::vector<Ref<QorvStoreItem>> items;
  for (auto _ : a_state) {
    QorvCatalogStoreCategory::Make(Catalog::Get().GetCategories().at(0))->GetStoreItems(items);
  }
  // All passes fill the same vector. The exact comparison therefore also fails if a pass adds to
  // the earlier items instead of replacing them: two such passes would leave 2000.
  if (items.size() != 1000) a_state.SkipWithError("The shelf does not have 1000 items.");
}
BENCHMARK(FillShelfOf1000Items)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
