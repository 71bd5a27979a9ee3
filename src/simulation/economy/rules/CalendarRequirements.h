// Requirements about the date and time. They use the clock of the game server and ignore the event.
#pragma once

#include "foundation/time/DateTime.h"
#include "simulation/economy/rules/Requirement.h"

namespace qorv {

// Met between two dates, both included. A range cannot wrap around midnight or the end of the year.
class ReqDateRange : public ServerShared::Requirement {
  QORV_TYPE(ReqDateRange, ServerShared::Requirement)
 public:
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  virtual DateTime GetStartDate() const = 0;
  virtual DateTime GetEndDate() const = 0;
};

// The hours refer to the current date of the device.
class ReqHourRange : public ReqDateRange {
  QORV_REQUIREMENT(ReqHourRange, ReqDateRange)
  DateTime GetStartDate() const override;
  DateTime GetEndDate() const override;
  int32_t m_startHour = 0;
  int32_t m_endHour = 0;
};

// Ends at the beginning of the last day. Never met if a date does not exist in the current year.
class ReqMonthDayRange : public ReqDateRange {
  QORV_REQUIREMENT(ReqMonthDayRange, ReqDateRange)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  DateTime GetStartDate() const override;
  DateTime GetEndDate() const override;
  int32_t m_startDay = 1;
  int32_t m_startMonth = 1;
  int32_t m_endDay = 1;
  int32_t m_endMonth = 1;
};

class ReqDayOfWeek : public ServerShared::Requirement {
  QORV_REQUIREMENT(ReqDayOfWeek, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_dayOfWeek = 0;  // 0: Sunday
};

// Uses the game day, which starts at the reset hour.
class ReqServerUTCDayOfWeek : public ReqDayOfWeek {
  QORV_REQUIREMENT(ReqServerUTCDayOfWeek, ReqDayOfWeek)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

}  // namespace qorv
