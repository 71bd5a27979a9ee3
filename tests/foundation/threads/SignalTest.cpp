#include "foundation/threads/Signal.h"

#include <gtest/gtest.h>

#include <atomic>
#include <stdexcept>

#include "foundation/threads/Thread.h"

namespace qorv {
namespace {

TEST(Signal, ClearsAfterWaitUnlessManual) {
  Signal automatic, manual(Signal::Manual);
  EXPECT_FALSE(automatic.Test());
  automatic.Set();
  automatic.Set();
  EXPECT_TRUE(automatic.Test());
  EXPECT_FALSE(automatic.Test());

  manual.Set();
  manual.Wait();
  EXPECT_TRUE(manual.Test());
  manual.Clear();
  EXPECT_FALSE(manual.Wait(TimeSpan(1)));
}

TEST(Signal, ReturnsFirstSetSignalAndClearsIt) {
  Signal work, stop;
  stop.Set();
  work.Set();
  EXPECT_EQ(Signal::WaitAny({&work, &stop}), 0u);
  EXPECT_EQ(Signal::WaitAny({&work, &stop}), 1u);
  EXPECT_EQ(Signal::WaitAny({&work, &stop}, TimeSpan(1)), std::nullopt);
}

TEST(Signal, WakesWaitingThread) {
  Signal work, done, stop;
  std::atomic<int> rounds = 0;
  std::string name;
  Thread worker("TaskProcessor", [&] {
    name = Thread::CurrentName();
    while (Signal::WaitAny({&work, &stop}) == 0) {
      ++rounds;
      done.Set();
    }
  });
  worker.Start();
  for (int i = 0; i < 100; ++i) {
    work.Set();
    done.Wait();
  }
  stop.Set();
  worker.Join();
  EXPECT_EQ(rounds, 100);
  EXPECT_EQ(name, "TaskProcessor");
  EXPECT_THROW(worker.Start(), std::logic_error);
}

}  // namespace
}  // namespace qorv
