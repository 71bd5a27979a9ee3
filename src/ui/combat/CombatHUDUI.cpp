#include "ui/combat/CombatHUDUI.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "foundation/math/FixedValue.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "ui/hud/OverlayResourceBars.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CombatHUDUI::HUDMode) {
  QORV_MEMBERS(CombatHUDUI::HUDMode, DEFAULT, SCOUTING, DEPLOY_AND_COMBAT, COMBAT_END);
}
QORV_DESCRIBE(CombatHUDUI) {
  type.Add("m_baseCanvasGroup", &Self::m_baseCanvasGroup);
  type.Add("m_overlayResourceBars", &Self::m_overlayResourceBars);
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_startPrompt", &Self::m_startPrompt);
  type.Add("m_retreatBtnCG", &Self::m_retreatBtnCG);
  type.Add("m_retreatBtn_retreatView", &Self::m_retreatBtn_retreatView);
  type.Add("m_retreatBtn_backView", &Self::m_retreatBtn_backView);
  type.Add("m_closeButton", &Self::m_closeButton);
  type.Add("m_swapBtnObj", &Self::m_swapBtnObj);
  type.Add("m_swapBtnGlow", &Self::m_swapBtnGlow);
  type.Add("m_attackBtnImage", &Self::m_attackBtnImage);
  type.Add("m_closeAllBlockerGO", &Self::m_closeAllBlockerGO);
  type.Add("m_usePowerPrompt", &Self::m_usePowerPrompt);
  type.Add("m_unitCountText", &Self::m_unitCountText);
  type.Method("ClickedOnAttackButton", &Self::ClickedOnAttackButton);
  type.Method("Animator_CountdownComplete", &Self::Animator_CountdownComplete);
  type.Method("Animator_StartCombatComplete", &Self::Animator_StartCombatComplete);
  type.Method("Animator_TurnOffOpponentPanel", &Self::Animator_TurnOffOpponentPanel);
  type.Method("TriggerPOISpecificMusic", &Self::TriggerPOISpecificMusic);
  type.Method("ClickedOnCloseAllBlocker", &Self::ClickedOnCloseAllBlocker);
  type.Method("ClickedOnConcedeCombatButton", &Self::ClickedOnConcedeCombatButton);
  type.Method("ClickedOnSkipButton", &Self::ClickedOnSkipButton);
  type.Method("PlayPaused", &Self::PlayPaused);
  type.Method("PlayNormalSpeed", &Self::PlayNormalSpeed);
  type.Method("PlayX2", &Self::PlayX2);
  type.Method("PlayX4", &Self::PlayX4);
  type.Method("CleanseAllEquippedUnitsClicked", &Self::CleanseAllEquippedUnitsClicked);
  type.Method("EmitCantAffordCleansePrompt", &Self::EmitCantAffordCleansePrompt);
  type.Method("ClickedOnSwapButton", &Self::ClickedOnSwapButton);
}

Event<int32_t, bool> CombatHUDUI::OnDeployEnergyChange;
bool CombatHUDUI::CSREnergyAlwaysFull;
Ref<BattleRecordPvP> CombatHUDUI::PvPReplayRecord;

