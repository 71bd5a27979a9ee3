#include "platform/timers/TimedCounter.h"

#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TimedCounter) {
  QORV_FIELDS(m_startTime, m_endTime, m_counter, m_length, m_counterMax);
}

TimedCounter::TimedCounter(int32_t a_counterVal, int32_t a_numDays, int32_t a_numItems)
    : m_startTime(2017, 1, 1, DateTimeKind::Utc),
      m_endTime(m_startTime + TimeSpan::FromDays(a_numDays)),
      m_counter(a_counterVal),
      m_length(a_numDays),
      m_counterMax(a_numItems) {}

void TimedCounter::UpdateTimer() {
  if (m_length < 1 || m_counterMax < 1) return;  // received from the server without these fields
  while (Clock::Utc() > m_endTime) {
    m_startTime = m_endTime;
    m_endTime = m_startTime + TimeSpan::FromDays(m_length);
    m_counter = static_cast<int32_t>((int64_t{m_counter} + 1) % m_counterMax);
  }
}

int32_t TimedCounter::CounterValue() {
  UpdateTimer();
  return m_counter;
}

TimeSpan TimedCounter::GetRemainingTime() {
  UpdateTimer();
  return m_endTime - Clock::Utc();
}

void TimedCounter::UpdateMaxCount(int32_t a_amount) {
  if (a_amount < 1 || a_amount == m_counterMax) return;
  m_counterMax = a_amount;
  if (a_amount < m_counter) m_counter %= a_amount;
}

}  // namespace qorv
