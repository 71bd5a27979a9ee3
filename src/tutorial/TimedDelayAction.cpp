#include "tutorial/TimedDelayAction.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/tutorial/GivesWay.h"
#include "ui/tutorial/TutorialDialogPopup.h"

namespace qorv {

QORV_DESCRIBE(TimedDelayAction) {
  QORV_FIELDS(m_timeDuration);
}

void TimedDelayAction::Start() {
  m_startTime = Clock::Game();
}

// Returns true if a window covers a speech bubble that the player had no time to read.
static bool IsRemarkMissed() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!canvas) return false;
  return std::ranges::any_of(canvas->Owner().GetAllInChildren<TutorialDialogPopup>(true), [](const auto* a_bubble) {
    const GivesWay* manners = a_bubble->Owner().template Get<GivesWay>();
    return manners && manners->IsMissed();
  });
}

StatefulAction::ActionResult TimedDelayAction::CheckResult(GameInstance* /*a_game*/) {
  if (Clock::Game() - m_startTime < m_timeDuration) return InProgress;
  if (!TutorialManager::IsTrained() || !TutorialManager::ActiveTutorial() || !IsRemarkMissed()) return Succeeded;
  TutorialManager::Instance()->PostponeActive();
  return InProgress;
}

}  // namespace qorv
