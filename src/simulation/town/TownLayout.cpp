// Deployment zones, reports of defences, editing of the layout, and placement points.
#include <algorithm>

#include "engine/content/Content.h"
#include "net/ClientConfig.h"
#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/combat/deployment/DeploymentZone.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/TownSnapshot.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadBuilder.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/TowerControl.h"

namespace qorv {

// --- Deployment zones ---

void TownInstance::ResetDeploymentZones() {
  DeploymentZonesSuppressed = false;
  DeploymentGrid->Reset(*Data);
}

void TownInstance::AddActiveDeploymentZone(Ref<DeploymentZone> a_zone) {
  DeploymentGrid->AddDeploymentZone(a_zone.Get());
  OnDeploymentZonesUpdated.Raise();
}

void TownInstance::RemoveActiveDeploymentZone(Ref<DeploymentZone> a_zone) {
  DeploymentGrid->RemoveDeploymentZone(a_zone.Get());
  OnDeploymentZonesUpdated.Raise();
}

// --- Reports of defences ---

static bool HasReport(const std::vector<Ref<BattleRecordPvP>>& a_records, int32_t a_id) {
  return std::ranges::any_of(a_records, [&](const Ref<BattleRecordPvP>& a_record) { return a_record->m_id == a_id; });
}

void TownInstance::SetPendingResults(const std::vector<Ref<BattleRecordPvP>>& a_records) {
  for (const Ref<BattleRecordPvP>& record : a_records) {
    if (record->m_hasBeenViewed || HasReport(PendingResults, record->m_id)) continue;
    int32_t kills = 0;
    for (const int32_t killed : record->m_citizensKilled) kills += killed;
    if (kills < 1) continue;
    const auto killed = New<MissionDefenseFragData>();
    killed->Amount = kills;
    TellMissions({killed}, ToldTo::Missions);
  }
  std::erase_if(PendingResults, [&](const auto& a_record) { return !HasReport(a_records, a_record->m_id); });
  const std::string version = ClientConfig::AppVersion();
  bool isNew = false;
  for (size_t i = a_records.size(); i-- > 0;) {
    const Ref<BattleRecordPvP>& record = a_records[i];
    if (HasReport(PendingResults, record->m_id)) continue;
    PendingResults.push_back(record);
    if (record->m_clientVersion != version) record->m_replayData = nullptr;
    isNew = true;
  }
  if (isNew) ScreensPort::Get().UpdateDirectMessages();
}

bool TownInstance::HasUnviewedBattleRecord() const {
  return std::ranges::any_of(PendingResults, [](const auto& a_record) { return !a_record->m_hasBeenViewed; });
}

// --- Editing the layout ---

void TownInstance::TakeTownSnapshot() {
  m_snapshot = std::make_unique<TownSnapshot>(*Game->CurrentTown);
  HasRemovedAll = false;
  m_constructPts = m_towerPts = 0;
  for (const BuildingTemplate* building : m_snapshot->PaidBuildings()) AddPointsForBuilding(*building, 1);
}

bool TownInstance::IsIncomplete(const std::unordered_set<int32_t>& a_held) const {
  if (!m_snapshot) return false;
  size_t count = 0;
  bool hasTower = false;
  for (const Ref<BuildingTileOccupant>& building : Data->Grid->GetBuildings(true)) {
    if (a_held.contains(building->BuildingData()->m_buildingId)) continue;
    ++count;
    hasTower = hasTower || building->Template()->IsDefenseBuilding();
  }
  return (m_snapshot->HasTower() && !hasTower) || (HasRemovedAll && count < m_snapshot->BuildingCount());
}

void TownInstance::ResetTown() {
  if (!m_snapshot) return;
  ScreensPort::Get().CancelBuildingMove();
  m_snapshot->Restore(*Game->CurrentTown, *Game->PlayerTown);
  TakeTownSnapshot();
  RoadBuilder(*Game->PlayerTown).Build();
}

void TownInstance::ClearTownSnapShot() {
  m_snapshot = nullptr;
  Data->Grid->RebuildNavTree(*Data);  // so that citizens use the new roads
  Content::UnloadUnused();
}

bool TownInstance::CanAffordPlacementCost(PlacementType a_type, int32_t a_cost,
                                          const TownDataTemplate& a_townData) const {
  if (a_cost <= 0) return true;
  if (a_type == PlacementType::Tower) return a_townData.m_totalTowerPts >= a_cost + m_towerPts;
  if (a_type == PlacementType::Construction) return a_townData.m_totalConstructionPts >= a_cost + m_constructPts;
  return true;
}

bool TownInstance::CanAffordBuildingPlacementCost(const BuildingTemplate& a_template) const {
  const TownDataTemplate* level = TownDataManager::Get().FindTownData(TownLevel());
  return level && CanAffordBuildingPlacementCost(a_template, *level);
}

bool TownInstance::CanAffordBuildingPlacementCost(const BuildingTemplate& a_template,
                                                  const TownDataTemplate& a_townData) const {
  const PlacementType own = a_template.m_placementType, linked = a_template.LinkedBuildingPlacementType();
  const int32_t cost = a_template.PlacementCost(), linkedCost = a_template.LinkedBuildingPlacementCost();
  if (own == linked) return CanAffordPlacementCost(own, cost + linkedCost, a_townData);
  return CanAffordPlacementCost(own, cost, a_townData) && CanAffordPlacementCost(linked, linkedCost, a_townData);
}

// --- Functions for the screens ---

void TownInstance::PlayScoutingEffects() {
  for (const int32_t id : *Data->m_towerSlots) {
    if (id < 1) continue;
    for (const Ref<BuildingTileOccupant>& copy : Data->Grid->FindTowerCopies(id)) {
      BuildingInstance* instance = copy->BuildingInstance();
      if (instance && instance->TowerControl) instance->TowerControl->OnEnterScoutingMode();
    }
  }
}

void TownInstance::CleanupRubbleMeshes() {
  for (const Ref<BuildingInstance>& building : GetBuildingTargets(true)) building->View().RemoveRubble();
}

void TownInstance::PlayMusic() {
  if (!Data->BackgroundMusic.empty()) ScreensPort::Get().PlayMusic(Data->BackgroundMusic);
}

void TownInstance::HideTownNotifications() {
  for (const Ref<CitizenInstance>& citizen : m_activeCitizens) citizen->HideQuestPrompt();
}

void TownInstance::RefreshTownNotifications() {
  if (ScreensPort::Get().FinalInitialTutorialComplete()) RefreshQuestIcons(false);
}

void TownInstance::TriggerUpdateEvent() {
  ScreensPort::Get().ShowBalances();
}

bool TownInstance::SafeSlotIsOpen() const {
  const PlayerData* player = PlayerData::Current();
  return !player || !player->Info->Locksmith || !player->Info->Locksmith->IsFull();
}

}  // namespace qorv
