/*
 * Keeps a unit count for each tile of a ranked list and hands out tiles from it.
 * InitValidTilePositions appends the tiles in their given order, which is the ranking.
 * SelectClosestTile books its unit through PlaceUnitAtTile, so the next caller sees the tile as
 * fuller.
 */
#include "simulation/effects/summons/CombatUnitGroupPlacementData.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/game/RandomManager.h"

namespace qorv {

QORV_DESCRIBE(CombatUnitGroupPlacementData) {}

void CombatUnitGroupPlacementData::InitValidTilePositions(const std::vector<FixedVector3>& a_positions) {
  for (FixedVector3 position : a_positions) m_placementData.emplace_back(position, 0);
}

// A position that is not in the list is ignored.
void CombatUnitGroupPlacementData::PlaceUnitAtTile(FixedVector3 a_position) {
  const auto tile = std::find_if(m_placementData.begin(), m_placementData.end(),
                                 [&](const auto& a_tile) { return a_tile.first == a_position; });
  if (tile != m_placementData.end()) ++tile->second;
}

FixedVector3 CombatUnitGroupPlacementData::SelectClosestTile(int32_t a_unitsPerTile, RandomManager& a_random) {
  // With tiles A and B and two units per tile, four calls return A, A, B, B, and the fifth gets a
  // random tile.
  for (const auto& [position, units] : m_placementData) {
    if (units >= a_unitsPerTile) continue;
    const FixedVector3 selected = position;
    PlaceUnitAtTile(selected);
    return selected;
  }
  return SelectRandomTile(a_random);
}

FixedVector3 CombatUnitGroupPlacementData::SelectRandomTile(RandomManager& a_random) const {
  // The index is drawn against the list size, so the list must hold at least one tile.
  return m_placementData[static_cast<size_t>(a_random.NextInt(0, static_cast<int32_t>(m_placementData.size())))].first;
}

}  // namespace qorv
