#include "ui/flow/QorvUICentralizer.h"

#include "client/NotBuilt.h"

namespace qorv {
void QorvUICentralizer::CombatSelected(const Location& /*a_location*/) {
  NotBuilt("QorvUICentralizer::CombatSelected");
}
void QorvUICentralizer::SetUpForCombat() {
  NotBuilt("QorvUICentralizer::SetUpForCombat");
}
void QorvUICentralizer::InitiateCombat(bool /*a_ok*/) {
  NotBuilt("QorvUICentralizer::InitiateCombat");
}
void QorvUICentralizer::CombatStarting() {
  NotBuilt("QorvUICentralizer::CombatStarting");
}
void QorvUICentralizer::AllowUnitSelections() {
  NotBuilt("QorvUICentralizer::AllowUnitSelections");
}
void QorvUICentralizer::RegisterCombatEvents() {
  NotBuilt("QorvUICentralizer::RegisterCombatEvents");
}
void QorvUICentralizer::UnRegisterCombatEvents() {
  NotBuilt("QorvUICentralizer::UnRegisterCombatEvents");
}

void QorvUICentralizer::ShowTheCombatHUD(bool /*a_isReplay*/) {
  NotBuilt("QorvUICentralizer::ShowTheCombatHUD");
}
void QorvUICentralizer::SetCombatHUDVisible(bool /*a_visible*/) {
  NotBuilt("QorvUICentralizer::SetCombatHUDVisible");
}
void QorvUICentralizer::UpdateCombatAttackHUD(int32_t /*a_townHealth*/) {
  NotBuilt("QorvUICentralizer::UpdateCombatAttackHUD");
}
void QorvUICentralizer::RemoveSwapUnitsButton() {
  NotBuilt("QorvUICentralizer::RemoveSwapUnitsButton");
}
void QorvUICentralizer::SetReplayControlVisibility(bool /*a_visible*/) {
  NotBuilt("QorvUICentralizer::SetReplayControlVisibility");
}
void QorvUICentralizer::InitEnergyBar() {
  NotBuilt("QorvUICentralizer::InitEnergyBar");
}
void QorvUICentralizer::UpdateEnergyDeployment(FixedValue /*a_energy*/, bool /*a_changed*/,
                                               BuildingInstance* /*a_source*/) {
  NotBuilt("QorvUICentralizer::UpdateEnergyDeployment");
}
void QorvUICentralizer::UpdateEnergyCostPreview(int32_t /*a_cost*/) {
  NotBuilt("QorvUICentralizer::UpdateEnergyCostPreview");
}
void QorvUICentralizer::EmitEnergyGain(int32_t /*a_gain*/, const Vector3& /*a_position*/) {
  NotBuilt("QorvUICentralizer::EmitEnergyGain");
}
void QorvUICentralizer::DeductReplayEnergy(int32_t /*a_cost*/) {
  NotBuilt("QorvUICentralizer::DeductReplayEnergy");
}
int32_t QorvUICentralizer::GetCurrentDeployEnergy() const {
  NotBuilt("QorvUICentralizer::GetCurrentDeployEnergy");
}
void QorvUICentralizer::ObtainStar(BuildingInstance& /*a_building*/) {
  NotBuilt("QorvUICentralizer::ObtainStar");
}
void QorvUICentralizer::ObtainTime(BuildingInstance& /*a_building*/, int32_t /*a_seconds*/, int32_t /*a_ticks*/) {
  NotBuilt("QorvUICentralizer::ObtainTime");
}
void QorvUICentralizer::TurnOffTimer() {
  NotBuilt("QorvUICentralizer::TurnOffTimer");
}
void QorvUICentralizer::TurnOnTimer() {
  NotBuilt("QorvUICentralizer::TurnOnTimer");
}
void QorvUICentralizer::ForceCompleteTimer() {
  NotBuilt("QorvUICentralizer::ForceCompleteTimer");
}
void QorvUICentralizer::SetInfiniteTime() {
  NotBuilt("QorvUICentralizer::SetInfiniteTime");
}
void QorvUICentralizer::UpdateUnitCount(int32_t /*a_count*/) {
  NotBuilt("QorvUICentralizer::UpdateUnitCount");
}
void QorvUICentralizer::DeselectCitizen() {
  NotBuilt("QorvUICentralizer::DeselectCitizen");
}
void QorvUICentralizer::ReselectLastCitizen() {
  NotBuilt("QorvUICentralizer::ReselectLastCitizen");
}

void QorvUICentralizer::AddPowerUI(Ref<CombatHUDAbilityButton> /*a_button*/) {
  NotBuilt("QorvUICentralizer::AddPowerUI");
}
void QorvUICentralizer::RemovePowerUI(CombatHUDAbilityButton* /*a_button*/) {
  NotBuilt("QorvUICentralizer::RemovePowerUI");
}
void QorvUICentralizer::DeselectPower() {
  NotBuilt("QorvUICentralizer::DeselectPower");
}
void QorvUICentralizer::DeactivatePowerButtons() {
  NotBuilt("QorvUICentralizer::DeactivatePowerButtons");
}
void QorvUICentralizer::OnSelectedPower(Ref<CombatHUDAbilityButton> /*a_button*/) {
  NotBuilt("QorvUICentralizer::OnSelectedPower");
}
bool QorvUICentralizer::OnActivatedPower(CombatPower& /*a_power*/, const FixedVector3& /*a_position*/,
                                         bool /*a_wasSelected*/) {
  NotBuilt("QorvUICentralizer::OnActivatedPower");
}

void QorvUICentralizer::PreloadCinematicHUD() {
  NotBuilt("QorvUICentralizer::PreloadCinematicHUD");
}
bool QorvUICentralizer::IsCinematicHUDLoaded() const {
  NotBuilt("QorvUICentralizer::IsCinematicHUDLoaded");
}
void QorvUICentralizer::ShowCinematicHUD() {
  NotBuilt("QorvUICentralizer::ShowCinematicHUD");
}
void QorvUICentralizer::DestroyCinematicHUD() {
  NotBuilt("QorvUICentralizer::DestroyCinematicHUD");
}
void QorvUICentralizer::HandleIntroCinematicComplete(CinematicResponse /*a_response*/) {
  NotBuilt("QorvUICentralizer::HandleIntroCinematicComplete");
}
void QorvUICentralizer::OpenQuestTutorialDialog(QuestTemplate* /*a_quest*/) {
  NotBuilt("QorvUICentralizer::OpenQuestTutorialDialog");
}
void QorvUICentralizer::SetQuestTutorialDialogActive(bool /*a_active*/) {
  NotBuilt("QorvUICentralizer::SetQuestTutorialDialogActive");
}

}  // namespace qorv
