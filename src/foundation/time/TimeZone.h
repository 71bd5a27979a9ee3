// The offset of local time from UTC. DateTime converts by TimeZone::Local(), which tests can replace.
#pragma once

#include "foundation/time/TimeSpan.h"

namespace qorv {

class TimeZone {
 public:
  static TimeZone Device();  // the system's time zone, with daylight saving time
  static TimeZone Fixed(TimeSpan a_fromUtc);

  static TimeZone Local();
  static void SetLocal(TimeZone a_zone);

  // Returns the offset of local time from UTC at a time given in UTC ticks.
  TimeSpan OffsetAt(int64_t a_utcTicks) const;

 private:
  bool m_isDevice = true;
  TimeSpan m_fixed;
};

}  // namespace qorv
