// Between UTC and the device's local time. DateTime converts through TimeZone::Local(); tests set another zone there.
#pragma once

#include "foundation/time/TimeSpan.h"

namespace qorv {

class TimeZone {
 public:
  static TimeZone Device();  // what the system is set to, with its summer time
  static TimeZone Fixed(TimeSpan a_fromUtc);

  static TimeZone Local();
  static void SetLocal(TimeZone a_zone);

  // The difference of local time from UTC at a moment given in ticks of UTC.
  TimeSpan At(int64_t a_utcTicks) const;

 private:
  bool m_isDevice = true;
  TimeSpan m_fixed;
};

}  // namespace qorv
