// The buildings of a town: lists, counts, placement points and targets.
#include <algorithm>

#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/WallTileOccupant.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/UnitGridTracker.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

template <class List, class T>
static bool Contains(const List& a_list, const T* a_item) {
  return std::ranges::any_of(a_list, [&](const auto& a_entry) { return a_entry.Get() == a_item; });
}

// All walls and gates count as one kind.
std::string TownInstance::CountKey(const BuildingTemplate& a_template) {
  return a_template.BuildingClass() == BuildingClass::Building ? a_template.Identifier() : "Straight";
}

void TownInstance::AddPointsForBuilding(const BuildingTemplate& a_template, int32_t a_sign) {
  const int32_t cost = a_sign * a_template.PlacementCost();
  if (a_template.m_placementType == PlacementType::Tower) m_towerPts += cost;
  if (a_template.m_placementType == PlacementType::Construction) m_constructPts += cost;
}

// --- Adding ---

void TownInstance::AddBuilding(Ref<BuildingTileOccupant> a_building, bool a_rebuildPathData) {
  Data->Grid->AddOccupant(a_building, a_rebuildPathData, true);
  AddBuildingInstance(a_building->BuildingInstance());
}

void TownInstance::AddBuildingInstance(BuildingInstance* a_instance) {
  if (!a_instance || Contains(m_targetList, a_instance)) return;
  m_targetList.emplace_back(a_instance);
  (a_instance->IsWall() ? m_walls : m_buildings).emplace_back(a_instance);
  (a_instance->IsWall() ? m_wallAreas : m_buildingAreas).Clear();
  if (!a_instance->Data->IsCopy(m_targetList)) {
    AddPointsForBuilding(*a_instance->Template(), 1);
    ++m_buildingCount[CountKey(*a_instance->Template())];
  }
  DeploymentGrid->AddDeploymentZoneForBuilding(*a_instance);
}

// --- Removing ---

Ref<BuildingData> TownInstance::RemoveBuilding(BuildingInstance& a_instance, bool a_rebuildPathData,
                                               bool a_triggerDustFx) {
  if (!a_instance.IsWall()) {
    return RemoveAllLinkedBuildings(a_instance.Tile, true, a_rebuildPathData, a_triggerDustFx);
  }
  WallTileOccupant* wall = Data->Grid->FindWall(&a_instance);
  return wall ? RemoveBuilding(*wall, true, a_rebuildPathData) : nullptr;
}

Ref<BuildingData> TownInstance::RemoveBuilding(BuildingTileOccupant& a_occupant, bool a_replaceWithEmpty,
                                               bool a_rebuildPathData) {
  const Ref<BuildingTileOccupant> occupant(&a_occupant);
  const Ref<BuildingInstance> instance = a_occupant.BuildingInstance();
  Data->Grid->RemoveOccupant(occupant, a_rebuildPathData, true, a_replaceWithEmpty, Game->CurrentTown.Get() == this,
                             true);
  RemoveBuildingInstance(instance.Get());
  return occupant->BuildingData();
}

void TownInstance::RemoveBuildingInstance(BuildingInstance* a_instance) {
  if (!a_instance) return;
  const Ref<BuildingInstance> instance(a_instance);
  std::erase_if(m_targetList, [&](const auto& a_entry) { return a_entry.Get() == a_instance; });
  BuildingList& list = a_instance->IsWall() ? m_walls : m_buildings;
  std::erase_if(list, [&](const auto& a_entry) { return a_entry.Get() == a_instance; });
  (a_instance->IsWall() ? m_wallAreas : m_buildingAreas).Clear();
  if (!a_instance->Data->IsCopy(m_targetList)) {
    AddPointsForBuilding(*a_instance->Template(), -1);
    const auto count = m_buildingCount.find(CountKey(*a_instance->Template()));
    if (count != m_buildingCount.end()) --count->second;
  }
  DeploymentGrid->RemoveDeploymentZoneForBuilding(*a_instance);
}

static void PlayDust(const BuildingInstance& a_instance) {
  const FixedVector3 position = a_instance.Position();
  TownViewPort::Get().PlayDustFXForBuilding(a_instance.Template()->Dimension.X, position.ToVector());
}

Ref<BuildingData> TownInstance::RemoveAllLinkedBuildings(BuildingTileOccupant* a_occupant, bool a_replaceWithEmpty,
                                                         bool a_rebuildPathData, bool a_triggerDustFx) {
  if (!a_occupant) return nullptr;
  const int32_t mainID = a_occupant->BuildingData()->GetMainBuildingID();
  const Ref<BuildingTileOccupant> main =
      mainID == a_occupant->BuildingData()->m_buildingId ? a_occupant : Data->Grid->FindBuilding(mainID);
  if (!main) return nullptr;
  if (const auto* tower = As<BuildingDataDefenseTower>(main->BuildingData())) {
    for (const int32_t id : tower->LinkedBuildingIDs()) {
      const Ref<BuildingTileOccupant> linked = Data->Grid->FindBuilding(id);
      if (!linked) continue;
      if (BuildingInstance* instance = linked->BuildingInstance()) {
        linked->BuildingData()->OnEndCombat(*instance);
        if (instance->RenderBehavior()) {
          instance->View().SetRenderControllerUnselected();
          if (a_triggerDustFx) PlayDust(*instance);
        }
      }
      RemoveBuilding(*linked, a_replaceWithEmpty, a_rebuildPathData);
    }
  }
  const BuildingInstance* instance = main->BuildingInstance();
  if (instance && instance->RenderBehavior()) {
    instance->View().RemoveMovementObjects();
    if (a_triggerDustFx) PlayDust(*instance);
  }
  return RemoveBuilding(*main, a_replaceWithEmpty, a_rebuildPathData);
}

