/*
 * Runs queued functions on one thread until Next() returns an empty function, which Finish()
 * queues behind the remaining work.
 */
#include "foundation/threads/Worker.h"

#include <utility>

namespace qorv {

Worker::Worker(std::string a_name, std::function<void()> a_prepare)
    : m_thread(std::move(a_name), [this, prepare = std::move(a_prepare)] {
        if (prepare) prepare();
        Run();
      }) {
  // The new thread uses the mutex and the queue at once, so m_thread must stay the last member.
  m_thread.Start();
}

void Worker::DiscardPending() {
  std::lock_guard lock(m_mutex);
  m_work.clear();
}

void Worker::Add(std::function<void()> a_work) {
  std::lock_guard lock(m_mutex);
  m_work.push_back(std::move(a_work));
  m_changed.notify_one();
}

void Worker::Finish() {
  Add({});
  m_thread.Join();
}

void Worker::Run() {
  while (std::function<void()> work = Next()) work();
}

std::function<void()> Worker::Next() {
  std::unique_lock lock(m_mutex);
  m_changed.wait(lock, [this] { return !m_work.empty(); });
  std::function<void()> work = std::move(m_work.front());
  m_work.pop_front();
  // Returning releases the lock, so work can itself call Add().
  return work;
}

}  // namespace qorv
