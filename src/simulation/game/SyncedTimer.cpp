/*
 * Runs the base timer on server time and derives remaining, elapsed and overdue time from its
 * start, length and end.
 */
#include "simulation/game/SyncedTimer.h"

#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"

namespace qorv {

QORV_DESCRIBE(SyncedTimer) {
  type.Namespace("QorvSim.Common");
}

SyncedTimer::SyncedTimer(TimeSpan a_length) : Timer(TimeUtility::Server(), a_length) {}

DateTime SyncedTimer::Now() const {
  return TimeUtility::Server();
}

TimeSpan SyncedTimer::GetRemainingTime(const DateTime& a_now) const {
  return IsComplete(a_now) ? TimeSpan() : EndTime() - a_now;
}

float SyncedTimer::GetRemainingPercentage(const DateTime& a_now) const {
  if (IsComplete(a_now)) return 1;
  // A length of 200 seconds gives 0.25 when 50 seconds have passed.
  return static_cast<float>((a_now - StartTime()).TotalSeconds() / Length().TotalSeconds());
}

TimeSpan SyncedTimer::GetTimeSinceFinished() const {
  // Read once, so that the test and the subtraction use the same moment.
  const DateTime now = Now();
  return IsComplete(now) ? now - EndTime() : TimeSpan();
}

}  // namespace qorv
