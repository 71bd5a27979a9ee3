// Positions of a grid, the one with the smallest priority first. Of equal priorities the one that came earlier wins.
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
  // Positions are told apart by it alone.
  using HashFunc = std::function<int64_t(IntVector2)>;

  IntVector2PriorityQueue() { SetHashFunc(nullptr); }
  // Only for an empty queue; none: every position has a number of its own.
  void SetHashFunc(HashFunc a_hashFunc);

  int32_t Count() const { return static_cast<int32_t>(m_heap.size()); }
  bool Contains(IntVector2 a_position) const { return m_lookup.count(_hashFunc(a_position)) != 0; }
  IntVector2 First() const;  // throws, as Dequeue, when the queue is empty
  // Throws for a position that is there already.
  void Enqueue(IntVector2 a_position, FixedValue a_priority);
  IntVector2 Dequeue();
  // Throw for a position that is not there.
  void Remove(IntVector2 a_position);
  void UpdatePriority(IntVector2 a_position, FixedValue a_priority);
  void Clear();

  // A copy, so that the queue may change while one walks over it.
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
  void Settle(size_t a_index);  // up or down, to where the item belongs
  void RemoveAt(size_t a_index);

  HashFunc _hashFunc;
  std::vector<Item> m_heap;
  std::unordered_map<int64_t, size_t> m_lookup;  // to the index in the heap
  int64_t m_nextOrder = 0;
};

}  // namespace qorv
