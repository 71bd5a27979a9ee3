#include "services/login/ServerTimeArgs.h"

#include "foundation/text/Fill.h"
#include "foundation/time/Clock.h"

namespace qorv {

ServerTimeArgs::ServerTimeArgs(double a_milliseconds)
    : UTC(DateTime::FromUnixMilliseconds(a_milliseconds)), CreationTimeUTC(Clock::Utc()) {}
const ServerTimeArgs& ServerTimeArgs::FAILED() {
  static const ServerTimeArgs failed(0);
  return failed;
}

TimeSpan ServerTimeArgs::RequestAge() const {
  return Clock::Utc() - CreationTimeUTC;
}
DateTime ServerTimeArgs::InLocalTimeZone() const {
  return UTC.ToLocal();
}

static DateTime In(const TimeZone* a_timeZone, const DateTime& a_utc) {
  return a_timeZone ? a_utc + a_timeZone->OffsetAt(a_utc.Ticks()) : a_utc;
}
int64_t ServerTimeArgs::TimeSinceMidnight(const TimeZone* a_timeZone) const {
  return static_cast<int64_t>(In(a_timeZone, UTC).TimeOfDay().TotalMilliseconds());
}
int64_t ServerTimeArgs::TimeSinceWeekly(int32_t a_firstDayAfterReset, const TimeZone* a_timeZone) const {
  constexpr int64_t c_millisecondsPerDay = 86'400'000;
  const int32_t day = static_cast<int32_t>(In(a_timeZone, UTC).DayOfWeek());
  return (day - a_firstDayAfterReset + 7) % 7 * c_millisecondsPerDay + TimeSinceMidnight(a_timeZone);
}

std::string ServerTimeArgs::ToString() const {
  return Fill("Server Time is {0}, request is {1} old, {2} ms since midnight, {3} ms since reset", UTC, RequestAge(),
              TimeSinceMidnight(), TimeSinceWeekly(1));
}

}  // namespace qorv
