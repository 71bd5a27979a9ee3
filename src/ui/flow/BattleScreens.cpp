#include "ui/flow/BattleScreens.h"

#include "client/combat/CombatPreloader.h"
#include "client/combat/TargetIndicatorManager.h"
#include "client/input/InputManager.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/TownArmyList.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/FightSummary.h"
#include "ui/flow/PowerButtons.h"
#include "ui/flow/ScoutingPhase.h"
#include "ui/ranks/PVPMessageUI.h"

namespace qorv {

BattleScreens& BattleScreens::Instance() {
  static BattleScreens& screens = *new BattleScreens();
  return screens;
}

// --- Scouting ---

void BattleScreens::ShowHud(bool a_isReplay) {
  if (FightScreens* fight = Screens::Fight()) fight->ShowTheCombatHUD(a_isReplay);
}
void BattleScreens::SetVisible(bool a_isVisible) {
  if (FightScreens* fight = Screens::Fight()) fight->SetCombatHUDVisible(a_isVisible);
}
void BattleScreens::InitEnergyBar() {
  if (FightScreens* fight = Screens::Fight()) fight->InitEnergyBar();
}
void BattleScreens::SetupScoutingPhase(const Location& a_location) {
  if (ScoutingPhase* scouting = Screens::Scouting()) scouting->SetupScoutingPhase(a_location);
}
void BattleScreens::Preload(TownArmyList& a_army, int32_t a_totalCombatTime, int32_t a_totalGoo) {
  const FightScreens* fight = Screens::Fight();
  CombatPreloader::Instance().PreloadCombatObjects(a_army, InputManager::Instance(),
                                                   fight ? fight->CombatHUD() : nullptr, a_totalCombatTime, a_totalGoo);
}

// --- During the fight ---

std::optional<std::vector<Ref<CitizenData>>> BattleScreens::BattleSquad() const {
  const FightScreens* fight = Screens::Fight();
  const BattleSquadPanel* panel = fight ? fight->ArmyBar() : nullptr;
  if (!panel) return std::nullopt;
  std::vector<Ref<CitizenData>> squad;
  for (const Ref<BattleSquadEntry>& entry : panel->Entries()) {
    if (entry && entry->GetCitizenData()) squad.push_back(entry->GetCitizenData());
  }
  return squad;
}
bool BattleScreens::EnergyAlwaysFull() const {
  return CombatHUDUI::CSREnergyAlwaysFull;
}
void BattleScreens::RegisterCombatEvents() {
  if (FightScreens* fight = Screens::Fight()) fight->RegisterCombatEvents();
}
void BattleScreens::ShowReplayControls(bool a_show) {
  if (FightScreens* fight = Screens::Fight()) fight->SetReplayControlVisibility(a_show);
}
void BattleScreens::EmitEnergyGain(int32_t a_gain, const FixedVector3& a_position) {
  if (FightScreens* fight = Screens::Fight()) fight->EmitEnergyGain(a_gain, a_position.ToVector());
}
void BattleScreens::UpdateEnergyDeployment(FixedValue a_amount, bool a_changed, BuildingInstance* a_source) {
  if (FightScreens* fight = Screens::Fight()) fight->UpdateEnergyDeployment(a_amount, a_changed, a_source);
}
void BattleScreens::ObtainStar(BuildingInstance& a_building) {
  if (FightScreens* fight = Screens::Fight()) fight->ObtainStar(a_building);
}
void BattleScreens::ObtainTime(BuildingInstance& a_building, int32_t a_seconds, int32_t a_ticks) {
  if (FightScreens* fight = Screens::Fight()) fight->ObtainTime(a_building, a_seconds, a_ticks);
}
void BattleScreens::NewUnitPlaced(CitizenInstance& a_unit) {
  if (TargetIndicatorManager* indicators = TargetIndicatorManager::Instance()) indicators->NewUnitPlaced(a_unit);
}
void BattleScreens::CombatConcluded() {
  if (TargetIndicatorManager* indicators = TargetIndicatorManager::Instance()) indicators->HandleCombatConcluded();
}

// --- After the fight ---

void BattleScreens::HandleCombatEnding() {
  if (FightScreens* fight = Screens::Fight()) fight->HandleCombatEnding();
}
void BattleScreens::DeactivatePowerButtons() {
  if (PowerButtons* powers = Screens::Powers()) powers->DeactivatePowerButtons();
}
void BattleScreens::OnPvPScoutingConceded() {
  if (ScoutingPhase* scouting = Screens::Scouting()) scouting->OnPvPScoutingConceded();
}
void BattleScreens::SetPvPResults(BattleResultPvP& a_result) {
  if (FightScreens* fight = Screens::Fight()) fight->SetPvPResults(a_result);
}
bool BattleScreens::OpenPvPMessage(bool a_victory, const std::string& a_townName) {
  auto* screen = UIManager::Get().OpenUI<PVPMessageUI>(GameSettings::Screens().PvpMessageUITID());
  if (!screen) return false;
  screen->Init(a_victory, a_townName);
  return true;
}
std::shared_ptr<void> BattleScreens::ShowSpinner() {
  return LoadingPopupUI::ShowWhileHeld();
}
void BattleScreens::CleanUp() {
  if (FightScreens* fight = Screens::Fight()) fight->CleanupCombatHUD();
}
void BattleScreens::DisplayCombatResults(const CombatCompletionState& a_state) {
  if (FightSummary* summary = Screens::Summary()) summary->DisplayCombatResults(a_state);
}
bool BattleScreens::IsSummaryActive() const {
  const FightSummary* summary = Screens::Summary();
  return summary && summary->IsSummaryActive();
}
void BattleScreens::WaitForCombatSummaryPanelFade(std::function<void()> a_callback) {
  if (FightSummary* summary = Screens::Summary()) summary->WaitForCombatSummaryPanelFade(std::move(a_callback));
}
void BattleScreens::RestartTestDefenses() {
  if (FightSummary* summary = Screens::Summary()) summary->RestartTestDefenses();
}
void BattleScreens::ReturnHomeAfterReplay() {
  if (FightSummary* summary = Screens::Summary()) summary->ReturnHomeAfterReplay();
}

}  // namespace qorv
