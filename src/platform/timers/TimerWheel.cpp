/*
 * Keeps the timers in a list sorted by expiry time. Update() moves the wheel's own clock forward
 * by the game time that has passed, then fires timers from the front until it meets one that is
 * not yet due. The cursor m_next is shared with KillTimer(), Start() and Stop(), which reset it
 * where needed, so a callback may change the list during the loop. Start() has to come first:
 * Update() does nothing before it, and it discards timers added earlier.
 */
#include "platform/timers/TimerWheel.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(TimerWheel) {
  type.Namespace("Platform.TimeUtility");
}

int32_t TimerWheel::MaxTimersPerUpdate = -1;

bool TimerWheel::Start(bool a_autoUpdate) {
  return Start(Clock::Game(), a_autoUpdate);
}

bool TimerWheel::Start(double a_fCurrentTime, bool a_autoUpdate) {
  Stop();
  m_Timers.clear();
  m_next = m_Timers.end();
  m_fCurrentTime = a_fCurrentTime;
  m_fLastRealTime = Clock::Game();
  m_bInitialized = true;
  if (a_autoUpdate) Runnable::Run(AutoUpdateCR(this), "TimerWheelAutoUpdate");
  return true;
}

bool TimerWheel::Stop() {
  if (!m_bInitialized) return false;
  m_Timers.clear();
  m_next = m_Timers.end();
  m_bInitialized = false;
  return true;
}

// The Ref keeps the wheel alive between frames. Stop() does not end this loop; Update() just
// returns at once.
Routine TimerWheel::AutoUpdateCR(Ref<TimerWheel> a_wheel) {
  while (!ShuttingDown()) {
    a_wheel->Update();
    co_await NextFrame();
  }
}

TimerWheel::Timers::const_iterator TimerWheel::PlaceFor(double a_expireTime) const {
  // Searches from the back and passes only later timers, so equal times keep their order of
  // adding: among 1, 3, 3 and 5, a new 3 goes before the 5.
  auto place = m_Timers.end();
  while (place != m_Timers.begin() && (*std::prev(place))->m_fExpireTime > a_expireTime) --place;
  return place;
}

int32_t TimerWheel::AddTimer(float a_fIntervalSeconds, bool a_bRecurring, bool a_bLocked, TimerDelegate a_Delegate,
                             Ref<Object> a_dataObject) {
  Ref<Timer> timer = New<Timer>();
  timer->m_nTimerID = m_nNextTimerID++;
  // Counts from the clock as of the last update: at 10, an interval of 2.5 expires at 12.5.
  timer->m_fExpireTime = m_fCurrentTime + a_fIntervalSeconds;
  timer->m_bRecurring = a_bRecurring;
  timer->m_bLocked = a_bLocked;
  timer->m_fInterval = a_fIntervalSeconds;
  timer->m_Delegate = std::move(a_Delegate);
  timer->m_dataObject = std::move(a_dataObject);
  m_Timers.insert(PlaceFor(timer->m_fExpireTime), timer);
  return timer->m_nTimerID;
}

bool TimerWheel::KillTimer(int32_t a_nTimerID) {
  const auto found = std::ranges::find(m_Timers, a_nTimerID, [](const Ref<Timer>& timer) { return timer->m_nTimerID; });
  if (found == m_Timers.end()) return false;
  // If a callback removes the next timer, the remaining timers wait for the next update.
  if (found == m_next) m_next = m_Timers.end();
  m_Timers.erase(found);
  return true;
}

void TimerWheel::Reschedule(Timers::iterator a_timer) {
  Timer& timer = **a_timer;
  // With an interval of 1, a timer due at 5 but called at 5.3 is next due at 6 if locked,
  // otherwise at 6.3.
  const double from = timer.m_bLocked ? timer.m_fExpireTime : m_fCurrentTime;
  timer.m_fExpireTime = from + timer.m_fInterval;
  // Without an interval, the timer fires once per update instead of endlessly in this one.
  if (!(timer.m_fExpireTime > from)) {
    timer.m_fExpireTime = std::nextafter(m_fCurrentTime, std::numeric_limits<double>::infinity());
  }
  Timers moved;
  // The timer leaves the list first, so that PlaceFor() searches a sorted list. Splicing moves the
  // node itself, which keeps iterators to it valid.
  moved.splice(moved.begin(), m_Timers, a_timer);
  m_Timers.splice(PlaceFor(timer.m_fExpireTime), moved);
}

void TimerWheel::Update() {
  if (!m_bInitialized) return;
  const double now = Clock::Game();
  // Adding the difference keeps the offset chosen in Start(): a wheel started with 100 at game
  // time 20 shows 100.5 at 20.5.
  m_fCurrentTime += now - m_fLastRealTime;
  m_fLastRealTime = now;

  const int32_t firstNew = m_nNextTimerID;
  m_next = m_Timers.begin();
  for (int32_t fired = 0; m_next != m_Timers.end();) {
    if (MaxTimersPerUpdate >= 0 && fired >= MaxTimersPerUpdate) break;
    // This reference keeps the timer alive for its callback after it is erased from the list.
    const Ref<Timer> timer = *m_next;
    if (m_fCurrentTime < timer->m_fExpireTime) break;
    // Skip timers added by callbacks, or a timer that adds another one without an interval would never end.
    if (timer->m_nTimerID >= firstNew) {
      ++m_next;
      continue;
    }
    // The cursor moves on before the timer is erased or moved, and both happen before the
    // callback. A recurring timer can therefore kill itself by its id, while a single one is
    // already gone.
    const auto place = m_next++;
    if (timer->m_bRecurring) {
      Reschedule(place);
    } else {
      m_Timers.erase(place);
    }
    ++fired;
    if (timer->m_Delegate) Guarded(this, "a timer", [&] { timer->m_Delegate(*timer); });
  }
}

}  // namespace qorv
