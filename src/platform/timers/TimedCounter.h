// A counter that increases by one after every period of a number of days, and returns to 0 at its maximum. The first
// period starts at the beginning of 2017 in UTC. Used for the weekly faction of the world map. The counter comes from
// the server.
#pragma once

#include "foundation/Ref.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class TimedCounter : public Object {
  QORV_TYPE(TimedCounter, Object)
 public:
  TimedCounter() = default;
  TimedCounter(int32_t a_counterVal, int32_t a_numDays, int32_t a_numItems);

  // These functions first update the counter for the periods that have passed.
  int32_t CounterValue();
  TimeSpan GetRemainingTime();  // until the end of the current period

  // Sets the maximum. A counter above it is reduced (modulo a_amount). Does nothing if a_amount is below 1.
  void UpdateMaxCount(int32_t a_amount);
  void SetCounterValue(int32_t a_counterVal) { m_counter = a_counterVal; }

 private:
  void UpdateTimer();

  DateTime m_startTime;
  DateTime m_endTime;
  int32_t m_counter = 0;
  int32_t m_length = 0;  // days
  int32_t m_counterMax = 0;
};

}  // namespace qorv
