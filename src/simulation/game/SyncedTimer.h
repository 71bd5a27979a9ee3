// A timer in server time, for example for safes and for the events of guilds.
#pragma once

#include "platform/timers/Timer.h"

namespace qorv {

class SyncedTimer : public Timer {
  QORV_TYPE(SyncedTimer, Timer)
 public:
  using Timer::IsComplete;

  SyncedTimer() = default;
  explicit SyncedTimer(TimeSpan a_length);  // starts now
  SyncedTimer(const DateTime& a_startTime, TimeSpan a_length) : Timer(a_startTime, a_length) {}
  explicit SyncedTimer(QSJsonReader& a_reader) : Timer(a_reader) {}

  TimeSpan GetRemainingTime() const override { return GetRemainingTime(Now()); }
  TimeSpan GetRemainingTime(const DateTime& a_now) const;
  // Returns the elapsed share of the length, from 0 to 1.
  float GetRemainingPercentage() const override { return GetRemainingPercentage(Now()); }
  float GetRemainingPercentage(const DateTime& a_now) const;
  TimeSpan GetTimeSinceFinished() const;  // zero while the timer runs

 protected:
  DateTime Now() const override;
};

}  // namespace qorv
