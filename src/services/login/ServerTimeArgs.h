// A response of the account service with the server time, and when it was received.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/time/DateTime.h"
#include "foundation/time/TimeSpan.h"
#include "foundation/time/TimeZone.h"

namespace qorv {

struct ServerTimeArgs {
  explicit ServerTimeArgs(double a_milliseconds);  // milliseconds since 1970
  static const ServerTimeArgs& FAILED();           // for failed requests

  DateTime UTC;
  DateTime CreationTimeUTC;

  TimeSpan RequestAge() const;
  DateTime InLocalTimeZone() const;
  // In milliseconds. If a_timeZone is null, the time zone is UTC.
  int64_t TimeSinceMidnight(const TimeZone* a_timeZone = nullptr) const;
  int64_t TimeSinceWeekly(int32_t a_firstDayAfterReset, const TimeZone* a_timeZone = nullptr) const;  // 0: Sunday
  std::string ToString() const;
};

}  // namespace qorv
