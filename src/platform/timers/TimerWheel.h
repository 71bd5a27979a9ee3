// Calls back after given times, once or again and again, on a clock of its own. Main thread only.
//
//   TimerWheel::Instance()->Start(true);   // updates itself in every frame
//   int id = TimerWheel::Instance()->AddTimer(2.5f, false, false, [](TimerWheel::Timer&) { ... });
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
    float m_fExpireTime = 0;  // on the wheel's clock
    bool m_bRecurring = false;
    bool m_bLocked = false;  // keeps its schedule when it was called late, instead of counting from that call
    float m_fInterval = 0;
    TimerDelegate m_Delegate;
    Ref<Object> m_dataObject;  // whatever the caller attached
  };

  static int32_t MaxTimersPerUpdate;  // below 0: no limit

  TimerWheel() = default;

  // Begins anew without timers. Without a time the wheel's clock starts at the game's.
  bool Start(bool a_autoUpdate);
  bool Start(float a_fCurrentTime, bool a_autoUpdate);
  bool Stop();  // false when it was not started
  void Update();
  float CurrentTime() const { return m_fCurrentTime; }

  // Gives the id for KillTimer.
  int32_t AddTimer(float a_fIntervalSeconds, bool a_bRecurring, bool a_bLocked, TimerDelegate a_Delegate,
                   Ref<Object> a_dataObject = nullptr);
  // False when there is none any more.
  bool KillTimer(int32_t a_nTimerID);

 private:
  using Timers = std::list<Ref<Timer>>;

  static Routine AutoUpdateCR(Ref<TimerWheel> a_wheel);
  Timers::const_iterator PlaceFor(float a_expireTime) const;
  void Reschedule(Timers::iterator a_timer);

  int32_t m_nNextTimerID = 1;
  Timers m_Timers;                           // the next one first, equal ones in the order of their adding
  Timers::iterator m_next = m_Timers.end();  // where Update goes on
  bool m_bInitialized = false;
  float m_fLastRealTime = 0;
  float m_fCurrentTime = 0;
};

}  // namespace qorv
