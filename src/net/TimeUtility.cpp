#include "net/TimeUtility.h"

#include "foundation/time/Clock.h"
#include "net/VTSServerTime.h"

namespace qorv {

const DateTime TimeUtility::EPOCH_START{1970, 1, 1, DateTimeKind::Utc};
int32_t TimeUtility::s_resetTimeHourOffset = 0;

DateTime TimeUtility::Server() {
  const VTSServerTime* clock = VTSServerTime::Instance();
  return clock ? clock->GetServerTime() : Clock::Utc();  // null while the program shuts down
}

DateTime TimeUtility::ServerAdjusted() {
  return Server() - TimeSpan::FromHours(s_resetTimeHourOffset);
}

DateTime TimeUtility::Local() {
  return Clock::Utc();
}

DateTime TimeUtility::LocalTimezone() {
  return Clock::Local();
}

DateTime TimeUtility::ApplyOffset(const DateTime& a_utcTime) {
  const TimeSpan offset = TimeSpan::FromHours(s_resetTimeHourOffset);
  return (a_utcTime - offset).Date() + offset;
}

bool TimeUtility::HasValidServerTime() {
  return VTSServerTime::HasInstance();
}

}  // namespace qorv
