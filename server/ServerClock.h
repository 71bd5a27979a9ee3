// The time of the local server. Timers are stored as points in time, so it never goes back, even if the computer's
// clock is corrected.
#pragma once

#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class ServerClock {
 public:
  // Starts at a_last, the last time of the previous run, if the computer's clock is behind it.
  explicit ServerClock(DateTime a_last = DateTime()) : m_latest(a_last), m_readAt(Clock::Real()) {}

  DateTime Now() const {
    const double real = Clock::Real();
    const DateTime expected = m_latest + TimeSpan::FromSeconds(real - m_readAt);
    const DateTime utc = Clock::Utc();
    if (utc <= expected) return expected + m_offset;
    m_latest = utc;
    m_readAt = real;
    return utc + m_offset;
  }
  // Negative times are allowed, to run past events at their own time.
  void Advance(TimeSpan a_time) { m_offset = m_offset + a_time; }

 private:
  mutable DateTime m_latest;  // the latest reading of the computer's clock
  mutable double m_readAt;    // the time of this reading, by Clock::Real()
  TimeSpan m_offset;
};

}  // namespace qorv
