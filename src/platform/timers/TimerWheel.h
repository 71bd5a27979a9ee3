// Calls functions after a given time, once or repeatedly, based on a clock of its own. Main thread only.
//
//   TimerWheel::Get().Start(true);   // updates itself in every frame
//   int id = TimerWheel::Get().AddTimer(2.5f, false, false, [](TimerWheel::Timer&) { ... });
#pragma once

#include <functional>
#include <list>

#include "platform/instances/Singleton.h"

namespace qorv {

class Routine;

class TimerWheel final : public Singleton<TimerWheel> {
  QORV_TYPE(TimerWheel, Singleton<TimerWheel>)
 public:
  class Timer;
  using TimerDelegate = std::function<void(Timer& a_Timer)>;

  class Timer final : public Object {
   public:
    int32_t m_nTimerID = 0;
    double m_fExpireTime = 0;  // in the time of the wheel's clock
    bool m_bRecurring = false;
    // True: repeats at fixed times, even if a call is late; false: the interval starts at the call.
    bool m_bLocked = false;
    float m_fInterval = 0;
    TimerDelegate m_Delegate;
    Ref<Object> m_dataObject;  // arbitrary data of the caller
  };

  static int32_t MaxTimersPerUpdate;  // negative: no limit

  TimerWheel() = default;

  // Restarts the wheel without timers. By default its clock starts at the current game time.
  bool Start(bool a_autoUpdate);
  bool Start(double a_fCurrentTime, bool a_autoUpdate);
  bool Stop();  // returns false if the wheel was not started
  void Update();
  double CurrentTime() const { return m_fCurrentTime; }

  // Returns the id for KillTimer.
  int32_t AddTimer(float a_fIntervalSeconds, bool a_bRecurring, bool a_bLocked, TimerDelegate a_Delegate,
                   Ref<Object> a_dataObject = nullptr);
  // Returns false if the timer no longer exists.
  bool KillTimer(int32_t a_nTimerID);

 private:
  using Timers = std::list<Ref<Timer>>;

  static Routine AutoUpdateCR(Ref<TimerWheel> a_wheel);
  Timers::const_iterator PlaceFor(double a_expireTime) const;
  void Reschedule(Timers::iterator a_timer);

  int32_t m_nNextTimerID = 1;
  Timers m_Timers;                           // sorted by time, then in the order in which they were added
  Timers::iterator m_next = m_Timers.end();  // the next timer to check in Update
  bool m_bInitialized = false;
  double m_fLastRealTime = 0;
  double m_fCurrentTime = 0;
};

}  // namespace qorv
