#include "tutorial/TutorialSequence.h"

#include "foundation/types/Describe.h"
#include "tutorial/TutorialManager.h"

namespace qorv {

QORV_DESCRIBE(TutorialSequence) {
  QORV_FIELDS(m_id, m_predecessor, m_markAsComplete, m_startConditions, m_tutorialActions);
}

// Starts the list if possible. Returns InProgress if it cannot start yet or has not ended.
static StatefulAction::ActionResult Run(StatefulActionList& a_list) {
  if (!a_list.IsStarted()) {
    if (!a_list.CanStart()) return StatefulAction::InProgress;
    a_list.Start();
  }
  return a_list.CheckResult();
}

bool TutorialSequence::StartTutorial() {
  if (m_bIsStarted) return true;
  if (Run(m_startConditions) == StatefulAction::InProgress) return false;
  m_startConditions.CleanUp();
  m_bIsStarted = true;
  return true;
}

bool TutorialSequence::CheckComplete() {
  if (!StartTutorial()) return false;
  const StatefulAction::ActionResult result = Run(m_tutorialActions);
  if (result == StatefulAction::InProgress) return false;
  if (result == StatefulAction::Succeeded && m_markAsComplete && TutorialManager::HasInstance()) {
    TutorialManager::Instance()->MarkTutorialComplete(m_id);
  }
  return true;
}

void TutorialSequence::Reset() {
  m_startConditions.CleanUp();
  m_tutorialActions.CleanUp();
  m_bIsStarted = false;
}

}  // namespace qorv
