#include "console/commands/CombatCommands.h"

#include <algorithm>

#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "console/CSR.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/text/Numbers.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitInstancePool.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/QorvUICentralizer.h"

namespace qorv {

QORV_DESCRIBE(CombatCommands) {
  Command(type, "SimulateSuspend", &Self::SimulateSuspend,
          "SimulateSuspend <seconds> - pretends to resume the game after the device was suspended for a time")
      .Parameter("a_timeSeconds");
  Command(type, "DestroyAllBuildingsAndWin", &Self::DestroyAllBuildingsAndWin);
  Command(type, "RefreshPowerCooldowns", &Self::RefreshPowerCooldowns);
  Command(type, "StunUnits", &Self::StunUnits, "StunUnits <seconds>").Parameter("a_time", 5);
  Command(type, "StunTowers", &Self::StunTowers, "StunTowers <seconds>").Parameter("a_time", 5);
  Command(type, "StunAll", &Self::StunAll, "StunAll <seconds> (Stun units and towers)").Parameter("a_time", 5);
  Command(type, "BuildingDamageFactor", &Self::BuildingDamageFactor, "BuildingDamageFactor <factor>")
      .Parameter("a_factor", 1.0f);
  Command(type, "EnergyAlwaysFull", &Self::EnergyAlwaysFull, "EnergyAlwaysFull <alwaysFull>").Parameter("a_full");
  Command(type, "ToggleGrid", &Self::ToggleGrid);
  Command(type, "ToggleShowPathNodes", &Self::ToggleShowPathNodes);
  Command(type, "ForceEndCombat", &Self::ForceEndCombat, "ForceEndCombat <StarsEarned>").Parameter("a_starsEarned");
  Command(type, "UnitInstancePoolStats", &Self::UnitInstancePoolStats);
  Command(type, "ToggleDebugUnitPathFindingOnSpawn", &Self::ToggleDebugUnitPathFindingOnSpawn);
  Command(type, "ToggleDebugUnitLogicDriverOnSpawn", &Self::ToggleDebugUnitLogicDriverOnSpawn);
  Command(type, "ToggleCombatTimerPaused", &Self::ToggleCombatTimerPaused);
  Command(type, "ToggleDisplayGridCoords", &Self::ToggleDisplayGridCoords);
  Command(type, "ToggleCombatDamage", &Self::ToggleCombatDamage);
  Command(type, "ToggleCombatFloatingText", &Self::ToggleCombatFloatingText);
  Command(type, "ToggleAllDefenseTowersPaused", &Self::ToggleAllDefenseTowersPaused);
  Command(type, "TogglePOIUnits", &Self::TogglePOIUnits);
  Command(type, "TogglePOICinematics", &Self::TogglePOICinematics);
  Command(type, "ToggleDisplayUnitCounts", &Self::ToggleDisplayUnitCounts);
}

// --- Running fight ---

// Marks the recording of the current fight as modified. After a fight, its recording is kept and must not be changed.
static void MarkFight() {
  const GameInstance* game = Current::Game();
  BattleRecording* recording = game ? game->Input->Recording() : nullptr;
  if (recording && game->Combat->InCombat()) recording->m_adj = true;
}

void CombatCommands::SimulateSuspend(int32_t a_timeSeconds) {
  ConsoleGame::Game().Logic->SimulatePauseTime(a_timeSeconds);
}

void CombatCommands::DestroyAllBuildingsAndWin() {
  if (!ConsoleGame::Combat().InCombat()) {
    return CSR::Error("You can only call DestroyBuildingsAndWin in combat.");
  }
  MarkFight();
  for (const Ref<BuildingInstance>& building : ConsoleGame::CurrentTown().GetBuildingTargets(false)) {
    building->ApplyDamage(nullptr, building->MaxHP(), nullptr, false);
  }
}

void CombatCommands::RefreshPowerCooldowns() {
  MarkFight();
  ConsoleGame::Combat().Powers().ResetCooldowns();
}

static void Stun(TargetableInstance& a_target, int32_t a_seconds) {
  constexpr int32_t c_longest = 3600;  // seconds; longer than any fight
  a_target.StatusEffects()->Add(
      New<Stunned>(&a_target, std::clamp(a_seconds, 0, c_longest) * GameLogicProcessManager::c_ticksPerSecond));
}
void CombatCommands::StunUnits(int32_t a_time) {
  MarkFight();
  const TownInstance::Units defenders = ConsoleGame::CurrentTown().Defenders();
  for (const Ref<UnitInstance>& unit : defenders) Stun(*unit, a_time);
}
void CombatCommands::StunTowers(int32_t a_time) {
  MarkFight();
  for (const Ref<BuildingTileOccupant>& occupant : ConsoleGame::CurrentTown().Data->Grid->GetBuildings(false)) {
    if (As<BuildingDataDefenseTower>(occupant->BuildingData())) Stun(*Ref(occupant->BuildingInstance()), a_time);
  }
}
void CombatCommands::StunAll(int32_t a_time) {
  StunUnits(a_time);
  StunTowers(a_time);
}

void CombatCommands::BuildingDamageFactor(float a_factor) {
  BuildingInstance::DebugDamageFactor = a_factor;
  Ref(ConsoleGame::Game().Input->Recording())->m_adj = true;
}

void CombatCommands::EnergyAlwaysFull(bool a_full) {
  MarkFight();
  CombatHUDUI::CSREnergyAlwaysFull = a_full;
}

void CombatCommands::ForceEndCombat(int32_t a_starsEarned) {
  CombatManager& combat = ConsoleGame::Combat();
  if (!combat.IsInSupplyRun()) return;
  MarkFight();
  combat.StarsAwarded = std::clamp(a_starsEarned, 0, combat.MaxStars);  // the server would reject other values
  combat.EndCombat(false);
}

void CombatCommands::UnitInstancePoolStats() {
  CSR::Status(" NewUnitCount: " + qorv::ToText(UnitInstancePool::NewUnitCount()));
  CSR::Status(" UsedUnitCount: " + qorv::ToText(UnitInstancePool::UsedUnitCount()));
  CSR::Status(" NewCitizenCount: " + qorv::ToText(UnitInstancePool::NewCitizenCount()));
  CSR::Status(" UsedCitizenCount: " + qorv::ToText(UnitInstancePool::UsedCitizenCount()));
}

// --- Switches ---

static void Flip(bool& a_switch) {
  a_switch = !a_switch;
}

void CombatCommands::ToggleGrid() {
  const Ref<TownRenderer> renderer = Ref(TownClientManager::Instance())->Renderer();
  renderer->IsGridVisible() ? renderer->HideBuildingPlacementGrid() : renderer->ShowBuildingPlacementGrid(true);
}
void CombatCommands::ToggleShowPathNodes() {
  Flip(Ref(TownClientManager::Instance())->ShowPathNodes);
}
void CombatCommands::ToggleDisplayGridCoords() {
  Flip(Ref(TownClientManager::Instance())->DisplayGridCoordinates);
}
void CombatCommands::ToggleDebugUnitPathFindingOnSpawn() {
  Flip(UnitInstance::DebugUnitPathFindingOnSpawn);
}
void CombatCommands::ToggleDebugUnitLogicDriverOnSpawn() {
  Flip(UnitInstance::DebugUnitLogicDriverOnSpawn);
}
void CombatCommands::ToggleCombatTimerPaused() {
  MarkFight();
  CombatManager& combat = ConsoleGame::Combat();
  combat.SetUpdateCombatTimer(!combat.UpdateCombatTimer());
}
void CombatCommands::ToggleCombatDamage() {
  Flip(CombatManager::s_damageEnabled);
  MarkFight();
}
void CombatCommands::ToggleCombatFloatingText() {
  Flip(CombatManager::s_floatingTextEnabled);
}
void CombatCommands::TogglePOIUnits() {
  Flip(TownClientManager::s_enablePOIUnits);
}
void CombatCommands::TogglePOICinematics() {
  Flip(CombatManager::s_cinematicsEnabled);
}
void CombatCommands::ToggleDisplayUnitCounts() {
  const Ref<QorvUICentralizer> screens = QorvUICentralizer::Instance();
  screens->SetDisplayUnitCounts(!screens->DisplayUnitCounts());
}

void CombatCommands::ToggleAllDefenseTowersPaused() {
  Flip(TowerControl::s_AllDefenseBuildingsPaused);
  MarkFight();
  const TownInstance& town = ConsoleGame::CurrentTown();
  for (int32_t slot = 0; slot < town.GetTowerSlotCount(); ++slot) {
    const int32_t tower = town.GetDefenseTowerBySlotIndex(slot);
    if (tower < 1) continue;
    for (const Ref<BuildingTileOccupant>& copy : town.Data->Grid->FindTowerCopies(tower)) {
      BuildingInstance& building = *Ref(copy->BuildingInstance());
      if (building.TowerControl) building.TowerControl->SetPaused(TowerControl::s_AllDefenseBuildingsPaused);
      building.StatusEffects()->ToggleEffects();
    }
  }
}

}  // namespace qorv
