// Ring buffers. SortedQueueList is the open list of the path searches that OpenHeap cannot do, with the node to expand
// next at the end. Ring buffers allocate only when they are full, and Clear keeps the memory.
//
// The path that a unit takes depends on the exact order of elements here, and battles are replayed on other machines.
// Replays therefore also depend on one irregularity: if PopEnd empties a list whose first element was in slot h,
// indexes are mapped as if the ring ended h slots earlier, until the first element is removed at the front or another
// one is inserted before it, or the list grows or is cleared. The index operator, insertion, removal and the binary
// search use that mapping; iteration does not.
#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

#include "foundation/math/Compare.h"

namespace qorv {

class LogSubSystem;

// The parts that do not depend on the element type.
class QueueListBase {
 public:
  static LogSubSystem& SubSys;

 protected:
  [[noreturn]] static void ThrowEmptyDequeue();
  [[noreturn]] static void ThrowEmptyPeek();
  [[noreturn]] static void ThrowOutOfRange(int32_t a_index, int32_t a_size);
  [[noreturn]] static void ThrowNoCapacity(int32_t a_capacity);
  [[noreturn]] static void ThrowMissingItem();
  [[noreturn]] static void ThrowDuplicate();
};

template <class T>
class BaseQueueList : protected QueueListBase {
 public:
  static constexpr int32_t DEFAULT_CAPACITY = 20;

  explicit BaseQueueList(int32_t capacity) : m_endCount(capacity) {
    if (capacity < 1) ThrowNoCapacity(capacity);
    m_array.resize(static_cast<size_t>(capacity));
  }

  int32_t Count() const { return m_size; }
  int32_t Capacity() const { return static_cast<int32_t>(m_array.size()); }
  const T& operator[](int32_t index) const { return m_array[CalcArrayIndex(index)]; }

  void Clear();
  void PushFront(T item) { InsertAt(std::move(item), 0); }
  void PushEnd(T item) { InsertAt(std::move(item), m_size); }
  // Inserts the item before the element at that index. The index must be from 0 to Count; other values are not always
  // detected.
  void InsertAt(T item, int32_t index);
  void RemoveAt(int32_t index);

  const T& PeekFront() const {
    if (m_size == 0) ThrowEmptyPeek();
    return m_array[m_head];
  }
  const T& PeekEnd() const {
    if (m_size == 0) ThrowEmptyPeek();
    return m_array[Before(m_tail)];
  }
  T PopFront() { return DequeueInternal(); }
  T PopEnd();

  // Iterates from front to back. Changes to the list during the iteration are visible.
  class Iterator {
   public:
    explicit Iterator(const BaseQueueList& a_list) : m_list(a_list), m_slot(a_list.m_head), m_isAtEnd(!a_list.m_size) {}
    const T& operator*() const { return m_list.m_array[m_slot]; }
    Iterator& operator++() {
      m_slot = m_list.After(m_slot);
      m_isAtEnd = m_slot == m_list.m_tail;
      return *this;
    }
    bool operator!=(std::nullptr_t) const { return !m_isAtEnd; }

   private:
    const BaseQueueList& m_list;
    int32_t m_slot;
    bool m_isAtEnd;
  };
  Iterator begin() const { return Iterator(*this); }
  std::nullptr_t end() const { return nullptr; }

 protected:
  void EnqueueInternal(T item);
  T DequeueInternal();
  void Expand(int32_t mustHold);
  int32_t QuickArrayIndex(int32_t index) const { return index < m_endCount ? m_head + index : index - m_endCount; }

 private:
  int32_t CalcArrayIndex(int32_t index) const {
    const int32_t slot = QuickArrayIndex(index);
    // The irregular mapping (see the top of this file) can point beyond the array.
    if (index < 0 || index >= m_size || slot >= Capacity()) ThrowOutOfRange(index, m_size);
    return slot;
  }
  int32_t After(int32_t a_slot) const { return a_slot + 1 == Capacity() ? 0 : a_slot + 1; }
  int32_t Before(int32_t a_slot) const { return (a_slot == 0 ? Capacity() : a_slot) - 1; }
  T Take(int32_t a_slot) { return std::exchange(m_array[a_slot], T()); }
  // Moves the elements in the slots from a_first up to a_last by one slot.
  void MoveTowardStart(int32_t a_first, int32_t a_last) {
    std::move(m_array.begin() + a_first, m_array.begin() + a_last, m_array.begin() + a_first - 1);
  }
  void MoveTowardEnd(int32_t a_first, int32_t a_last) {
    std::move_backward(m_array.begin() + a_first, m_array.begin() + a_last, m_array.begin() + a_last + 1);
  }

  std::vector<T> m_array;  // slots without an element hold T()
  int32_t m_head = 0;
  int32_t m_tail = 0;  // the slot after the last element; equals m_head if the list is empty or full
  int32_t m_endCount;  // slots from m_head to the end of the array, except for the irregularity described at the top
  int32_t m_size = 0;
};

template <class T>
class QueueList : public BaseQueueList<T> {
 public:
  explicit QueueList(int32_t capacity = BaseQueueList<T>::DEFAULT_CAPACITY) : BaseQueueList<T>(capacity) {}

