// The buffers of a path search. They are reused, so that searches do not allocate memory. Only for QuadPath*.cpp.
#pragma once

#include <algorithm>
#include <deque>
#include <memory>
#include <vector>

#include "foundation/collections/QueueList.h"
#include "simulation/units/navigation/QuadPath.h"

namespace qorv {

// The open list of nearly all searches. Returns entries in the same order as SortedQueueList, but faster. The order of
// SortedQueueList becomes irregular after it has run empty during a search (see QueueList.h). Such a search must be
// repeated with SortedQueueList.
class OpenHeap {
 public:
  // Also returns 0 if the search must be repeated.
  int32_t Count() const { return m_ranEmpty ? 0 : m_count; }
  bool RanEmpty() const { return m_ranEmpty; }
  void Clear() {
    m_items.clear();
    m_count = m_taken = 0;
    m_ranEmpty = false;
  }

  void Add(PathValue* a_value) {
    if (m_count == 0 && m_taken > 1) m_ranEmpty = true;
    m_items.push_back({Order(*a_value), a_value->Index(), a_value});
    std::push_heap(m_items.begin(), m_items.end());
    ++m_count;
  }
  // Only for entries that are added again immediately, with a shorter distance from the start. PopEnd skips the
  // outdated item.
  void Remove(PathValue* /*a_value*/) { --m_count; }
  PathValue* PopEnd() {
    for (;;) {
      const Item item = m_items.front();
      std::pop_heap(m_items.begin(), m_items.end());
      m_items.pop_back();
      if (item.order != Order(*item.value)) continue;
      --m_count;
      ++m_taken;
      return item.value;
    }
  }

 private:
  struct Item {
    int64_t order;
    int32_t index;
    PathValue* value;
    bool operator<(const Item& a_other) const {
      return order != a_other.order ? order > a_other.order : index < a_other.index;
    }
  };
  static int64_t Order(const PathValue& a_value) {
    return int64_t{a_value.m_key.m_rawValue} << 32 | static_cast<uint32_t>(a_value.DistanceFromStart.m_rawValue);
  }

  std::vector<Item> m_items;
  int32_t m_count = 0;
  int32_t m_taken = 0;
  bool m_ranEmpty = false;
};

class QuadPath::Lists {
 public:
  Lists();
  static std::unique_ptr<Lists> Pop();
  static void Push(std::unique_ptr<Lists> a_lists);

  OpenHeap openHeap;
  SortedQueueList<PathValue*> openList{2048};

  void Clear();
  // Child, Rules and m_key of the returned entry have old values.
  PathValue* PopPathValue(PathValue* a_parent, QuadNode* a_node, QuadPoint a_position);

 private:
  static constexpr size_t c_preparedValues = 4096;

  std::deque<PathValue> m_pathValues;
  std::deque<PathValue>::iterator m_next;
};

}  // namespace qorv
