#include "ui/combat/CombatSummaryUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CombatSummaryUI) {}

void CombatSummaryUI::InitDisplay(const CombatCompletionState& /*a_state*/, CombatMode /*a_mode*/,
                                  TownArmyList* /*a_army*/, PvPData* /*a_startingRank*/,
                                  BattleResultPvP* /*a_result*/) {
  NotBuilt("CombatSummaryUI::InitDisplay");
}
void CombatSummaryUI::CloseUI() {
  NotBuilt("CombatSummaryUI::CloseUI");
}
bool CombatSummaryUI::IsBGAnimatorStateActive(const std::string& /*a_state*/) const {
  NotBuilt("CombatSummaryUI::IsBGAnimatorStateActive");
}

}  // namespace qorv
