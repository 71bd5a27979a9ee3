#include "tutorial/TimedDelayAction.h"

#include <utility>

#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "ui/tutorial/GivesWay.h"

namespace qorv {

QORV_DESCRIBE(TimedDelayAction) {
  QORV_FIELDS(m_timeDuration);
}

void TimedDelayAction::Start() {
  m_passed = 0;
  m_lastCheck = Clock::Game();
}

StatefulAction::ActionResult TimedDelayAction::CheckResult(GameInstance* /*a_game*/) {
  const float now = Clock::Game();
  const float step = now - std::exchange(m_lastCheck, now);
  if (!GivesWay::AreWordsHidden()) m_passed += step;
  return m_passed >= m_timeDuration ? Succeeded : InProgress;
}

}  // namespace qorv
