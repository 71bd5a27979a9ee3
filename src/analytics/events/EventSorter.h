// Compares live events by one of their times, the earliest first.
#pragma once

#include <cstdint>

namespace qorv {

class QorvEventInstance;

class EventSorter {
 public:
  enum class EventTimeInfo : int32_t { EventStartTime, EventEndTime, EventGraceEndTime };

  explicit EventSorter(EventTimeInfo a_time) : m_time(a_time) {}
  // Returns a negative number if a_x is earlier, and 0 if the times are equal.
  int Compare(const QorvEventInstance& a_x, const QorvEventInstance& a_y) const;

 private:
  EventTimeInfo m_time;
};

}  // namespace qorv
