// A first-in first-out queue whose locked operations two threads may share: finished background work, free log records,
// answers of plug-ins. Where callers race, an empty value means that there was nothing to take.
#pragma once

#include <deque>
#include <mutex>
#include <utility>

namespace qorv {

template <class T>
class SyncQueue {
 public:
  SyncQueue() = default;
  template <class Collection>
    requires requires(const Collection& a) { a.begin(); }
  explicit SyncQueue(const Collection& a_items) : m_items(a_items.begin(), a_items.end()) {}

  void LockEnqueue(T a_item) {
    std::lock_guard guard(m_syncRoot);
    m_items.push_back(std::move(a_item));
  }
  T LockDequeue() {
    std::lock_guard guard(m_syncRoot);
    if (m_items.empty()) return T();
    T item = std::move(m_items.front());
    m_items.pop_front();
    return item;
  }
  T LockPeek() const {
    std::lock_guard guard(m_syncRoot);
    return m_items.empty() ? T() : m_items.front();
  }
  bool LockQueueEmpty() const {
    std::lock_guard guard(m_syncRoot);
    return m_items.empty();
  }

  bool IsSynchronized() const { return true; }
  std::recursive_mutex& SyncRoot() const { return m_syncRoot; }
  // Not to be mixed with the locked operations while another thread uses the queue.
  std::deque<T>& Unlocked() { return m_items; }

 private:
  mutable std::recursive_mutex m_syncRoot;
  std::deque<T> m_items;
};

}  // namespace qorv
