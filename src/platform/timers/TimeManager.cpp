#include "platform/timers/TimeManager.h"

#include "foundation/time/Clock.h"

namespace qorv {

QORV_DESCRIBE(TimeManager) {}

void TimeManager::OnFrame() {
  m_deltaTimeReal = Clock::Step();
  m_deltaTimePause = IsPaused() ? 0 : m_deltaTimeReal;
  m_timeReal += m_deltaTimeReal;
  m_timePause += m_deltaTimePause;
}

}  // namespace qorv
