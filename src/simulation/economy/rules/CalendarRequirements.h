// Conditions on the calendar. They ask the game server's clock, whatever the event is.
#pragma once

#include "foundation/time/DateTime.h"
#include "simulation/economy/rules/Requirement.h"

namespace qorv {

// Between two moments, both ends included. A window does not wrap over midnight or new year.
class ReqDateRange : public ServerShared::Requirement {
  QORV_TYPE(ReqDateRange, ServerShared::Requirement)
 public:
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  virtual DateTime GetStartDate() const = 0;
  virtual DateTime GetEndDate() const = 0;
};

// The hours stand on the date of the device.
class ReqHourRange : public ReqDateRange {
  QORV_REQUIREMENT(ReqHourRange, ReqDateRange)
  DateTime GetStartDate() const override;
  DateTime GetEndDate() const override;
  int32_t m_startHour = 0;
  int32_t m_endHour = 0;
};

// Ends with the first moment of its last day. A day that this year does not have is never reached.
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
  int32_t m_dayOfWeek = 0;  // Sunday
};

// The day of the game, which starts at its own hour.
class ReqServerUTCDayOfWeek : public ReqDayOfWeek {
  QORV_REQUIREMENT(ReqServerUTCDayOfWeek, ReqDayOfWeek)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

}  // namespace qorv
