/*
 * Checks QueueList and its sorted variant SortedQueueList, which can be used from both ends and by
 * index. Emptying a list with PopEnd can leave a mapping in which an index no longer matches the
 * position seen by iteration; Clear restores the regular one. Several tests pin this behavior
 * down, while the comparison with a std::vector avoids it. The random tests use fixed seeds, so a
 * failure can be repeated.
 */
#include "foundation/collections/QueueList.h"

#include <gmock/gmock.h>

#include <random>
#include <string>

#include "foundation/Errors.h"
#include "foundation/Ref.h"

namespace qorv {
namespace {

using testing::ElementsAre;

// Reads the list through its iterators, not its indexer. The two can disagree, so tests compare
// them separately.
template <class L>
auto Walked(const L& a_list) {
  std::vector<std::remove_cvref_t<decltype(a_list[0])>> result;
  for (const auto& item : a_list) result.push_back(item);
  return result;
}

// Empties the list from its end and thereby may leave the irregular index mapping behind. Call
// Clear before relying on indexes again.
template <class L>
auto PoppedFromEnd(L& a_list) {
  std::vector<std::remove_cvref_t<decltype(a_list[0])>> result;
  while (a_list.Count() > 0) result.push_back(a_list.PopEnd());
  return result;
}

// Recorded battles depend on this order when they are replayed.
TEST(QueueList, KeepsIndexMappingWhenEmptiedByPopEnd) {
  SortedQueueList<int> open(8);
  open.Add(5);
  open.Add(3);
  open.PopEnd();
  open.PopEnd();
  for (const int node : {10, 20, 30, 15, 25, 5}) open.Add(node);
  // The list was emptied by PopEnd before, so 25 was placed behind 30 and the order is not fully
  // sorted. This exact sequence is the expected result, not an ascending list read backwards.
  EXPECT_THAT(PoppedFromEnd(open), ElementsAre(25, 30, 20, 15, 10, 5));
  open.Clear();
  for (const int node : {10, 20, 30, 15, 25, 5}) open.Add(node);
  // After Clear the same six numbers come out strictly descending.
  EXPECT_THAT(PoppedFromEnd(open), ElementsAre(30, 25, 20, 15, 10, 5));
}

TEST(QueueList, IteratesIndependentlyOfIndexMapping) {
  QueueList<std::string> list(4);
  list.Enqueue("A");
  list.InsertAt("B", 0);
  EXPECT_EQ(list.PopEnd(), "A");
  EXPECT_EQ(list.PopEnd(), "B");
  list.Enqueue("C");
  list.Enqueue("D");
  EXPECT_EQ(list[0], "C");
  // Indexes 0 and 1 both reach "C" here, although iteration still finds "C" and "D".
  EXPECT_EQ(list[1], "C");
  EXPECT_THAT(Walked(list), ElementsAre("C", "D"));
  list.Clear();
  list.Enqueue("C");
  list.Enqueue("D");
  // Clear resets the mapping, so the same two additions can now be read by index as well.
  EXPECT_EQ(list[1], "D");
}

// Applies the same random changes to the list and to a plain vector and compares them after every
// step by iteration, by index and at both ends. Starting capacities from 1 to 7 are small enough
// for 60 steps to make the list grow.
TEST(QueueList, KeepsOrderThroughRandomChanges) {
  std::mt19937 random(7);
  for (int run = 0; run < 300; ++run) {
    QueueList<std::string> list(1 + run % 7);
    std::vector<std::string> expected;
    for (int step = 0; step < 60; ++step) {
      const int count = list.Count();
      // The range includes count itself, which is valid for inserting at the end but not for
      // removing; the default case skips it.
      const int index = static_cast<int>(random() % (count + 1));
      const std::string item = std::to_string(step);
      switch (random() % 6) {
        case 0:
        case 1:
          list.InsertAt(item, index);
          expected.insert(expected.begin() + index, item);
          break;
        case 2:
          list.Enqueue(item);
          expected.push_back(item);
          break;
        case 3:
          if (count == 0) break;
          EXPECT_EQ(list.Dequeue(), expected.front());
          expected.erase(expected.begin());
          break;
        case 4:
          // Taking the last element with PopEnd could make the index mapping irregular, and the
          // check by index below would then fail. Dequeue may take the last element.
          if (count < 2) break;
          EXPECT_EQ(list.PopEnd(), expected.back());
          expected.pop_back();
          break;
        default:
          if (index == count) break;
          list.RemoveAt(index);
          expected.erase(expected.begin() + index);
      }
      ASSERT_EQ(Walked(list), expected);
      for (int i = 0; i < list.Count(); ++i) ASSERT_EQ(list[i], expected[i]);
      if (!expected.empty()) {
        ASSERT_EQ(list.PeekFront(), expected.front());
        ASSERT_EQ(list.PeekEnd(), expected.back());
      }
    }
  }
}

TEST(QueueList, GrowsByDoubling) {
  QueueList<int> list;
  for (int i = 0; i < 20; ++i) list.Enqueue(i);
  EXPECT_EQ(list.Capacity(), 20);
  // The array is full at 20 elements, so the next one doubles it to 40. Clear then keeps the
  // larger array.
  list.Enqueue(20);
  EXPECT_EQ(list.Capacity(), 40);
  list.Clear();
  EXPECT_EQ(list.Capacity(), 40);
}

// Ordered by cost alone, so two different nodes of equal cost are duplicates to a sorted list. The
// subtraction cannot overflow with the small costs used here.
struct Node : Object {
  explicit Node(int a_cost) : cost(a_cost) {}
  int32_t CompareTo(const Node& a_other) const { return cost - a_other.cost; }
  int cost;
};

TEST(SortedQueueList, RejectsDuplicates) {
  SortedQueueList<Ref<Node>> list(2);
  const Ref<Node> kept = New<Node>(7);
  list.Add(New<Node>(9));
  list.Add(kept);
  try {
    list.Add(New<Node>(7));
    FAIL();
  } catch (const std::runtime_error& error) {
    EXPECT_STREQ(error.what(), "Adding duplicate key not allowed.");
  }
  // The refused node must leave the list unchanged, with the first node of cost 7 still in its
  // place.
  EXPECT_EQ(list.Count(), 2);
  EXPECT_EQ(list[0], kept);

  int32_t index;
  EXPECT_FALSE(list.IndexOf(New<Node>(8), index));
  // For a missing item the index tells where it would belong: cost 8 goes between 7 and 9, at
  // index 1.
  EXPECT_EQ(index, 1);
  list.Remove(New<Node>(8));
  list.Remove(nullptr);
  EXPECT_EQ(list.Count(), 2);
  // Items are found by comparison and not by identity, so a new node of cost 7 removes the kept
  // one.
  list.Remove(New<Node>(7));
  EXPECT_EQ(list.PeekFront()->cost, 9);
  EXPECT_THROW(list.Add(nullptr), std::invalid_argument);
}

// After arbitrary changes with the irregular index mapping (see QueueList.h), the list must not access memory outside
// its array. Slots without an element hold null, which sorts first.
TEST(QueueList, StaysWithinArrayWithIrregularMapping) {
  std::mt19937 random(7);
  // Gives a number from 0 to a_count - 1. The count must be positive because of the modulo, hence
  // the 1 + at calls that could otherwise pass 0.
  const auto below = [&](int32_t a_count) { return static_cast<int32_t>(random() % static_cast<uint32_t>(a_count)); };
  for (int round = 0; round < 2000; ++round) {
    SortedQueueList<Ref<Node>> list(1 + below(6));
    for (int step = 0; step < 40; ++step) {
      // Exceptions are expected, for instance for duplicate costs, an empty list or an index equal
      // to the count. The test has no expectations of its own: it fails by crashing or through a
      // memory checker.
      try {
        switch (below(5)) {
          case 0:
            list.PushFront(New<Node>(below(9)));
            break;
          case 1:
            list.PushEnd(New<Node>(below(9)));
            break;
          case 2:
            list.Add(New<Node>(below(9)));
            break;
          case 3:
            list.PopEnd();
            break;
          default:
            list.RemoveAt(below(1 + list.Count()));
        }
      } catch (const std::exception&) {
      }
    }
  }
}

TEST(QueueList, ThrowsWithMessageOnMisuse) {
  // Returns the text of an IndexOutOfRange, or an empty string if nothing is thrown. Exceptions of
  // other types pass through and fail the test.
  const auto message = [](auto a_call) -> std::string {
    try {
      a_call();
    } catch (const IndexOutOfRange& error) {
      return error.what();
    }
    return "";
  };
  QueueList<int> list(3);
  EXPECT_EQ(message([&] { list.Dequeue(); }), "Cannot dequeue from an empty queue.");
  EXPECT_EQ(message([&] { list.PopEnd(); }), "Cannot dequeue from an empty queue.");
  EXPECT_EQ(message([&] { list.PeekEnd(); }), "Cannot peek an empty queue.");
  list.Enqueue(1);
  // The message names the index and the count: 1 is refused because the list holds one element.
  EXPECT_EQ(message([&] { list.RemoveAt(1); }), "Index out of range. Should be 0 <= 1 < 1");
  EXPECT_THROW(QueueList<int>(0), std::invalid_argument);
}

}  // namespace
}  // namespace qorv
