#include "ui/combat/CinematicHUDUI.h"

#include "client/NotBuilt.h"
#include "engine/routines/Routine.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/currency/ResourceCollection.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CinematicHUDUI::HUDMode) {
  QORV_MEMBERS(CinematicHUDUI::HUDMode, DEFAULT, SCOUTING, DEPLOY_AND_COMBAT, COMBAT_END);
}
QORV_DESCRIBE(CinematicHUDUI) {}

Event<int32_t, bool> CinematicHUDUI::OnDeployEnergyChange;
bool CinematicHUDUI::CSREnergyAlwaysFull;
Ref<BattleRecordPvP> CinematicHUDUI::PvPReplayRecord;

CinematicHUDUI::CinematicHUDUI() = default;
CinematicHUDUI::~CinematicHUDUI() = default;
void CinematicHUDUI::ShowTapToContinue(bool /*a_show*/) {
  NotBuilt("CinematicHUDUI::ShowTapToContinue");
}
void CinematicHUDUI::SkipBtnActive(bool /*a_active*/) {
  NotBuilt("CinematicHUDUI::SkipBtnActive");
}
void CinematicHUDUI::EnableWorldInteractionBlocker(bool /*a_enabled*/) {
  NotBuilt("CinematicHUDUI::EnableWorldInteractionBlocker");
}
void CinematicHUDUI::CloseUI(bool /*a_force*/) {
  NotBuilt("CinematicHUDUI::CloseUI");
}
void CinematicHUDUI::ChangeHUDMode(HUDMode /*a_mode*/) {
  NotBuilt("CinematicHUDUI::ChangeHUDMode");
}
void CinematicHUDUI::UpdateMode() {
  NotBuilt("CinematicHUDUI::UpdateMode");
}
void CinematicHUDUI::SetLocationInfo(const Location& /*a_location*/) {
  NotBuilt("CinematicHUDUI::SetLocationInfo");
}
void CinematicHUDUI::SetupOpponentPanelInfo(const Location& /*a_location*/) {
  NotBuilt("CinematicHUDUI::SetupOpponentPanelInfo");
}
void CinematicHUDUI::SetArmyListScoutingMode(bool /*a_scouting*/) {
  NotBuilt("CinematicHUDUI::SetArmyListScoutingMode");
}
void CinematicHUDUI::ShowCombatHUD() {
  NotBuilt("CinematicHUDUI::ShowCombatHUD");
}
std::vector<int32_t> CinematicHUDUI::GetLocationTowerList() const {
  NotBuilt("CinematicHUDUI::GetLocationTowerList");
}
TownArmyList* CinematicHUDUI::GetLocationArmyList() const {
  NotBuilt("CinematicHUDUI::GetLocationArmyList");
}
void CinematicHUDUI::CreateCombatTimer() {
  NotBuilt("CinematicHUDUI::CreateCombatTimer");
}
void CinematicHUDUI::StartPreCombatTimer() {
  NotBuilt("CinematicHUDUI::StartPreCombatTimer");
}
void CinematicHUDUI::StopPreCombatTimer() {
  NotBuilt("CinematicHUDUI::StopPreCombatTimer");
}
void CinematicHUDUI::CloseCombatTimer() {
  NotBuilt("CinematicHUDUI::CloseCombatTimer");
}
void CinematicHUDUI::CanAffordItSoStartCombat() {
  NotBuilt("CinematicHUDUI::CanAffordItSoStartCombat");
}
void CinematicHUDUI::HandleTestDefenses() {
  NotBuilt("CinematicHUDUI::HandleTestDefenses");
}
void CinematicHUDUI::HandleReplay() {
  NotBuilt("CinematicHUDUI::HandleReplay");
}
void CinematicHUDUI::SetRemainingDeployEnergy(FixedValue /*a_energy*/, bool /*a_energyChange*/,
                                              bool /*a_startingCombat*/) {
  NotBuilt("CinematicHUDUI::SetRemainingDeployEnergy");
}
void CinematicHUDUI::OnStartCombatComplete() {
  NotBuilt("CinematicHUDUI::OnStartCombatComplete");
}
bool CinematicHUDUI::CanAffordToAttack(Enums::RTYPE /*a_type*/, int32_t /*a_cost*/) const {
  NotBuilt("CinematicHUDUI::CanAffordToAttack");
}
bool CinematicHUDUI::HaveEnoughResourcesToAttack(ResourceCollection& /*a_cost*/) {
  NotBuilt("CinematicHUDUI::HaveEnoughResourcesToAttack");
}
Ref<ResourceCollection> CinematicHUDUI::GetMissingQuantities(ResourceCollection& /*a_cost*/) const {
  NotBuilt("CinematicHUDUI::GetMissingQuantities");
}
void CinematicHUDUI::GenerateWarningPopUpNoCitizens() {
  NotBuilt("CinematicHUDUI::GenerateWarningPopUpNoCitizens");
}
void CinematicHUDUI::GenerateWarningPopUpInsufficientResources() {
  NotBuilt("CinematicHUDUI::GenerateWarningPopUpInsufficientResources");
}
void CinematicHUDUI::ShowStarText(int32_t /*a_index*/) {
  NotBuilt("CinematicHUDUI::ShowStarText");
}
void CinematicHUDUI::PlayGooBarReveal() {
  NotBuilt("CinematicHUDUI::PlayGooBarReveal");
}
void CinematicHUDUI::PlayArmyReveal() {
  NotBuilt("CinematicHUDUI::PlayArmyReveal");
}
void CinematicHUDUI::ConcedeCombat(bool /*a_showConcedeConfirm*/) {
  NotBuilt("CinematicHUDUI::ConcedeCombat");
}
void CinematicHUDUI::Conceded() {
  NotBuilt("CinematicHUDUI::Conceded");
}
void CinematicHUDUI::ConcedeDialogClosed() {
  NotBuilt("CinematicHUDUI::ConcedeDialogClosed");
}
void CinematicHUDUI::HideBuildingPanels() {
  NotBuilt("CinematicHUDUI::HideBuildingPanels");
}
void CinematicHUDUI::HandleCombatEnding() {
  NotBuilt("CinematicHUDUI::HandleCombatEnding");
}
void CinematicHUDUI::SetReplayControlVisibility(bool /*a_visible*/) {
  NotBuilt("CinematicHUDUI::SetReplayControlVisibility");
}
void CinematicHUDUI::ResetAnimators() {
  NotBuilt("CinematicHUDUI::ResetAnimators");
}
void CinematicHUDUI::ArsenalUIClosed(ArsenalUI* /*a_arsenal*/) {
  NotBuilt("CinematicHUDUI::ArsenalUIClosed");
}
void CinematicHUDUI::CloseArsenalWindow() {
  NotBuilt("CinematicHUDUI::CloseArsenalWindow");
}
void CinematicHUDUI::HideTooManyRadiatedPrompt() {
  NotBuilt("CinematicHUDUI::HideTooManyRadiatedPrompt");
}
int32_t CinematicHUDUI::GetFirstExhaustionIndex() const {
  NotBuilt("CinematicHUDUI::GetFirstExhaustionIndex");
}
void CinematicHUDUI::UpdateCleanseAchievement() {
  NotBuilt("CinematicHUDUI::UpdateCleanseAchievement");
}
void CinematicHUDUI::ClickedOnSkipButton() {
  NotBuilt("CinematicHUDUI::ClickedOnSkipButton");
}
void CinematicHUDUI::ClickedOnAttackButton() {
  NotBuilt("CinematicHUDUI::ClickedOnAttackButton");
}
void CinematicHUDUI::ClickedOnConcedeCombatButton() {
  NotBuilt("CinematicHUDUI::ClickedOnConcedeCombatButton");
}
void CinematicHUDUI::ClickedOnCloseAllBlocker() {
  NotBuilt("CinematicHUDUI::ClickedOnCloseAllBlocker");
}
void CinematicHUDUI::ClickedOnSwapButton() {
  NotBuilt("CinematicHUDUI::ClickedOnSwapButton");
}
void CinematicHUDUI::CleanseAllEquippedUnitsClicked() {
  NotBuilt("CinematicHUDUI::CleanseAllEquippedUnitsClicked");
}
void CinematicHUDUI::EmitCantAffordCleansePrompt() {
  NotBuilt("CinematicHUDUI::EmitCantAffordCleansePrompt");
}
void CinematicHUDUI::PlayPaused() {
  NotBuilt("CinematicHUDUI::PlayPaused");
}
void CinematicHUDUI::PlayNormalSpeed() {
  NotBuilt("CinematicHUDUI::PlayNormalSpeed");
}
void CinematicHUDUI::PlayX2() {
  NotBuilt("CinematicHUDUI::PlayX2");
}
void CinematicHUDUI::PlayX4() {
  NotBuilt("CinematicHUDUI::PlayX4");
}
void CinematicHUDUI::Animator_CountdownComplete() {
  NotBuilt("CinematicHUDUI::Animator_CountdownComplete");
}
void CinematicHUDUI::Animator_StartCombatComplete() {
  NotBuilt("CinematicHUDUI::Animator_StartCombatComplete");
}
void CinematicHUDUI::TriggerPOISpecificMusic() {
  NotBuilt("CinematicHUDUI::TriggerPOISpecificMusic");
}
void CinematicHUDUI::OnCreated() {
  NotBuilt("CinematicHUDUI::OnCreated");
}
void CinematicHUDUI::OnEnabled() {
  NotBuilt("CinematicHUDUI::OnEnabled");
}
void CinematicHUDUI::OnDisabled() {
  NotBuilt("CinematicHUDUI::OnDisabled");
}
void CinematicHUDUI::OnFrame() {
  NotBuilt("CinematicHUDUI::OnFrame");
}
void CinematicHUDUI::OnDestroyed() {
  NotBuilt("CinematicHUDUI::OnDestroyed");
}
void CinematicHUDUI::SetSpeed(int32_t /*a_rate*/) {
  NotBuilt("CinematicHUDUI::SetSpeed");
}
Routine CinematicHUDUI::WaitForAttackDelcarationResponse() {
  NotBuilt("CinematicHUDUI::WaitForAttackDelcarationResponse");
}
Routine CinematicHUDUI::DelayedAttackCR() {
  NotBuilt("CinematicHUDUI::DelayedAttackCR");
}

}  // namespace qorv
