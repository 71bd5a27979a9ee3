/*
 * Keeps a list of covering zones for each tile and answers queries from the one that wins there.
 * Reset fills the lists with the initial zones and then the building zones. Adding and removing
 * both go through ForEachTile, which cuts a zone's rectangle to the grid. A map from building
 * instance id to zone allows a building's zone to be replaced, or withdrawn when the building is
 * destroyed, provided that the combat listener is registered.
 */
#include "simulation/combat/deployment/DeploymentGrid.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/deployment/DeploymentZoneContainer.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/TileSize.h"

namespace qorv {

QORV_DESCRIBE(DeploymentGrid) {
  type.Namespace("QorvSim.Common");
}

LogSubSystem& DeploymentGrid::SubSys = LogSubSystem::Create("DeploymentGrid");

// Coordinates have their origin in the middle of the town: 40 columns give an offset of 20 and x
// from -20 to 19. m_columns and m_rows must stay declared before m_grid, whose size is computed
// from them.
DeploymentGrid::DeploymentGrid(const TownData& a_townData, int32_t a_capacity)
    : m_gridOffset(a_townData.Columns() / 2, a_townData.Rows() / 2),
      m_columns(a_townData.Columns()),
      m_rows(a_townData.Rows()),
      m_grid(static_cast<size_t>(m_columns) * static_cast<size_t>(m_rows)) {
  m_gridMin = {-m_gridOffset.X, -m_gridOffset.Y};
  m_gridMax = {m_gridOffset.X - 1, m_gridOffset.Y - 1};
  for (Tile& tile : m_grid) tile.reserve(static_cast<size_t>(a_capacity));
}
DeploymentGrid::~DeploymentGrid() = default;

// With 40 columns and 30 rows, (-20, -15) gives 0 and (-19, -15) gives 30. There is no range
// check, so callers must pass a tile inside the grid.
size_t DeploymentGrid::Index(int32_t a_x, int32_t a_y) const {
  return static_cast<size_t>(a_x + m_gridOffset.X) * static_cast<size_t>(m_rows) +
         static_cast<size_t>(a_y + m_gridOffset.Y);
}

void DeploymentGrid::Reset(const TownData& a_town) {
  for (Tile& tile : m_grid) tile.clear();
  const DeploymentZoneContainer* own = a_town.DeploymentZones.Get();
  // A town container without initial zones falls back to the default ones, but its zones for
  // single buildings are still used below.
  const DeploymentZoneContainer* initial =
      own && !own->m_initialZones.empty() ? own : TownData::GetPlayerDeploymentZones();
  if (initial) {
    for (const Ref<DeploymentZone>& zone : initial->m_initialZones) {
      if (zone) AddDeploymentZone(zone.Get());
    }
  }
  if (!a_town.Grid->HasCells()) return;
  for (const Ref<BuildingTileOccupant>& building : a_town.Grid->GetBuildings(true)) {
    if (!building->BuildingInstance()) continue;
    const BuildingInstance& instance = *building->BuildingInstance();
    const Ref<BuildingAliveDeploymentZone> zone = own ? own->FindZoneOf(instance.InstanceID()) : nullptr;
    if (zone) {
      AddDeploymentZoneForBuilding(instance, zone);
    } else {
      AddDeploymentZoneForBuilding(instance);
    }
  }
}

template <class Change>
void DeploymentGrid::ForEachTile(const DeploymentZone& a_zone, const Change& a_change) {
  const Rectangle& area = a_zone.Rectangle();
  // Both ends are inclusive. In a grid from -20 to 19, a zone from 17 to 22 changes columns 17, 18
  // and 19, and a zone wholly outside changes nothing.
  for (int32_t x = std::max(area.Left(), m_gridMin.X); x <= std::min(area.Right(), m_gridMax.X); ++x) {
    for (int32_t y = std::max(area.Top(), m_gridMin.Y); y <= std::min(area.Bottom(), m_gridMax.Y); ++y) {
      a_change(m_grid[Index(x, y)]);
    }
  }
}

void DeploymentGrid::AddDeploymentZone(DeploymentZone* a_zone) {
  ForEachTile(*a_zone, [&](Tile& a_tile) { a_tile.emplace_back(a_zone); });
}

// Finds the tiles again from the zone's rectangle, so the rectangle must not change while the zone
// is in the grid. One entry per tile is removed; a zone added twice needs two removals.
void DeploymentGrid::RemoveDeploymentZone(DeploymentZone* a_zone) {
  ForEachTile(*a_zone, [&](Tile& a_tile) {
    const auto found = std::ranges::find(a_tile, a_zone, &Ref<DeploymentZone>::Get);
    if (found != a_tile.end()) a_tile.erase(found);
  });
}

void DeploymentGrid::AddDeploymentZoneForBuilding(const BuildingInstance& a_building) {
  // Done before the margin check, so that a building whose template defines no margin ends up
  // without a zone.
  RemoveDeploymentZoneForBuilding(a_building);
  const BuildingTemplate& description = *a_building.Template();
  const IntVector2 margin = description.DeploymentDimesnion;
  if (margin.X < 1 || margin.Y < 1) return;
  // BuildingData::GridPos is only updated when the town is saved, so use the position of the tile if there is one.
  const IntVector2 tile = a_building.Tile ? a_building.Tile->GridPos : a_building.Data->GridPos();
  const IntVector2 size = a_building.Data->Template()->Dimension;
  const IntVector2 first = ClampToGridBounds({tile.X - margin.X, tile.Y - margin.Y});
  // The corner is inclusive, hence the -1. At x = 4 with a size of 3 and a margin of 2, the zone
  // runs from 2 to 8: 7 tiles, which is the size plus a margin on both sides.
  const IntVector2 last = ClampToGridBounds({tile.X + margin.X + size.X - 1, tile.Y + margin.Y + size.Y - 1});
  AddDeploymentZoneForBuilding(
      a_building, New<DeploymentZone>(first, last, description.DeploymentType, description.DeploymentPriority, -1));
}

void DeploymentGrid::AddDeploymentZoneForBuilding(const BuildingInstance& a_building, Ref<DeploymentZone> a_zone) {
  // Overwriting the map entry alone would leave the previous zone on its tiles, with nothing left
  // to find it by.
  RemoveDeploymentZoneForBuilding(a_building);
  // Must come before the move below, which empties a_zone.
  AddDeploymentZone(a_zone.Get());
  m_buildingZoneMap[a_building.InstanceID()] = std::move(a_zone);
}

void DeploymentGrid::RemoveDeploymentZoneForBuilding(const BuildingInstance& a_building) {
  const auto found = m_buildingZoneMap.find(a_building.InstanceID());
  if (found == m_buildingZoneMap.end()) return;
  // The map entry supplies the zone, so the tiles are cleared before the entry is erased.
  RemoveDeploymentZone(found->second.Get());
  m_buildingZoneMap.erase(found);
}

const DeploymentZone* DeploymentGrid::FindZone(int32_t a_x, int32_t a_y) const {
  const DeploymentZone* best = nullptr;
  for (const Ref<DeploymentZone>& zone : m_grid[Index(a_x, a_y)]) {
    // The strict comparison lets the zone added first win a tie. After Reset, an initial zone
    // therefore wins over a building zone of the same priority.
    if (!best || zone->m_priority > best->m_priority) best = zone.Get();
  }
  return best;
}

DeploymentType DeploymentGrid::GetDeploymentType(int32_t a_x, int32_t a_y) const {
  // FindZone indexes the grid unchecked, so this test must come first. Tiles outside the grid and
  // tiles without a zone give the same answer.
  if (a_x < m_gridMin.X || a_y < m_gridMin.Y || a_x > m_gridMax.X || a_y > m_gridMax.Y) return DeploymentType::Invalid;
  const DeploymentZone* zone = FindZone(a_x, a_y);
  return zone ? zone->GetDeploymentType() : DeploymentType::Invalid;
}

IntVector2 DeploymentGrid::ClampToGridBounds(IntVector2 a_vec) const {
  // std::clamp requires that the lower bound is not above the upper one. A single column gives a
  // minimum of 0 and a maximum of -1, so the upper bound is raised to 0.
  return {std::clamp(a_vec.X, m_gridMin.X, std::max(m_gridMin.X, m_gridMax.X)),
          std::clamp(a_vec.Y, m_gridMin.Y, std::max(m_gridMin.Y, m_gridMax.Y))};
}

IntVector2 DeploymentGrid::WorldToTileCoordinates(FixedVector2 a_world) {
  return {(a_world.x / TILE_SIZE).ToInt(), (a_world.y / TILE_SIZE).ToInt()};
}

void DeploymentGrid::RegisterCombatListeners(CombatManager& a_combat) {
  a_combat.OnBuildingDestroyed.Add(this, &DeploymentGrid::OnBuildingDestroyed);
}

void DeploymentGrid::UnregisterCombatListeners(CombatManager& a_combat) {
  a_combat.OnBuildingDestroyed.Remove(this, &DeploymentGrid::OnBuildingDestroyed);
}

void DeploymentGrid::OnBuildingDestroyed(CombatEffectParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<CombatResultTargetData>();
  const auto* building = data ? As<BuildingInstance>(data->m_target.Get()) : nullptr;
  if (!building || !m_buildingZoneMap.contains(building->InstanceID())) return;
  // Other zones on these tiles remain, so each tile falls back to the best of those.
  RemoveDeploymentZoneForBuilding(*building);
  RefreshShownDeploymentZones();
}

std::string DeploymentGrid::ToTextRepresentation(IntVector2 a_pos) const {
  std::string text = "Deployment grid:\n";
  for (int32_t row = 0; row < m_rows; ++row) {
    for (int32_t column = 0; column < m_columns; ++column) {
      const int32_t x = column - m_gridOffset.X, y = row - m_gridOffset.Y;
      const DeploymentZone* zone = FindZone(x, y);
      // '-' is a tile without a zone, '.' one whose winning zone is Invalid, and '#' one with
      // another type.
      const char type = !zone ? '-' : zone->GetDeploymentType() == DeploymentType::Invalid ? '.' : '#';
      text += a_pos == IntVector2(x, y) ? 'X' : type;
    }
    text += '\n';
  }
  return text;
}

}  // namespace qorv
