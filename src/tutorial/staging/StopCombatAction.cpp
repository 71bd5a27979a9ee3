/*
 * Holds one share of the CombatFreeze from Start until CleanUp, and reports success at once while
 * the fight stays paused.
 */
#include "tutorial/staging/StopCombatAction.h"

#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "tutorial/staging/CombatFreeze.h"

namespace qorv {

QORV_DESCRIBE(StopCombatAction) {}

StopCombatAction::StopCombatAction() = default;
StopCombatAction::~StopCombatAction() = default;

bool StopCombatAction::CanStart() {
  const CombatManager* combat = Current::Combat();
  return combat && combat->InCombat();
}
void StopCombatAction::Start() {
  if (CanStart()) m_freeze = CombatFreeze::Acquire(*Current::Game());
}
StatefulAction::ActionResult StopCombatAction::CheckResult(GameInstance*) {
  if (m_freeze) m_freeze->ResumeIfConceded();
  return Succeeded;
}
void StopCombatAction::CleanUp() {
  // The member is emptied first, so a second CleanUp does not release twice, and a step without a
  // freeze releases nothing.
  if (const Ref<CombatFreeze> freeze = std::exchange(m_freeze, nullptr)) freeze->Release();
}

}  // namespace qorv
