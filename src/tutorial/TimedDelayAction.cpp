#include "tutorial/TimedDelayAction.h"

#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TimedDelayAction) {
  QORV_FIELDS(m_timeDuration);
}

void TimedDelayAction::Start() {
  m_startTime = Clock::Game();
}

StatefulAction::ActionResult TimedDelayAction::CheckResult(GameInstance* /*a_game*/) {
  return Clock::Game() - m_startTime >= m_timeDuration ? Succeeded : InProgress;
}

}  // namespace qorv
