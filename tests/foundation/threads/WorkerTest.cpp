#include "foundation/threads/Worker.h"

#include <gtest/gtest.h>

#include <atomic>

#include "foundation/threads/LazyValue.h"
#include "foundation/threads/Signal.h"

namespace qorv {
namespace {

TEST(Worker, RunsFunctionsInOrderAndDropsPendingOnes) {
  std::string done;
  {
    Worker worker("Letters");
    for (const char letter : {'a', 'b', 'c'}) worker.Add([&done, letter] { done += letter; });
    worker.Finish();
  }
  EXPECT_EQ(done, "abc");

  std::atomic<int> count = 0;
  Signal isBusy, mayGoOn;
  {
    Worker worker("Dropped");
    worker.Add([&] {
      isBusy.Set();
      mayGoOn.Wait();
      ++count;
    });
    isBusy.Wait();
    worker.Add([&] { count += 100; });
    worker.DiscardPending();
    mayGoOn.Set();
  }
  EXPECT_EQ(count, 1);
}

TEST(Worker, ComputesAwaitedValueOnce) {
  std::atomic<int> made = 0;
  const auto compute = [&made] { return ++made; };
  Worker worker("Values");
  const LazyValue<int> first(compute);
  EXPECT_EQ(first.Get(), 1);
  EXPECT_TRUE(first.IsComputed());
  first.ComputeOn(worker);
  const LazyValue<int> second(compute);
  second.ComputeOn(worker);
  worker.Finish();
  EXPECT_TRUE(second.IsComputed());
  EXPECT_EQ(second.Get(), 2);
  EXPECT_EQ(first.Get(), 1);
  EXPECT_EQ(made, 2);
}

}  // namespace
}  // namespace qorv
