#include "simulation/economy/rules/CalendarRequirements.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"

namespace qorv {

QORV_DESCRIBE(ReqDateRange) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(ReqHourRange) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_startHour, m_endHour);
}
QORV_DESCRIBE(ReqMonthDayRange) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_startDay, m_startMonth, m_endDay, m_endMonth);
}
QORV_DESCRIBE(ReqDayOfWeek) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_dayOfWeek);
}
QORV_DESCRIBE(ReqServerUTCDayOfWeek) {
  type.Namespace("QorvSim.Common");
}

bool ReqDateRange::TestRequirement(ServerShared::EventParticipant&) {
  const int64_t now = TimeUtility::Server().Ticks();
  return now >= GetStartDate().Ticks() && now <= GetEndDate().Ticks();
}

// Limits the hours to 1000 years, so that the result is a valid DateTime.
static DateTime Today(int32_t a_hour) {
  constexpr int32_t c_most = 1000 * 365 * 24;
  return TimeUtility::LocalTimezone().Date() + TimeSpan::FromHours(std::clamp(a_hour, -c_most, c_most));
}
DateTime ReqHourRange::GetStartDate() const {
  return Today(m_startHour);
}
DateTime ReqHourRange::GetEndDate() const {
  return Today(m_endHour);
}

static bool IsDate(int32_t a_month, int32_t a_day) {
  return a_month >= 1 && a_month <= 12 && a_day >= 1 &&
         a_day <= DateTime::DaysInMonth(TimeUtility::Server().Year(), a_month);
}

bool ReqMonthDayRange::TestRequirement(ServerShared::EventParticipant& a_participant) {
  return IsDate(m_startMonth, m_startDay) && IsDate(m_endMonth, m_endDay) &&
         ReqDateRange::TestRequirement(a_participant);
}
DateTime ReqMonthDayRange::GetStartDate() const {
  return DateTime(TimeUtility::Server().Year(), m_startMonth, m_startDay);
}
DateTime ReqMonthDayRange::GetEndDate() const {
  return DateTime(TimeUtility::Server().Year(), m_endMonth, m_endDay);
}

bool ReqDayOfWeek::TestRequirement(ServerShared::EventParticipant&) {
  return static_cast<int32_t>(TimeUtility::Server().DayOfWeek()) == m_dayOfWeek;
}
bool ReqServerUTCDayOfWeek::TestRequirement(ServerShared::EventParticipant&) {
  return static_cast<int32_t>(TimeUtility::GetServerUTCDate().DayOfWeek()) == m_dayOfWeek;
}

}  // namespace qorv