  void Enqueue(T item) { this->EnqueueInternal(std::move(item)); }
  T Dequeue() { return this->DequeueInternal(); }
};

// A list in ascending order without equal elements. Always compares the new item with an element of the list, never the
// other way round: item.CompareTo(element).
template <class T>
class SortedQueueList : public BaseQueueList<T> {
 public:
  explicit SortedQueueList(int32_t capacity = BaseQueueList<T>::DEFAULT_CAPACITY) : BaseQueueList<T>(capacity) {}

  // Throws if the list already holds an equal element.
  void Add(T item);
  // Returns true and the index of an equal element, or false and the index at which the item belongs.
  bool IndexOf(const T& item, int32_t& index) const;
  void Remove(const T& item);

 private:
  static bool IsMissing(const T& a_item) {
    if constexpr (requires {
                    a_item == nullptr;
                    *a_item;
                  }) {
      return a_item == nullptr;
    } else {
      return false;
    }
  }
};

template <class T>
void BaseQueueList<T>::Clear() {
  for (int32_t slot = m_head; m_size > 0; --m_size, slot = After(slot)) m_array[slot] = T();
  m_head = m_tail = 0;
  m_endCount = Capacity();
}

template <class T>
void BaseQueueList<T>::EnqueueInternal(T item) {
  if (m_size == Capacity()) Expand(m_size + 1);
  m_array[m_tail] = std::move(item);
  m_tail = After(m_tail);
  ++m_size;
}

template <class T>
T BaseQueueList<T>::DequeueInternal() {
  if (m_size == 0) ThrowEmptyDequeue();
  --m_size;
  T item = Take(m_head);
  if (m_size > 0) {
    m_head = After(m_head);
  } else {
    m_head = m_tail = 0;
  }
  m_endCount = Capacity() - m_head;
  return item;
}

template <class T>
T BaseQueueList<T>::PopEnd() {
  if (m_size == 0) ThrowEmptyDequeue();
  --m_size;
  m_tail = Before(m_tail);
  T item = Take(m_tail);
  if (m_size == 0) m_head = m_tail = 0;  // m_endCount stays as it was: replays depend on it
  return item;
}

template <class T>
void BaseQueueList<T>::Expand(int32_t mustHold) {
  size_t capacity = m_array.size();
  while (capacity < static_cast<size_t>(mustHold)) capacity *= 2;
  std::vector<T> grown(capacity);
  const bool isSplit = m_size > 0 && m_head >= m_tail;
  const auto next =
      std::move(m_array.begin() + m_head, isSplit ? m_array.end() : m_array.begin() + m_tail, grown.begin());
  if (isSplit) std::move(m_array.begin(), m_array.begin() + m_tail, next);
  m_array = std::move(grown);
  m_head = 0;
  m_tail = m_size;
  m_endCount = Capacity();
}

template <class T>
void BaseQueueList<T>::InsertAt(T item, int32_t index) {
  if (m_size == 0) return EnqueueInternal(std::move(item));
  if (m_size == Capacity()) Expand(m_size + 1);

  const int32_t slot = QuickArrayIndex(index);
  if (index == m_size) {
    m_array[m_tail] = std::move(item);
    m_tail = After(m_tail);
  } else if (slot >= Capacity()) {
    ThrowOutOfRange(index, m_size);
  } else if (slot == m_head) {
    m_endCount = m_head == 0 ? 1 : m_endCount + 1;
    m_head = Before(m_head);
    m_array[m_head] = std::move(item);
  } else if (m_head > 0 && m_head < slot) {
    MoveTowardStart(m_head, slot);
    --m_head;
    ++m_endCount;
    m_array[slot - 1] = std::move(item);
  } else {
    if (slot > m_tail) ThrowOutOfRange(index, m_size);  // the irregular mapping can point outside the list
    MoveTowardEnd(slot, m_tail);
    m_tail = After(m_tail);
    m_array[slot] = std::move(item);
  }
  ++m_size;
}

template <class T>
void BaseQueueList<T>::RemoveAt(int32_t index) {
  const int32_t slot = CalcArrayIndex(index);
  if (index == 0) {
    DequeueInternal();
    return;
  }
  if (index == m_size - 1) {
    m_tail = Before(m_tail);
    m_array[m_tail] = T();
  } else if (slot < m_tail) {
    MoveTowardStart(slot + 1, m_tail);
    --m_tail;
    m_array[m_tail] = T();
  } else {
    if (slot < m_head) ThrowOutOfRange(index, m_size);
    MoveTowardEnd(m_head, slot);
    m_array[m_head] = T();
    m_head = After(m_head);
    --m_endCount;
  }
  --m_size;
}

template <class T>
bool SortedQueueList<T>::IndexOf(const T& item, int32_t& index) const {
  if (IsMissing(item)) this->ThrowMissingItem();
  int32_t low = 0;
  int32_t high = this->Count() - 1;
  while (low <= high) {
    index = low + (high - low) / 2;
    const int32_t order = Compare(item, (*this)[index]);
    if (order == 0) return true;
    if (order < 0) {
      high = index - 1;
    } else {
      low = index + 1;
    }
  }
  index = low;
  return false;
}

template <class T>
void SortedQueueList<T>::Add(T item) {
  int32_t index;
  if (IndexOf(item, index)) this->ThrowDuplicate();
  this->InsertAt(std::move(item), index);
}

template <class T>
void SortedQueueList<T>::Remove(const T& item) {
  int32_t index;
  if (!IsMissing(item) && IndexOf(item, index)) this->RemoveAt(index);
}

}  // namespace qorv