// --- Lookups ---

int32_t TownInstance::GetBuildingQuantity(const BuildingTemplate& a_template) const {
  const auto count = m_buildingCount.find(CountKey(a_template));
  return count == m_buildingCount.end() ? 0 : count->second;
}

BuildingInstance* TownInstance::GetBuildingById(int32_t a_buildingId) const {
  const BuildingTileOccupant* building = a_buildingId == 0 ? nullptr : Data->Grid->FindBuilding(a_buildingId);
  return building ? building->BuildingInstance() : nullptr;
}

static constexpr size_t c_shortestIdentifier = 3;

BuildingInstance* TownInstance::GetBuildingByIdentifier(std::string_view a_identifier) const {
  const BuildingList all = GetBuildingListByIdentifier(a_identifier);
  return all.empty() ? nullptr : all.front().Get();
}

TownInstance::BuildingList TownInstance::GetBuildingListByIdentifier(std::string_view a_identifier) const {
  BuildingList result;
  if (a_identifier.size() < c_shortestIdentifier) return result;
  for (const Ref<BuildingTileOccupant>& building : Data->Grid->GetBuildings(false)) {
    if (building->Template()->Identifier() == a_identifier) result.emplace_back(building->BuildingInstance());
  }
  return result;
}

BuildingView* TownInstance::GetBuildingClientDataByIdentifier(std::string_view a_identifier) const {
  const BuildingInstance* building = GetBuildingByIdentifier(a_identifier);
  return building && building->RenderBehavior() ? &building->View() : nullptr;
}

// --- Targets ---

void TownInstance::PopulateBuildingTargets(Targets& a_outTargets, TargetableInstance::TargetingFlags a_targetingType,
                                           bool a_bIncludeWalls) const {
  for (const BuildingList* list : {&m_buildings, &m_walls}) {
    if (list == &m_walls && !a_bIncludeWalls) return;
    for (const Ref<BuildingInstance>& building : *list) {
      if (building && building->CanBeTargeted(a_targetingType)) a_outTargets.push_back(building);
    }
  }
}

int32_t TownInstance::GetBuildingTargetCount(bool a_bIncludeWalls) const {
  return static_cast<int32_t>(m_buildings.size() + (a_bIncludeWalls ? m_walls.size() : 0));
}

TownInstance::BuildingList TownInstance::GetBuildingTargets(bool a_bIncludeWalls) const {
  BuildingList result = m_buildings;
  if (a_bIncludeWalls) result.insert(result.end(), m_walls.begin(), m_walls.end());
  return result;
}

void TownInstance::GetTargets(TargetListType a_targetListType, bool a_targetsWalls, Targets& a_outTargetList) const {
  a_outTargetList.clear();
  const auto add = [&](const auto& a_list) {
    a_outTargetList.insert(a_outTargetList.end(), a_list.begin(), a_list.end());
  };
  switch (a_targetListType) {
    case TargetListType::Attackers:
      return add(m_attackers);
    case TargetListType::Defenders:
      add(m_defenders);
      add(m_buildings);
      if (a_targetsWalls) add(m_walls);
      return;
    case TargetListType::Both:
      return add(m_targetList);
    case TargetListType::None:
      return;
  }
}

const BuildingAreas& TownInstance::CurrentAreas(BuildingAreas& a_areas, const BuildingList& a_buildings) const {
  a_areas.Update(a_buildings, Game->Logic->FrameNumber());
  return a_areas;
}
void TownInstance::ClearAreas() {
  m_buildingAreas.Clear();
  m_wallAreas.Clear();
}

void TownInstance::GetAllTargetsOnTile(IntVector2 a_tilePos, std::vector<TargetableInstance*>& a_outTargets) const {
  a_outTargets.clear();
  if (!Data->Grid->WithinGridBounds(a_tilePos)) return;
  const auto* building = As<BuildingTileOccupant>(Data->Grid->GetOccupant(a_tilePos));
  if (building && building->BuildingInstance()) a_outTargets.push_back(building->BuildingInstance());
  const IntVector2 origin = Data->Grid->Origin();
  const int32_t column = a_tilePos.X + origin.X;
  Game->UnitGrid->ForEachInRow(a_tilePos.Y + origin.Y, column, column,
                               [&](UnitInstance& a_unit) { a_outTargets.push_back(&a_unit); });
}

}  // namespace qorv
