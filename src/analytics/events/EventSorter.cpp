/*
 * Picks one time of each event, chosen by m_time, and compares the two as DateTime.
 */
#include "analytics/events/EventSorter.h"

#include "simulation/world/events/QorvEventInstance.h"

namespace qorv {

static DateTime TimeOf(const QorvEventInstance& a_event, EventSorter::EventTimeInfo a_time) {
  using Info = EventSorter::EventTimeInfo;
  const std::optional<QorvTime>* time = a_time == Info::EventStartTime      ? &a_event.GMTActiveStartTime
                                        : a_time == Info::EventEndTime      ? &a_event.GMTActiveEndTime
                                        : a_time == Info::EventGraceEndTime ? &a_event.GMTGracePeriodEndTime
                                                                            : nullptr;
  // A missing time or an unknown a_time gives a default DateTime, so two events without the time
  // compare as equal.
  return time && *time ? (*time)->AsDateTime() : DateTime();
}

int EventSorter::Compare(const QorvEventInstance& a_x, const QorvEventInstance& a_y) const {
  const DateTime first = TimeOf(a_x, m_time), second = TimeOf(a_y, m_time);
  return first < second ? -1 : first > second ? 1 : 0;
}

}  // namespace qorv
