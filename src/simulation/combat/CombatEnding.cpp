// CombatManager: ends a fight and resets the town and the game speed.
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/combat/deployment/DeploymentZoneContainer.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/recording/InputRecord.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitInstancePool.h"
#include "simulation/world/POIData.h"

namespace qorv {

using enum Location::LOCATIONTYPE;

int32_t CombatManager::SecondsLeft() const {
  const float seconds = static_cast<float>(m_location.InitialCombatTime) + static_cast<float>(m_combatTime) / -30.0f;
  return std::max(0, FixedValue::Truncate(seconds));
}

void CombatManager::EndCombat(bool a_bailedOutOfCombat) {
  Game->Logic->FrameRateMultiplier = 1;
  IsRetrying = false;  // may still be set from an earlier fight that was left while scouting
  m_wasConceded = a_bailedOutOfCombat;
  m_conclusion.reset();
  const int32_t timeRemaining = SecondsLeft();
  const bool attackerWon = IsVictory();
  const auto& buildings = Game->CurrentTown->Buildings();
  m_postCombatTowersAlive =
      static_cast<int32_t>(std::ranges::count_if(buildings, [](const Ref<BuildingInstance>& a_building) {
        return a_building->HP > 0 && a_building->TowerControl;
      }));
  OnStartCombatComplete.Raise();
  SetStage(Stage::PostCombat);
  if (a_bailedOutOfCombat) {
    Runnable::Run(SharedEndOfCombatSequence(this, timeRemaining, LastPOIData(), Game->CurrentTown),
                  "SharedEndOfCombatSequence");
  } else {
    Runnable::Run(EndOfCombatSequence(this, attackerWon, timeRemaining), "EndOfCombatSequence");
  }
}

bool CombatManager::IsEndInterrupted() const {
  return CurrentStage == Stage::PostCombat && Runnable::TrackedCount("EndOfCombatSequence") == 0 &&
         Runnable::TrackedCount("SharedEndOfCombatSequence") == 0;
}

void CombatManager::ShutdownCombat(bool a_bCompleteShutdown) {
  m_combatStatusEffects->ClearStatusEffects();
  m_combatEffects->DestroyEffects();
  Game->Logic->RemoveProcess(m_combatEffects);
  Game->Logic->RemoveProcess(this);
  m_powers->ClearPowers();
  Game->Logic->RemoveProcess(m_powers);

  Game->Input->Record(New<EndOfBattleRecord>(Game));
  if (Game->Input->IsRecording()) {
    Game->Input->StopRecording();
  } else {
    Game->Input->EndPlayback();
  }
  if (a_bCompleteShutdown) SetStage(Stage::OutOfCombat);
  ClearCombatState();
}

void CombatManager::ClearCombatState() {
  OnCombatStarted.Raise(false);
  if (m_deploymentZones) m_deploymentZones->ClearActivatableZones();
  Game->CurrentTown->ResetDeploymentZones();
  RemoveTempBuildings();
  ClearCombatEvents();
  for (const Ref<BuildingTileOccupant>& building : Game->CurrentTown->Data->Grid->GetBuildings(false)) {
    building->BuildingInstance()->ExitCombatMode();
  }
  Game->CurrentTown->DeploymentGrid->UnregisterCombatListeners(*this);
  RestoreBuildings();
  CombatHudPort::Get().CombatConcluded();
  if (Game->Player) Game->Player->ResumeEventSyncRequests();
}

// Repairs the buildings of the player's own town. In another player's town, destroyed buildings stay passable.
void CombatManager::RestoreBuildings() {
  GridData& grid = *Game->CurrentTown->Data->Grid;
  // PlayBattleRecording plays a recording without a town in the displayed town.
  const bool isReplayAtHome =
      m_location.Type == REPLAY && Game->PlayerTown && Game->CurrentTown->Data == Game->PlayerTown->Data;
  const bool isOwnTown = m_location.Type == OWNTOWN || isReplayAtHome;
  if (isOwnTown) {
    Runnable::Cancel("DestroyBuildingsAsyncCR");  // keeps the buildings that have not collapsed yet
    TownViewPort::Get().HideDeploymentZones(true);
  }
  for (const Ref<BuildingTileOccupant>& occupant : grid.GetBuildings(true)) {
    BuildingInstance& building = *occupant->BuildingInstance();
    if (building.IsDestroyed() && m_location.Type != PVPTOWNS) grid.AddPathNodeOccupant(*occupant, false);
    building.ExitCombatMode();
    if (isOwnTown) {
      building.HP = building.MaxHP();
      building.View().RefreshAppearance(true);
    }
    building.ShowHealthBar(false);
  }
  if (isOwnTown || m_location.IsPointOfInterest()) grid.RebuildPathData();
}

void CombatManager::RemoveTempBuildings() {
  while (!m_tempBuildings.empty()) {
    const Ref<BuildingInstance> building = std::move(m_tempBuildings.back());
    m_tempBuildings.pop_back();
    building->ExitCombatMode();  // needed here: once removed, it is no longer in the town's list of buildings
    if (building->Tile) Game->CurrentTown->RemoveBuilding(*building, false, false);
  }
  Game->CurrentTown->Data->ClearSpawnedTowerData();
}

void CombatManager::ClearCombatEvents() {
  Game->CurrentTown->CleanUpAttackerSetListeners();
  for (CombatEvent* event : {&OnInstanceActivate, &OnInstanceAttack, &OnUnitDeath, &OnBuildingDestroyed,
                             &OnInstanceSpawned, &OnCombatPowerUsed}) {
    event->Clear();
  }
  OnBuildingAdded.Clear();
}

void CombatManager::FinalCombatCleanup() {
  Game->Logic->FrameRateMultiplier = 1;
  Game->CurrentTown->CleanUpAttackerSetListeners();  // needed if the fight never began
  SkipCurrentCinematic();
  TownViewPort::Get().SetTileGridActive(false, false);
  GridData& grid = *Game->CurrentTown->Data->Grid;
  for (const Ref<BuildingTileOccupant>& building : grid.GetBuildings(true)) {
    building->BuildingInstance()->ExitCombatMode();
  }
  Game->Logic->RemoveProcess(m_combatEffects);
  Game->CurrentTown->RemoveAllUnits();
  UnitInstancePool::ResetAndClearPool();
  grid.RebuildPathData();
}

// The units react one after the other, spread evenly over PostCombatCelebrateDelay. Units that have just died are still
// in the list, and keep their place in the order.
void CombatManager::HandlePostCombatUnitSequence(const std::vector<Ref<UnitInstance>>& a_units, bool a_winner) {
  const float delay = TownViewPort::Get().PostCombatCelebrateDelay();
  for (size_t i = 0; i < a_units.size(); ++i) {
    if (!a_units[i]->IsAlive()) continue;
    a_units[i]->HandleEndOfCombat(a_winner, delay * static_cast<float>(i + 1) / static_cast<float>(a_units.size()));
    a_units[i]->ShowHealthBar(false);
  }
}

void CombatManager::SetPVPCombatMessage(int32_t a_id, const std::string& a_message) {
  m_waitingForPVPMessage = false;
  if (!DefendingPlayer || !DefendingPlayer->m_player) return;
  const std::string battle = m_battleGUID ? m_battleGUID->ID() : "";
  if (a_id > 0) {
    ScreensPort::Get().SendPVPMessage(a_id, DefendingPlayer->m_id, battle);
  } else {
    ScreensPort::Get().SendPVPMessage(a_message, DefendingPlayer->m_id, battle);
  }
}

}  // namespace qorv
