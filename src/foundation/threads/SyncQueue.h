// A first-in first-out queue. Its Lock functions are thread-safe. They return a default-constructed value if the queue
// is empty.
#pragma once

#include <cstdint>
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
  // Do not use this while another thread uses the queue, unless you hold SyncRoot().
  std::deque<T>& Unlocked() { return m_items; }

 private:
  mutable std::recursive_mutex m_syncRoot;
  std::deque<T> m_items;
};

// The same operations for a std::deque. The lock is chosen by the address of the queue.
class StaticUtil {
 public:
  template <class T>
  static void LockEnqueue(std::deque<T>& a_queue, T a_item) {
    std::lock_guard guard(LockOf(&a_queue));
    a_queue.push_back(std::move(a_item));
  }
  template <class T>
  static T LockDequeue(std::deque<T>& a_queue) {
    std::lock_guard guard(LockOf(&a_queue));
    if (a_queue.empty()) return T();
    T item = std::move(a_queue.front());
    a_queue.pop_front();
    return item;
  }
  template <class T>
  static T LockPeek(const std::deque<T>& a_queue) {
    std::lock_guard guard(LockOf(&a_queue));
    return a_queue.empty() ? T() : a_queue.front();
  }
  template <class T>
  static bool LockQueueEmpty(const std::deque<T>& a_queue) {
    std::lock_guard guard(LockOf(&a_queue));
    return a_queue.empty();
  }

 private:
  static std::recursive_mutex& LockOf(const void* a_queue) {
    static std::recursive_mutex locks[16];
    return locks[reinterpret_cast<uintptr_t>(a_queue) / 64 % 16];
  }
};

}  // namespace qorv
