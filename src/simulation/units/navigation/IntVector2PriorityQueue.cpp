#include "simulation/units/navigation/IntVector2PriorityQueue.h"

#include <stdexcept>
#include <utility>

namespace qorv {

void IntVector2PriorityQueue::SetHashFunc(HashFunc a_hashFunc) {
  if (!m_heap.empty()) throw std::logic_error("The queue is in use");
  const auto number = [](IntVector2 a_position) {
    return int64_t{a_position.X} * (int64_t{1} << 32) + static_cast<uint32_t>(a_position.Y);
  };
  _hashFunc = a_hashFunc ? std::move(a_hashFunc) : number;
}

IntVector2 IntVector2PriorityQueue::First() const {
  if (m_heap.empty()) throw std::logic_error("The queue is empty");
  return m_heap.front().position;
}

void IntVector2PriorityQueue::Enqueue(IntVector2 a_position, FixedValue a_priority) {
  if (Contains(a_position)) throw std::logic_error("The queue already contains " + a_position.ToString());
  m_heap.emplace_back();
  Place(m_heap.size() - 1, {a_position, a_priority, m_nextOrder++});
  RestoreHeapOrder(m_heap.size() - 1);
}

IntVector2 IntVector2PriorityQueue::Dequeue() {
  const IntVector2 first = First();
  RemoveAt(0);
  return first;
}
void IntVector2PriorityQueue::Remove(IntVector2 a_position) {
  RemoveAt(IndexOf(a_position));
}
void IntVector2PriorityQueue::UpdatePriority(IntVector2 a_position, FixedValue a_priority) {
  const size_t index = IndexOf(a_position);
  m_heap[index].priority = a_priority;
  RestoreHeapOrder(index);
}
void IntVector2PriorityQueue::Clear() {
  m_heap.clear();
  m_lookup.clear();
}

std::vector<IntVector2> IntVector2PriorityQueue::Positions() const {
  std::vector<IntVector2> positions;
  for (const Item& item : m_heap) positions.push_back(item.position);
  return positions;
}

size_t IntVector2PriorityQueue::IndexOf(IntVector2 a_position) const {
  const auto found = m_lookup.find(_hashFunc(a_position));
  if (found == m_lookup.end()) throw std::logic_error("The queue does not have " + a_position.ToString());
  return found->second;
}

void IntVector2PriorityQueue::Place(size_t a_index, Item a_item) {
  m_lookup[_hashFunc(a_item.position)] = a_index;
  m_heap[a_index] = a_item;
}

void IntVector2PriorityQueue::RestoreHeapOrder(size_t a_index) {
  const Item item = m_heap[a_index];
  for (; a_index > 0 && item.IsBefore(m_heap[(a_index - 1) / 2]); a_index = (a_index - 1) / 2) {
    Place(a_index, m_heap[(a_index - 1) / 2]);
  }
  for (size_t child = 2 * a_index + 1; child < m_heap.size(); child = 2 * a_index + 1) {
    if (child + 1 < m_heap.size() && m_heap[child + 1].IsBefore(m_heap[child])) ++child;
    if (!m_heap[child].IsBefore(item)) break;
    Place(a_index, m_heap[child]);
    a_index = child;
  }
  Place(a_index, item);
}

void IntVector2PriorityQueue::RemoveAt(size_t a_index) {
  m_lookup.erase(_hashFunc(m_heap[a_index].position));
  const Item last = m_heap.back();
  m_heap.pop_back();
  if (a_index == m_heap.size()) return;
  Place(a_index, last);
  RestoreHeapOrder(a_index);
}

}  // namespace qorv
