// A priority queue of grid positions. The smallest priority comes first; equal priorities are in order of insertion.
#pragma once

#include <cstdint>
#include <functional>
#include <unordered_map>
#include <vector>

#include "foundation/math/FixedValue.h"
#include "foundation/math/IntVector2.h"

namespace qorv {

class IntVector2PriorityQueue {
 public:
  // Positions with the same hash are treated as equal.
  using HashFunc = std::function<int64_t(IntVector2)>;

  IntVector2PriorityQueue() { SetHashFunc(nullptr); }
  // Only allowed while the queue is empty. With null, each position has a unique hash.
  void SetHashFunc(HashFunc a_hashFunc);

  int32_t Count() const { return static_cast<int32_t>(m_heap.size()); }
  bool Contains(IntVector2 a_position) const { return m_lookup.count(_hashFunc(a_position)) != 0; }
  IntVector2 First() const;  // throws if the queue is empty, like Dequeue
  // Throws if the position is already in the queue.
  void Enqueue(IntVector2 a_position, FixedValue a_priority);
  IntVector2 Dequeue();
  // Throw if the position is not in the queue.
  void Remove(IntVector2 a_position);
  void UpdatePriority(IntVector2 a_position, FixedValue a_priority);
  void Clear();

  // Returns a copy, so that the queue may change during an iteration.
  std::vector<IntVector2> Positions() const;

 private:
  struct Item {
    IntVector2 position;
    FixedValue priority;
    int64_t order;

    bool IsBefore(const Item& a_other) const {
      return priority != a_other.priority ? priority < a_other.priority : order < a_other.order;
    }
  };

  size_t IndexOf(IntVector2 a_position) const;
  void Place(size_t a_index, Item a_item);
  void RestoreHeapOrder(size_t a_index);  // moves the item up or down to its place
  void RemoveAt(size_t a_index);

  HashFunc _hashFunc;
  std::vector<Item> m_heap;
  std::unordered_map<int64_t, size_t> m_lookup;  // hash to index in the heap
  int64_t m_nextOrder = 0;
};

}  // namespace qorv
