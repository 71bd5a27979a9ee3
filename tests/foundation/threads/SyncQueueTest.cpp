#include "foundation/threads/SyncQueue.h"

#include <gtest/gtest.h>

#include <thread>
#include <vector>

namespace qorv {

TEST(SyncQueue, DequeuesInOrderOnAnotherThread) {
  SyncQueue<int> queue(std::vector{1, 2});
  std::thread other([&] {
    for (int i = 3; i <= 1000; ++i) queue.LockEnqueue(i);
  });
  for (int expected = 1; expected <= 1000;) {
    if (queue.LockQueueEmpty()) continue;
    ASSERT_EQ(queue.LockPeek(), expected);
    ASSERT_EQ(queue.LockDequeue(), expected++);
  }
  other.join();
  EXPECT_EQ(queue.LockPeek(), 0);
  EXPECT_EQ(queue.LockDequeue(), 0);

  std::deque<int> plain;
  StaticUtil::LockEnqueue(plain, 5);
  EXPECT_EQ(StaticUtil::LockPeek(plain), 5);
  EXPECT_EQ(StaticUtil::LockDequeue(plain), 5);
  EXPECT_TRUE(StaticUtil::LockQueueEmpty(plain));
}

}  // namespace qorv
