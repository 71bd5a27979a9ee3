// The time that the account service told, and when.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/time/DateTime.h"
#include "foundation/time/TimeSpan.h"
#include "foundation/time/TimeZone.h"

namespace qorv {

struct ServerTimeArgs {
  explicit ServerTimeArgs(double a_milliseconds);  // since 1970
  static const ServerTimeArgs& FAILED();           // the service told none

  DateTime UTC;
  DateTime CreationTimeUTC;

  TimeSpan RequestAge() const;
  DateTime InLocalTimeZone() const;
  // In milliseconds; without a zone in UTC.
  int64_t TimeSinceMidnight(const TimeZone* a_timeZone = nullptr) const;
  int64_t TimeSinceWeekly(int32_t a_firstDayAfterReset, const TimeZone* a_timeZone = nullptr) const;  // Sunday: 0
  std::string ToString() const;
};

}  // namespace qorv
