#include "simulation/town/TownSnapshot.h"

#include <algorithm>

#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/WallTileOccupant.h"
#include "simulation/units/BuildingDataDefenseTower.h"

namespace qorv {

struct TownSnapshot::Kind {
  Ref<BuildingTemplate> shape;
  Ref<BuildingAppearanceTemplate> look;
};

TownSnapshot::TownSnapshot(const TownInstance& a_town) : m_grid(New<GridData>()) {
  m_grid->CreateGrid(*a_town.Data);
  for (const Ref<BuildingTileOccupant>& building : a_town.Data->Grid->GetBuildings(true)) {
    m_grid->AddOccupant(building->Clone(), false, true);
  }
  for (const Ref<BuildingTileOccupant>& building : m_grid->GetBuildings(true)) {
    m_kinds.push_back({Ref(building->Template()), Ref(building->BuildingData()->AppearanceTemplate())});
  }
  for (int32_t i = 0; i < a_town.Data->DefenseSlotCount; ++i) {
    m_towerSlots.push_back(a_town.GetDefenseTowerBySlotIndex(i));
  }
}
TownSnapshot::~TownSnapshot() = default;

size_t TownSnapshot::BuildingCount() const {
  return m_kinds.size();
}

bool TownSnapshot::HasTower() const {
  return std::ranges::any_of(m_kinds, [](const Kind& a_kind) { return a_kind.shape->IsDefenseBuilding(); });
}

std::vector<const BuildingTemplate*> TownSnapshot::PaidBuildings() const {
  std::vector<const BuildingTemplate*> result;
  std::vector<int32_t> counted;
  for (const Ref<BuildingTileOccupant>& building : m_grid->GetBuildings(true)) {
    if (const auto* tower = As<BuildingDataMultiDefenseTower>(building->BuildingData())) {
      const auto isCounted = [&](int32_t a_id) { return std::ranges::find(counted, a_id) != counted.end(); };
      if (std::ranges::any_of(tower->m_copyIds, isCounted)) continue;
      counted.push_back(tower->m_buildingId);
    }
    result.push_back(building->Template());
  }
  return result;
}

void TownSnapshot::Restore(TownInstance& a_town, TownInstance& a_playerTown) {
  // SetTowerInSlot could swap slots, so copy them directly. The towers are replaced below with the other buildings.
  std::vector<int32_t>& slots = *a_playerTown.Data->m_towerSlots;
  std::copy_n(m_towerSlots.begin(), std::min(slots.size(), m_towerSlots.size()), slots.begin());
  for (const Ref<BuildingInstance>& building : a_town.GetBuildingTargets(true)) {
    if (building->Tile) a_town.RemoveBuilding(*building, false, false);  // otherwise it was removed with its tower
  }
  auto kind = m_kinds.begin();
  for (const Ref<BuildingTileOccupant>& building : m_grid->GetBuildings(true)) {
    BuildingData& record = *building->BuildingData();
    if (record.Template() != kind->shape.Get()) {
      record.SetTemplate(kind->shape);
      record.SetAppearanceTemplate(kind->look);
    }
    ++kind;
    m_grid->RemoveOccupant(building, false, false, true, false, true);
    building->BuildingInstance()->Tile = building.Get();  // AddBuilding uses the tile for the deployment zone
    a_town.AddBuilding(building, true);
    building->CreateMesh();
  }
  for (const Ref<WallTileOccupant>& wall : a_town.Data->Grid->GetWalls()) {
    const BuildingInstance* instance = wall->BuildingInstance();
    a_playerTown.Data->Grid->UpdateAdjacentWalls(wall->GridPos, instance ? &instance->View() : nullptr);
  }
}

}  // namespace qorv
