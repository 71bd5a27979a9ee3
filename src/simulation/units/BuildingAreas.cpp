#include "simulation/units/BuildingAreas.h"

#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/TileSize.h"

namespace qorv {

void BuildingAreas::Update(const std::vector<Ref<BuildingInstance>>& a_buildings, int32_t a_tick) {
  if (m_tick == a_tick && m_areas.size() == a_buildings.size()) return;
  m_tick = a_tick;
  m_areas.clear();
  for (const Ref<BuildingInstance>& building : a_buildings) {
    if (building && !building->IsAlive()) {
      m_areas.push_back(c_nowhere);
      continue;
    }
    const BuildingTileOccupant* tile = building ? building->Tile : nullptr;
    const IntVector2 at = tile ? tile->GridPos : IntVector2();
    const IntVector2 end = tile ? at + tile->Template()->Dimension : at;
    constexpr int64_t c_tile = TILE_SIZE.m_rawValue;
    m_areas.push_back({at.X * c_tile, end.X * c_tile, at.Y * c_tile, end.Y * c_tile});
  }
}

}  // namespace qorv
