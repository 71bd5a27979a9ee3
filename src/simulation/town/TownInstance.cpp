#include "simulation/town/TownInstance.h"

#include <algorithm>
#include <array>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/economy/crystals/CrystalModificationContainer.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownSnapshot.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadBuilder.h"
#include "simulation/town/grid/RoadTileOccupant.h"
#include "simulation/town/land/TowerDeploymentManager.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/UnitGridTracker.h"
#include "simulation/world/POIObject.h"

namespace qorv {

QORV_DESCRIBE(TownInstance) {
  type.Namespace("QorvSim.Common");
  type.Implements<ITemplateSlotContainer>();
}

LogSubSystem& TownInstance::SubSys = LogSubSystem::Create("TownInstance");
Event<> TownInstance::OnDeploymentZonesUpdated;

TownInstance::TownInstance(Ref<TownData> a_data, GameInstance* a_game)
    : Data(std::move(a_data)),
      Game(a_game),
      DeploymentGrid(New<qorv::DeploymentGrid>(*Data, c_deploymentPrefillCount)) {
  m_attackers.reserve(100);
  m_defenders.reserve(100);
  m_targetList.reserve(500);
  m_buildings.reserve(100);
  m_walls.reserve(200);
  m_spawnRoadTilesWork.reserve(500);
  m_spawnEmptyTilesWork.reserve(1000);
  // The record may come from another player. The slots must match their count, which is limited.
  constexpr int32_t c_mostTowerSlots = 1000;
  Data->DefenseSlotCount = std::clamp(Data->DefenseSlotCount, 0, c_mostTowerSlots);
  if (!Data->m_towerSlots) Data->m_towerSlots.emplace();
  const auto slots = static_cast<size_t>(Data->DefenseSlotCount);
  if (Data->m_towerSlots->size() < slots) Data->m_towerSlots->resize(slots);
  if (!Data->Grid) Data->Grid = New<GridData>();
  ResetDeploymentZones();
}
TownInstance::~TownInstance() = default;

void TownInstance::Leave() {
  CleanUpAttackerSetListeners();  // needed if a replay never began
  for (const Ref<BuildingInstance>& building : GetBuildingTargets(true)) building->ExitCombatMode();
  RemoveAllUnits();
}

void TownInstance::LoadNewTown(GameInstance& a_game, Ref<TownData> a_town) {
  if (a_game.Logic) {
    if (a_game.CurrentTown) a_game.CurrentTown->Leave();
    // The citizens of the player's town may have spawned while another town was shown.
    if (a_game.PlayerTown) a_game.PlayerTown->DespawnActiveCitizens();
  }
  TownViewPort::Get().HideTown();
  a_game.UnitGrid->InitUnitGrid(*a_town);
  a_game.CurrentTown = New<TownInstance>(std::move(a_town), &a_game);
  a_game.CurrentTown->PostConstructInit();
  TownViewPort::Get().ShowTown(*a_game.CurrentTown);
}

std::string TownInstance::DisplayName() const {
  return Data ? Data->TownName : std::string();
}

int32_t TownInstance::TownLevel() const {
  return Data->XP->Level();
}

static bool IsKeyBuilding(const std::string& a_identifier) {
  constexpr std::array<std::string_view, 7> c_identifiers = {
      "TownHall",
      "Raid",
      "Locksmith",
      "4x4_TUTORIAL_POI_GooRefinery_00",
      "4x4_TUTORIAL_POI_GooRefineryEnemy_00",
      "3x3_TUTORIAL_Support_GooPump_01",
      "3x3_TUTORIAL_Support_GooPump_00",
  };
  return std::ranges::find(c_identifiers, a_identifier) != c_identifiers.end();
}

void TownInstance::PostConstructInit() {
  Data->Grid->LoadGrid(*this);
  ResetBuildingQuantities();
  m_constructPts = m_towerPts = 0;
  m_targetList.clear();  // LoadGrid has already added the gates that it created
  m_buildings.clear();
  m_walls.clear();
  ClearAreas();
  for (const Ref<BuildingTileOccupant>& building : Data->Grid->GetBuildings(true)) {
    AddBuildingInstance(building->BuildingInstance());
    if (IsKeyBuilding(building->Template()->Identifier()))
      PlayerStarBuildings.emplace_back(building->BuildingInstance());
    auto* tower = As<BuildingDataDefenseTower>(building->BuildingData());
    DefenseTowerUnitData* record = tower ? Data->GetTowerDataByID(tower->m_templateId) : nullptr;
    if (record) tower->TowerData = record;
  }

  if (TownViewPort::IsHomeTown()) SetupTowerDeloymentAreas();
  bool isRemoved = false;
  for (const Ref<BuildingTileOccupant>& building : Data->Grid->GetBuildings(false)) {
    // RemoveAllLinkedBuildings may already have removed it.
    if (Data->Grid->GetOccupant(building->GridPos) != building.Get()) continue;
    if (!building->Template()->RequiresTowerDeploymentArea() || m_towerDeployAreas.empty()) continue;
    const auto area = std::ranges::find_if(m_towerDeployAreas, [&](const auto& a_area) {
      return a_area->CanPlaceBuilding(*building->BuildingData(), building->GridPos);
    });
    if (area != m_towerDeployAreas.end()) {
      (*area)->PlaceBuilding(*building->BuildingData());
      continue;
    }
    const Ref<BuildingData> removed = RemoveAllLinkedBuildings(building.Get(), true, true, false);
    if (!removed) continue;
    isRemoved = true;
    const auto action = New<DemolishBuildingAction>();
    action->m_buildingID = removed->m_buildingId;
    ServerActionManager::SendAction(action);
  }
  if (isRemoved) {
    RoadBuilder(*this).Build();
    Data->Grid->RebuildPathData();
  }

  ScreensPort::Get().ShowTownName(Data->TownName);
  Data->InitComplete = true;
  if (TownViewPort::Get().PlacesPOIUnits()) InitializeMonsterGroups();
  ResetDefenderCrystalData();
}

void TownInstance::Resize(int32_t a_width, int32_t a_height) {
  if (a_width == Data->Columns() && a_height == Data->Rows()) return;
  Data->Resize(a_width, a_height);
  for (const Ref<BuildingInstance>& building : GetBuildingTargets(true)) {
    if (!building->Tile) RemoveBuildingInstance(building.Get());  // outside of the new size
  }
  Game->UnitGrid->InitUnitGrid(*Data);
  DeploymentGrid = New<qorv::DeploymentGrid>(*Data, c_deploymentPrefillCount);
  ResetDeploymentZones();
}

// --- Deployment areas of towers ---

void TownInstance::SetupTowerDeloymentAreas() {
  const TowerDeploymentManager& manager = TowerDeploymentManager::Get();
  if (!manager.Manifest) return;
  const TownInstance& playerTown = Game->PlayerTown ? *Game->PlayerTown : *this;
  for (const Ref<TowerDeploymentArea>& area : manager.Manifest->DeploymentAreas) {
    m_towerDeployAreas.push_back(New<TowerDeploymentAreaInstance>(area, playerTown.TownLevel()));
  }
}

void TownInstance::UpdateTowerDeploymentAreaLevel(int32_t a_newLevel) {
  for (const Ref<TowerDeploymentAreaInstance>& area : m_towerDeployAreas) area->LevelDeployArea(a_newLevel);
}

TowerDeploymentAreaInstance* TownInstance::GetTowerDeployAreasByID(int32_t a_id) const {
  for (size_t i = m_towerDeployAreas.size(); i-- > 0;) {
    if (m_towerDeployAreas[i]->Template->TemplateID == a_id) return m_towerDeployAreas[i].Get();
  }
  return nullptr;
}

// --- Defenders of points of interest ---

void TownInstance::InitializeMonsterGroups() {
  for (const Ref<POIMonsterGroup>& group : Data->Monsters) {
    for (int32_t i = 0; i < group->Count(); ++i) {
      const Ref<UnitInstance> unit = CreateCombatant(*Game, group->TemplateID, TargetableInstance::BattleSide::Defender,
                                                     group->Level(), false, true, group->Wander());
      unit->AddToWorldAtPoint(GridData::RandomWorldPointOnTile(group->GameLocation(), *Game->Random));
      Game->CurrentTown->AddCombatant(unit, false, nullptr);
      if (group->Wander() && group->UseRoads()) unit->SetUseRoadsWhenPathing(true);
    }
  }
}

void TownInstance::ResetDefenderCrystalData() {
  for (const int32_t id : *Data->m_towerSlots) {
    if (id < 1) continue;
    for (const Ref<BuildingTileOccupant>& copy : Data->Grid->FindTowerCopies(id)) {
      BuildingInstance* instance = copy->BuildingInstance();
      if (!instance || !Data->GetTowerDataByID(instance->TemplateID())) continue;
      instance->ClearModifiedProperties();
      std::vector<int32_t> linked;
      if (const auto* tower = As<BuildingDataDefenseTower>(copy->BuildingData())) {
        linked = tower->SupportAndTargetBuildingIDs();
      } else if (const auto* support = As<BuildingDataTowerSupport>(copy->BuildingData())) {
        linked = {support->SupportedTowerID};
      }
      for (const int32_t building : linked) {
        if (BuildingInstance* other = GetBuildingById(building)) other->ClearModifiedProperties();
      }
    }
  }
}

}  // namespace qorv
