/*
 * Derives everything from a start time and a length: the end is computed on demand, and
 * completion, remaining time and progress are measured against Now(), so overriding Now() moves
 * them all to another clock.
 */
#include "platform/timers/Timer.h"

#include <algorithm>

#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"

namespace qorv {

QORV_DESCRIBE(Timer) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_startTime, m_length);
}

Timer::Timer(TimeSpan a_length) : Timer(Clock::Utc(), a_length) {}

Timer::Timer(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

DateTime Timer::EndTime() const {
  const DateTime start = StartTime(), first(0, DateTimeKind::Utc), last = QorvTime(QorvTime::MaxTime).AsDateTime();
  // The length is limited before the addition, because the start plus a huge length would leave
  // the range of dates.
  return start + std::clamp(m_length, first - start, last - start);
}

DateTime Timer::Now() const {
  return Clock::Utc();
}

bool Timer::IsComplete(float a_threshold) const {
  return IsComplete(Now() + TimeSpan::FromSeconds(a_threshold));
}

TimeSpan Timer::GetRemainingTime() const {
  return IsComplete() ? TimeSpan() : EndTime() - Now();
}

float Timer::GetRemainingPercentage() const {
  if (IsComplete()) return 1;
  return static_cast<float>((Now() - StartTime()).TotalSeconds() / m_length.TotalSeconds());
}

}  // namespace qorv
