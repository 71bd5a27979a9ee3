// A counter that moves on by one, and back to 0 at its maximum, at the end of every period of whole days. The periods
// count from the start of 2017 in UTC. The weekly faction of the world map is one; it comes from the server.
#pragma once

#include "foundation/Ref.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class TimedCounter : public Object {
  QORV_TYPE(TimedCounter, Object)
 public:
  TimedCounter() = default;
  TimedCounter(int32_t a_counterVal, int32_t a_numDays, int32_t a_numItems);

  // Both catch up first with the periods that have passed.
  int32_t CounterValue();
  TimeSpan GetRemainingTime();  // of the current period

  // Folds the counter into the new range. A maximum below 1 changes nothing.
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
