#include "ui/flow/QorvUICentralizer.h"

#include "client/NotBuilt.h"
#include "engine/routines/Routine.h"

namespace qorv {
void QorvUICentralizer::HandleCombatEnding() {
  NotBuilt("QorvUICentralizer::HandleCombatEnding");
}
void QorvUICentralizer::HideCombatHUD() {
  NotBuilt("QorvUICentralizer::HideCombatHUD");
}
void QorvUICentralizer::CleanupCombatHUD() {
  NotBuilt("QorvUICentralizer::CleanupCombatHUD");
}
void QorvUICentralizer::SetPvPResults(BattleResultPvP& /*a_result*/) {
  NotBuilt("QorvUICentralizer::SetPvPResults");
}
void QorvUICentralizer::DisplayCombatResults(const CombatCompletionState& /*a_state*/) {
  NotBuilt("QorvUICentralizer::DisplayCombatResults");
}
void QorvUICentralizer::ShowCombatSummary(const CombatCompletionState& /*a_state*/, CombatMode /*a_mode*/,
                                          TownArmyList* /*a_army*/) {
  NotBuilt("QorvUICentralizer::ShowCombatSummary");
}
void QorvUICentralizer::ShowCombatSummaryPanel() {
  NotBuilt("QorvUICentralizer::ShowCombatSummaryPanel");
}
void QorvUICentralizer::CombatSummaryDestroyed() {
  NotBuilt("QorvUICentralizer::CombatSummaryDestroyed");
}
bool QorvUICentralizer::IsSummaryActive() const {
  NotBuilt("QorvUICentralizer::IsSummaryActive");
}
void QorvUICentralizer::HideCombatSummary() {
  NotBuilt("QorvUICentralizer::HideCombatSummary");
}
void QorvUICentralizer::WaitForCombatSummaryPanelFade(std::function<void()> /*a_callback*/) {
  NotBuilt("QorvUICentralizer::WaitForCombatSummaryPanelFade");
}
void QorvUICentralizer::CloseWonLostDisplays(bool /*a_isRetry*/, CombatMode /*a_mode*/) {
  NotBuilt("QorvUICentralizer::CloseWonLostDisplays");
}
void QorvUICentralizer::ReturnToTown() {
  NotBuilt("QorvUICentralizer::ReturnToTown");
}
void QorvUICentralizer::ReturnToTownHUD() {
  NotBuilt("QorvUICentralizer::ReturnToTownHUD");
}
void QorvUICentralizer::ReturnFromEvent() {
  NotBuilt("QorvUICentralizer::ReturnFromEvent");
}
void QorvUICentralizer::ReturnFromEventHUD() {
  NotBuilt("QorvUICentralizer::ReturnFromEventHUD");
}
void QorvUICentralizer::ReturnHomeAfterReplay() {
  NotBuilt("QorvUICentralizer::ReturnHomeAfterReplay");
}
void QorvUICentralizer::ReturnHomeAfterEventBattle() {
  NotBuilt("QorvUICentralizer::ReturnHomeAfterEventBattle");
}
void QorvUICentralizer::RestartTestDefenses() {
  NotBuilt("QorvUICentralizer::RestartTestDefenses");
}
Routine QorvUICentralizer::RestartReplayCR() {
  NotBuilt("QorvUICentralizer::RestartReplayCR");
}

}  // namespace qorv