CombatHUDUI::CombatHUDUI() = default;
CombatHUDUI::~CombatHUDUI() = default;
void CombatHUDUI::ChangeHUDMode(HUDMode /*a_mode*/) {
  NotBuilt("CombatHUDUI::ChangeHUDMode");
}
void CombatHUDUI::UpdateMode() {
  NotBuilt("CombatHUDUI::UpdateMode");
}
void CombatHUDUI::SetLocationInfo(const Location& /*a_location*/) {
  NotBuilt("CombatHUDUI::SetLocationInfo");
}
void CombatHUDUI::SetupOpponentPanelInfo(const Location& /*a_location*/) {
  NotBuilt("CombatHUDUI::SetupOpponentPanelInfo");
}
void CombatHUDUI::UpdateGuildInfo(QorvGuildInfo* /*a_guild*/) {
  NotBuilt("CombatHUDUI::UpdateGuildInfo");
}
void CombatHUDUI::UpdateOpponentELO(int32_t /*a_elo*/) {
  NotBuilt("CombatHUDUI::UpdateOpponentELO");
}
void CombatHUDUI::PrepareArmy() {
  NotBuilt("CombatHUDUI::PrepareArmy");
}
void CombatHUDUI::DisplayTotalTime() {
  NotBuilt("CombatHUDUI::DisplayTotalTime");
}
void CombatHUDUI::CreateCombatTimer() {
  NotBuilt("CombatHUDUI::CreateCombatTimer");
}
void CombatHUDUI::StartPreCombatTimer() {
  NotBuilt("CombatHUDUI::StartPreCombatTimer");
}
void CombatHUDUI::StopPreCombatTimer() {
  NotBuilt("CombatHUDUI::StopPreCombatTimer");
}
void CombatHUDUI::CloseCombatTimer() {
  NotBuilt("CombatHUDUI::CloseCombatTimer");
}
std::vector<int32_t> CombatHUDUI::GetLocationTowerList() const {
  NotBuilt("CombatHUDUI::GetLocationTowerList");
}
TownArmyList* CombatHUDUI::GetLocationArmyList() const {
  NotBuilt("CombatHUDUI::GetLocationArmyList");
}
void CombatHUDUI::CanAffordItSoStartCombat() {
  NotBuilt("CombatHUDUI::CanAffordItSoStartCombat");
}
void CombatHUDUI::HandleTestDefenses() {
  NotBuilt("CombatHUDUI::HandleTestDefenses");
}
void CombatHUDUI::HandleReplay() {
  NotBuilt("CombatHUDUI::HandleReplay");
}
void CombatHUDUI::ShowCombatHUD() {
  NotBuilt("CombatHUDUI::ShowCombatHUD");
}
void CombatHUDUI::SetCombatStarsObj(bool /*a_combat*/) {
  NotBuilt("CombatHUDUI::SetCombatStarsObj");
}
void CombatHUDUI::SetArmyListScoutingMode(bool /*a_scouting*/) {
  NotBuilt("CombatHUDUI::SetArmyListScoutingMode");
}
void CombatHUDUI::OnStartCombatComplete() {
  NotBuilt("CombatHUDUI::OnStartCombatComplete");
}
bool CombatHUDUI::CanAffordToAttack(Enums::RTYPE /*a_type*/, int32_t /*a_cost*/) const {
  NotBuilt("CombatHUDUI::CanAffordToAttack");
}
bool CombatHUDUI::HaveEnoughResourcesToAttack(ResourceCollection& /*a_cost*/) {
  NotBuilt("CombatHUDUI::HaveEnoughResourcesToAttack");
}
Ref<ResourceCollection> CombatHUDUI::GetMissingQuantities(ResourceCollection& /*a_cost*/) const {
  NotBuilt("CombatHUDUI::GetMissingQuantities");
}
void CombatHUDUI::GenerateWarningPopUpNoCitizens() {
  NotBuilt("CombatHUDUI::GenerateWarningPopUpNoCitizens");
}
void CombatHUDUI::GenerateWarningPopUpInsufficientResources() {
  NotBuilt("CombatHUDUI::GenerateWarningPopUpInsufficientResources");
}
bool CombatHUDUI::PlayerRequestedAnArmyPlacement(const FixedVector3& /*a_townPos*/) {
  NotBuilt("CombatHUDUI::PlayerRequestedAnArmyPlacement");
}
bool CombatHUDUI::CanDeductEnergy(int32_t /*a_cost*/) const {
  NotBuilt("CombatHUDUI::CanDeductEnergy");
}
void CombatHUDUI::SetRemainingDeployEnergy(FixedValue /*a_energy*/, bool /*a_energyChange*/, bool /*a_startingCombat*/,
                                           BuildingInstance* /*a_source*/) {
  NotBuilt("CombatHUDUI::SetRemainingDeployEnergy");
}
void CombatHUDUI::SetEnergyCostPreview(int32_t /*a_cost*/) {
  NotBuilt("CombatHUDUI::SetEnergyCostPreview");
}
void CombatHUDUI::InitEnergyBar() {
  NotBuilt("CombatHUDUI::InitEnergyBar");
}
void CombatHUDUI::ObtainStar(BuildingInstance& /*a_building*/) {
  NotBuilt("CombatHUDUI::ObtainStar");
}
void CombatHUDUI::ShowStarText(int32_t /*a_index*/) {
  NotBuilt("CombatHUDUI::ShowStarText");
}
void CombatHUDUI::SetStars(int32_t /*a_stars*/) {
  NotBuilt("CombatHUDUI::SetStars");
}
void CombatHUDUI::ObtainTime(BuildingInstance& /*a_building*/, int32_t /*a_seconds*/, int32_t /*a_ticks*/) {
  NotBuilt("CombatHUDUI::ObtainTime");
}
void CombatHUDUI::ShowUsePowerPrompt(bool /*a_show*/) {
  NotBuilt("CombatHUDUI::ShowUsePowerPrompt");
}
void CombatHUDUI::ShowClickAllBlocker() {
  NotBuilt("CombatHUDUI::ShowClickAllBlocker");
}
void CombatHUDUI::HandleCombatJustFinished(bool /*a_started*/) {
  NotBuilt("CombatHUDUI::HandleCombatJustFinished");
}
void CombatHUDUI::PlayGooBarReveal() {
  NotBuilt("CombatHUDUI::PlayGooBarReveal");
}
void CombatHUDUI::PlayArmyReveal() {
  NotBuilt("CombatHUDUI::PlayArmyReveal");
}
void CombatHUDUI::UpdateUnitCount(int32_t /*a_count*/) {
  NotBuilt("CombatHUDUI::UpdateUnitCount");
}
void CombatHUDUI::SetTimer(bool /*a_startTimer*/) {
  NotBuilt("CombatHUDUI::SetTimer");
}
void CombatHUDUI::SetHUDCombatTimerInSeconds(int32_t /*a_seconds*/, bool /*a_startTimer*/) {
  NotBuilt("CombatHUDUI::SetHUDCombatTimerInSeconds");
}
void CombatHUDUI::TerminateHUDCombatTimer() {
  NotBuilt("CombatHUDUI::TerminateHUDCombatTimer");
}
void CombatHUDUI::ForceCompleteTimer() {
  NotBuilt("CombatHUDUI::ForceCompleteTimer");
}
void CombatHUDUI::StartFlashing() {
  NotBuilt("CombatHUDUI::StartFlashing");
}
void CombatHUDUI::StopFlashing() {
  NotBuilt("CombatHUDUI::StopFlashing");
}
void CombatHUDUI::TurnOffTimer() {
  NotBuilt("CombatHUDUI::TurnOffTimer");
}
void CombatHUDUI::TurnOnTimer() {
  NotBuilt("CombatHUDUI::TurnOnTimer");
}
void CombatHUDUI::SetInfiniteTime() {
  NotBuilt("CombatHUDUI::SetInfiniteTime");
}
void CombatHUDUI::ConcedeCombat(bool /*a_showConcedeConfirm*/) {
  NotBuilt("CombatHUDUI::ConcedeCombat");
}
void CombatHUDUI::Conceded() {
  NotBuilt("CombatHUDUI::Conceded");
}
void CombatHUDUI::ConcedeDialogClosed() {
  NotBuilt("CombatHUDUI::ConcedeDialogClosed");
}
void CombatHUDUI::CloseUI(bool /*a_force*/) {
  NotBuilt("CombatHUDUI::CloseUI");
}
void CombatHUDUI::HideBuildingPanels() {
  NotBuilt("CombatHUDUI::HideBuildingPanels");
}
void CombatHUDUI::HandleCombatEnding() {
  NotBuilt("CombatHUDUI::HandleCombatEnding");
}
void CombatHUDUI::OnCombatComplete(const CombatCompletionState& /*a_state*/) {
  NotBuilt("CombatHUDUI::OnCombatComplete");
}
void CombatHUDUI::SetReplayControlVisibility(bool /*a_visible*/) {
  NotBuilt("CombatHUDUI::SetReplayControlVisibility");
}
void CombatHUDUI::ResetAnimators() {
  NotBuilt("CombatHUDUI::ResetAnimators");
}
void CombatHUDUI::SkipBtnActive(bool /*a_active*/) {
  NotBuilt("CombatHUDUI::SkipBtnActive");
}
void CombatHUDUI::GenerateWarningNeedMoreNonRadiatedTroops() {
  NotBuilt("CombatHUDUI::GenerateWarningNeedMoreNonRadiatedTroops");
}
void CombatHUDUI::HideTooManyRadiatedPrompt() {
  NotBuilt("CombatHUDUI::HideTooManyRadiatedPrompt");
}
void CombatHUDUI::RegisterScoutingModeListeners() {
  NotBuilt("CombatHUDUI::RegisterScoutingModeListeners");
}
void CombatHUDUI::UnRegisterScoutingModeListeners() {
  NotBuilt("CombatHUDUI::UnRegisterScoutingModeListeners");
}
void CombatHUDUI::OnSingleUnitExhaustionClearSuccess(int32_t /*a_unitTemplateID*/) {
  NotBuilt("CombatHUDUI::OnSingleUnitExhaustionClearSuccess");
}
void CombatHUDUI::OnGroupExhaustionClearSuccess(const std::vector<int32_t>& /*a_unitTemplateIDs*/) {
  NotBuilt("CombatHUDUI::OnGroupExhaustionClearSuccess");
}
void CombatHUDUI::OnGroupExhaustionClearFailure(const std::vector<int32_t>& /*a_unitTemplateIDs*/) {
  NotBuilt("CombatHUDUI::OnGroupExhaustionClearFailure");
}
void CombatHUDUI::OnAllExhaustionCleared() {
  NotBuilt("CombatHUDUI::OnAllExhaustionCleared");
}
void CombatHUDUI::UpdateCleanseAchievement() {
  NotBuilt("CombatHUDUI::UpdateCleanseAchievement");
}
int32_t CombatHUDUI::GetFirstExhaustionIndex() const {
  NotBuilt("CombatHUDUI::GetFirstExhaustionIndex");
}
void CombatHUDUI::ArsenalUIClosed(ArsenalUI* /*a_arsenal*/) {
  NotBuilt("CombatHUDUI::ArsenalUIClosed");
}
void CombatHUDUI::CloseArsenalWindow() {
  NotBuilt("CombatHUDUI::CloseArsenalWindow");
}
void CombatHUDUI::RemoveSwapUnitsButton() {
  NotBuilt("CombatHUDUI::RemoveSwapUnitsButton");
}
void CombatHUDUI::SetSwapToggleBtnActive(bool /*a_active*/) {
  NotBuilt("CombatHUDUI::SetSwapToggleBtnActive");
}
void CombatHUDUI::PlaySwapToggleBtnRevealAnim() {
  NotBuilt("CombatHUDUI::PlaySwapToggleBtnRevealAnim");
}
void CombatHUDUI::TurnOffToggleBtnGlow() {
  NotBuilt("CombatHUDUI::TurnOffToggleBtnGlow");
}
void CombatHUDUI::ClickedOnAttackButton() {
  NotBuilt("CombatHUDUI::ClickedOnAttackButton");
}
void CombatHUDUI::Animator_CountdownComplete() {
  NotBuilt("CombatHUDUI::Animator_CountdownComplete");
}
void CombatHUDUI::Animator_StartCombatComplete() {
  NotBuilt("CombatHUDUI::Animator_StartCombatComplete");
}
void CombatHUDUI::Animator_TurnOffOpponentPanel() {
  NotBuilt("CombatHUDUI::Animator_TurnOffOpponentPanel");
}
void CombatHUDUI::TriggerPOISpecificMusic() {
  NotBuilt("CombatHUDUI::TriggerPOISpecificMusic");
}
void CombatHUDUI::ClickedOnCloseAllBlocker() {
  NotBuilt("CombatHUDUI::ClickedOnCloseAllBlocker");
}
void CombatHUDUI::ClickedOnConcedeCombatButton() {
  NotBuilt("CombatHUDUI::ClickedOnConcedeCombatButton");
}
void CombatHUDUI::ClickedOnSkipButton() {
  NotBuilt("CombatHUDUI::ClickedOnSkipButton");
}
void CombatHUDUI::PlayPaused() {
  NotBuilt("CombatHUDUI::PlayPaused");
}
void CombatHUDUI::PlayNormalSpeed() {
  NotBuilt("CombatHUDUI::PlayNormalSpeed");
}
void CombatHUDUI::PlayX2() {
  NotBuilt("CombatHUDUI::PlayX2");
}
void CombatHUDUI::PlayX4() {
  NotBuilt("CombatHUDUI::PlayX4");
}
void CombatHUDUI::CleanseAllEquippedUnitsClicked() {
  NotBuilt("CombatHUDUI::CleanseAllEquippedUnitsClicked");
}
void CombatHUDUI::EmitCantAffordCleansePrompt() {
  NotBuilt("CombatHUDUI::EmitCantAffordCleansePrompt");
}
void CombatHUDUI::ClickedOnSwapButton() {
  NotBuilt("CombatHUDUI::ClickedOnSwapButton");
}
void CombatHUDUI::OnCreated() {
  NotBuilt("CombatHUDUI::OnCreated");
}
void CombatHUDUI::OnEnabled() {
  NotBuilt("CombatHUDUI::OnEnabled");
}
void CombatHUDUI::OnDisabled() {
  NotBuilt("CombatHUDUI::OnDisabled");
}
void CombatHUDUI::OnFrame() {
  NotBuilt("CombatHUDUI::OnFrame");
}
void CombatHUDUI::OnDestroyed() {
  NotBuilt("CombatHUDUI::OnDestroyed");
}

}  // namespace qorv
