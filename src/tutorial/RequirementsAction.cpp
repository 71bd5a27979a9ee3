/*
 * Tests the requirement list against a new participant for the game at each check, and ends the
 * step once the list passes.
 */
#include "tutorial/RequirementsAction.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/RequirementList.h"

namespace qorv {

QORV_DESCRIBE(RequirementsAction) {
  QORV_FIELDS(m_requirements);
}

RequirementsAction::RequirementsAction() : m_requirements(New<ServerShared::RequirementList>()) {}
RequirementsAction::~RequirementsAction() = default;

StatefulAction::ActionResult RequirementsAction::CheckResult(GameInstance* a_game) {
  const auto participant = New<GameEventParticipant>(a_game);
  // A null list counts as met, and unmet requirements keep the step waiting instead of failing it.
  return !m_requirements || m_requirements->TestRequirement(*participant) ? Succeeded : InProgress;
}

}  // namespace qorv
