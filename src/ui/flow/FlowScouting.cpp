/*
 * Gives the calls for choosing a place to fight, setting up the scouting phase and leaving it one
 * common answer: NotBuilt with the method's qualified name, without reading an argument.
 * CombatSelected arrives at SetupScoutingPhase as its last step, when the combat HUD is already
 * up.
 */
#include "ui/flow/QorvUICentralizer.h"

#include "client/NotBuilt.h"

namespace qorv {
void QorvUICentralizer::ScoutButtonClickedPVE(Ref<POINode> /*a_node*/) {
  NotBuilt("QorvUICentralizer::ScoutButtonClickedPVE");
}
void QorvUICentralizer::GenerateSupplyRunLocations(POINode& /*a_node*/, const Ref<TownData>& /*a_town*/) {
  NotBuilt("QorvUICentralizer::GenerateSupplyRunLocations");
}
void QorvUICentralizer::ScoutEventClicked(Ref<POINode> /*a_node*/) {
  NotBuilt("QorvUICentralizer::ScoutEventClicked");
}
void QorvUICentralizer::RetryLastLocation(CombatMode /*a_mode*/) {
  NotBuilt("QorvUICentralizer::RetryLastLocation");
}
void QorvUICentralizer::SetupScoutingPhase(const Location& /*a_location*/) {
  NotBuilt("QorvUICentralizer::SetupScoutingPhase");
}
CombatMode QorvUICentralizer::GetCombatModeForLocation(const Location& /*a_location*/) {
  // Has to end the call: there is no CombatMode to return after it.
  NotBuilt("QorvUICentralizer::GetCombatModeForLocation");
}
void QorvUICentralizer::SetPVPTown(Ref<TownData> /*a_town*/) {
  NotBuilt("QorvUICentralizer::SetPVPTown");
}
void QorvUICentralizer::ClearPvPTown() {
  NotBuilt("QorvUICentralizer::ClearPvPTown");
}
void QorvUICentralizer::ExitWhileInScouting() {
  NotBuilt("QorvUICentralizer::ExitWhileInScouting");
}

}  // namespace qorv
