// Distributes the units of a power over the free tiles around its target. All sources of the power share this object.
#pragma once

#include <utility>
#include <vector>

#include "foundation/math/FixedVectors.h"
#include "simulation/effects/CombatEffectData.h"

namespace qorv {

class RandomManager;

class CombatUnitGroupPlacementData : public CombatEffectData {
  QORV_TYPE(CombatUnitGroupPlacementData, CombatEffectData)
 public:
  CombatUnitGroupPlacementData() = default;
  explicit CombatUnitGroupPlacementData(const std::vector<FixedVector3>& a_positions) {
    InitValidTilePositions(a_positions);
  }
  bool ShouldBeForwarded() const override { return true; }

  // The tiles, best first, with the number of units on each.
  using Tiles = std::vector<std::pair<FixedVector3, int32_t>>;
  const Tiles& PlacementData() const { return m_placementData; }
  bool Initialized() const { return !m_placementData.empty(); }
  void InitValidTilePositions(const std::vector<FixedVector3>& a_positions);

  void PlaceUnitAtTile(FixedVector3 a_position);
  // Returns the best tile that has space for another unit. If all are full, returns a random one without counting the
  // unit.
  FixedVector3 SelectClosestTile(int32_t a_unitsPerTile, RandomManager& a_random);
  FixedVector3 SelectRandomTile(RandomManager& a_random) const;

 private:
  Tiles m_placementData;
};

}  // namespace qorv
