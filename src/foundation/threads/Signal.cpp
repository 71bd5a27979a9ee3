#include "foundation/threads/Signal.h"

#include <chrono>
#include <condition_variable>
#include <mutex>

namespace qorv {
namespace {

// All signals share one lock and condition variable. Signals are few and set only a few times per frame, and this makes
// waiting for several at once simple. Never destroyed, because threads may still wait when the program exits.
struct Shared {
  std::mutex lock;
  std::condition_variable changed;
};

Shared& Common() {
  static Shared& shared = *new Shared;
  return shared;
}

}  // namespace

void Signal::Set() {
  std::lock_guard lock(Common().lock);
  m_isSet = true;
  Common().changed.notify_all();
}

void Signal::Clear() {
  std::lock_guard lock(Common().lock);
  m_isSet = false;
}

void Signal::Wait() {
  WaitAny({this});
}

bool Signal::Wait(TimeSpan a_longest) {
  return WaitAny({this}, a_longest).has_value();
}

bool Signal::Test() {
  std::lock_guard lock(Common().lock);
  return Take();
}

bool Signal::Take() {
  bool wasSet = m_isSet;
  if (m_reset == Automatic) m_isSet = false;
  return wasSet;
}

std::optional<size_t> Signal::TakeAny(std::initializer_list<Signal*> a_signals) {
  for (size_t i = 0; i < a_signals.size(); ++i)
    if (a_signals.begin()[i]->Take()) return i;
  return std::nullopt;
}

size_t Signal::WaitAny(std::initializer_list<Signal*> a_signals) {
  std::optional<size_t> taken;
  std::unique_lock lock(Common().lock);
  Common().changed.wait(lock, [&] { return (taken = TakeAny(a_signals)).has_value(); });
  return *taken;
}

std::optional<size_t> Signal::WaitAny(std::initializer_list<Signal*> a_signals, TimeSpan a_longest) {
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, TimeSpan::c_ticksPerSecond>>;
  std::optional<size_t> taken;
  std::unique_lock lock(Common().lock);
  Common().changed.wait_for(lock, Ticks(a_longest.Ticks()), [&] { return (taken = TakeAny(a_signals)).has_value(); });
  return taken;
}

}  // namespace qorv
