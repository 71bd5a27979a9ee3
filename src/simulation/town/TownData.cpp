#include "simulation/town/TownData.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/combat/deployment/DeploymentZoneContainer.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/effects/summons/SpawnResults.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/PlayerTownBuildingData.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/UnitManager.h"
#include "simulation/world/POIObject.h"

namespace qorv {

QORV_DESCRIBE(TownData) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("Grid", &Self::Grid).InJson();
  type.Add("Version", &Self::Version).InJson();
  type.Add("m_towerSlots", &Self::m_towerSlots).InJson();
  type.Add("TownName", &Self::TownName).InJson();
  type.Add("m_XP", &Self::XP).InJson();
  type.Add("AllCitizens", &Self::AllCitizens).InJson();
  type.Add("AllDefenseTowers", &Self::AllDefenseTowers).InJson();
  type.Add("BuildingLibrary", &Self::BuildingLibrary).InJson();
  type.Add("Rows", &Self::m_rows).InJson();
  type.Add("Columns", &Self::m_columns).InJson();
  type.Add("Environment", &Self::Environment).InJson();
  type.Add("DefenseSlotCount", &Self::DefenseSlotCount).InJson();
  type.Add("GuardSlotCount", &Self::GuardSlotCount).InJson();
  type.Add("MaxTownGates", &Self::MaxTownGates).InJson();
  type.Add("MaxTownWalls", &Self::MaxTownWalls).InJson().With(New<NotInRecord>());
  type.Add("MaxActiveCitizens", &Self::MaxActiveCitizens).InJson();
}

TownData::TownData(int32_t a_rows, int32_t a_columns, bool a_isPOI)
    : XP(New<Experience>()),
      DeploymentZones(New<DeploymentZoneContainer>()),
      m_rows(a_rows),
      m_columns(a_columns),
      m_isPOI(a_isPOI) {}
TownData::~TownData() = default;

TownData::TownData(QSJsonReader& a_reader) : TownData() {
  a_reader.ReadRecord(*this);
}

void TownData::Resize(int32_t a_width, int32_t a_height) {
  m_rows = a_height;
  m_columns = a_width;
  Grid->Resize(*this, a_width, a_height);
}

void TownData::PrepareForRetry() {
  for (const Ref<BuildingTileOccupant>& building : Grid->GetBuildings(true)) {
    if (BuildingInstance* instance = building->BuildingInstance()) instance->Reset();
  }
}

// --- Citizens ---

Ref<CitizenData> TownData::CreateCitizen(int32_t a_citizenTemplateId) {
  return AllCitizens.emplace_back(New<CitizenData>(a_citizenTemplateId, 1));
}

CitizenData* TownData::GetCitizenDataByID(int32_t a_citizenTemplateId) const {
  for (const auto* list : {&m_tempCitizens, &AllCitizens}) {
    for (const Ref<CitizenData>& citizen : *list) {
      if (citizen && citizen->TemplateID() == a_citizenTemplateId) return citizen.Get();
    }
  }
  return nullptr;
}

void TownData::AddTemporaryCitizen(int32_t a_citizenID, int32_t a_citizenLevel, bool a_forceLevel) {
  if (GetCitizenDataByID(a_citizenID) && !a_forceLevel) return;
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(a_citizenID);
  const int32_t level = std::clamp(a_citizenLevel, 1, std::max(1, static_cast<int32_t>(unit->LevelData.size())));
  m_tempCitizens.push_back(New<CitizenData>(a_citizenID, level));
}

// --- Buildings and towers ---

PlayerTownBuildingData* TownData::GetPlayerTownBuildingData(int32_t a_buildingTemplateID) const {
  const auto found = std::ranges::find(BuildingLibrary, a_buildingTemplateID,
                                       [](const auto& a_entry) { return a_entry->BuildingTempalteID(); });
  return found == BuildingLibrary.end() ? nullptr : found->Get();
}

PlayerTownBuildingData& TownData::GetOrCreatePlayerTownBuildingData(int32_t a_buildingTemplateID) {
  if (PlayerTownBuildingData* found = GetPlayerTownBuildingData(a_buildingTemplateID)) return *found;
  return *BuildingLibrary.emplace_back(New<PlayerTownBuildingData>(a_buildingTemplateID));
}

DefenseTowerUnitData* TownData::GetTowerDataByID(int32_t a_towerId) const {
  const auto found =
      std::ranges::find(AllDefenseTowers, a_towerId, [](const auto& a_tower) { return a_tower->TowerDataTemplateID; });
  return found == AllDefenseTowers.end() ? nullptr : found->Get();
}

DefenseTowerUnitData& TownData::GetSpawnedTowerDataForResult(ResSpawnBuilding& a_result) {
  for (const auto& [result, tower] : m_spawedBuildings) {
    if (result.Get() == &a_result) return *tower;
  }
  const auto tower = New<DefenseTowerUnitData>(a_result.BuildingID);
  tower->Level = a_result.BuildingLevel;
  m_spawedBuildings.emplace_back(&a_result, tower);
  return *tower;
}

std::vector<Ref<DefenseTowerUnitData>> TownData::GetActiveTowers() {
  std::vector<Ref<DefenseTowerUnitData>> result;
  for (const Ref<BuildingTileOccupant>& building : Grid->GetBuildings(false)) {
    const auto* data = As<BuildingDataDefenseTower>(building->BuildingData());
    if (!data) continue;
    Ref<DefenseTowerUnitData> tower = GetTowerDataByID(data->m_templateId);
    if (!tower) {
      tower = AllDefenseTowers.emplace_back(New<DefenseTowerUnitData>(data->m_templateId));
      tower->Level = data->GetLevel();
    }
    result.push_back(std::move(tower));
  }
  return result;
}

DeploymentZoneContainer* TownData::GetPlayerDeploymentZones() {
  const PlayerDeploymentZoneTemplate* zones = TownDataManager::Get().GetPlayerDeploymentZoneTemplate();
  return zones ? zones->m_zoneContainer.Get() : nullptr;
}

}  // namespace qorv
