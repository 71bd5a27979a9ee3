#include "ui/flow/BattleScreens.h"

#include "client/combat/CombatPreloader.h"
#include "client/combat/TargetIndicatorManager.h"
#include "client/input/InputManager.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/TownArmyList.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/ranks/PVPMessageUI.h"

namespace qorv {

BattleScreens& BattleScreens::Instance() {
  static BattleScreens& screens = *new BattleScreens();
  return screens;
}

// --- Scouting ---

void BattleScreens::ShowHud(bool a_isReplay) {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->ShowTheCombatHUD(a_isReplay);
}
void BattleScreens::SetVisible(bool a_isVisible) {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->SetCombatHUDVisible(a_isVisible);
}
void BattleScreens::InitEnergyBar() {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->InitEnergyBar();
}
void BattleScreens::SetupScoutingPhase(const Location& a_location) {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->SetupScoutingPhase(a_location);
}
void BattleScreens::Preload(TownArmyList& a_army, int32_t a_totalCombatTime, int32_t a_totalGoo) {
  const QorvUICentralizer* flow = Screens::Flow();
  CombatPreloader::Instance().PreloadCombatObjects(a_army, InputManager::Instance(), flow ? flow->CombatHUD() : nullptr,
                                                   a_totalCombatTime, a_totalGoo);
}

// --- The fight ---

std::optional<std::vector<Ref<CitizenData>>> BattleScreens::BattleSquad() const {
  const QorvUICentralizer* flow = Screens::Flow();
  const BattleSquadPanel* panel = flow ? flow->ArmyBar() : nullptr;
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
  if (QorvUICentralizer* flow = Screens::Flow()) flow->RegisterCombatEvents();
}
void BattleScreens::ShowReplayControls(bool a_show) {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->SetReplayControlVisibility(a_show);
}
void BattleScreens::EmitEnergyGain(int32_t a_gain, const FixedVector3& a_position) {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->EmitEnergyGain(a_gain, a_position.ToVector());
}
void BattleScreens::UpdateEnergyDeployment(FixedValue a_amount, bool a_changed, BuildingInstance* a_source) {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->UpdateEnergyDeployment(a_amount, a_changed, a_source);
}
void BattleScreens::ObtainStar(BuildingInstance& a_building) {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->ObtainStar(a_building);
}
void BattleScreens::ObtainTime(BuildingInstance& a_building, int32_t a_seconds, int32_t a_ticks) {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->ObtainTime(a_building, a_seconds, a_ticks);
}
void BattleScreens::NewUnitPlaced(CitizenInstance& a_unit) {
  if (TargetIndicatorManager* indicators = TargetIndicatorManager::Instance()) indicators->NewUnitPlaced(a_unit);
}
void BattleScreens::CombatConcluded() {
  if (TargetIndicatorManager* indicators = TargetIndicatorManager::Instance()) indicators->HandleCombatConcluded();
}

// --- After the fight ---

void BattleScreens::HandleCombatEnding() {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->HandleCombatEnding();
}
void BattleScreens::DeactivatePowerButtons() {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->DeactivatePowerButtons();
}
void BattleScreens::OnPvPScoutingConceded() {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->OnPvPScoutingConceded();
}
void BattleScreens::SetPvPResults(BattleResultPvP& a_result) {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->SetPvPResults(a_result);
}
bool BattleScreens::OpenPvPMessage(bool a_victory, const std::string& a_townName) {
  const QorvUISettings* settings = Screens::Settings();
  if (!settings) return false;
  auto* screen = UIManager::Instance()->OpenUI<PVPMessageUI>(settings->PvpMessageUITID());
  if (!screen) return false;
  screen->Init(a_victory, a_townName);
  if (QorvUICentralizer* flow = Screens::Flow())
    flow->HideCombatHUD();  // its cards and its energy would go on behind it
  return true;
}
void BattleScreens::CleanUp() {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->CleanupCombatHUD();
}
void BattleScreens::DisplayCombatResults(const CombatCompletionState& a_state) {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->DisplayCombatResults(a_state);
}
bool BattleScreens::IsSummaryActive() const {
  const QorvUICentralizer* flow = Screens::Flow();
  return flow && flow->IsSummaryActive();
}
bool BattleScreens::IsSummaryFading() const {
  const QorvUICentralizer* flow = Screens::Flow();
  return flow && flow->IsSummaryFading();
}
void BattleScreens::RestartTestDefenses() {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->RestartTestDefenses();
}
void BattleScreens::ReturnHomeAfterReplay() {
  if (QorvUICentralizer* flow = Screens::Flow()) flow->ReturnHomeAfterReplay();
}

}  // namespace qorv
