// The rules for crossing a town on foot: through gates, over a number of adjacent walls, and through gaps that are
// narrower than a tile.
#pragma once

#include <string>

#include "simulation/town/grid/TileSize.h"
#include "simulation/units/navigation/LeafType.h"

namespace qorv {

struct NodePassageRules {
  bool m_ignoreGates = false;              // can walk through gates
  int32_t m_wallThreshold = 0;             // number of adjacent walls to cross; negative: walls never block
  bool m_canUseIntermediateNodes = false;  // can use nodes smaller than a tile

  static const NodePassageRules BASE_CITIZEN_RULES;
  static const NodePassageRules DEFAULT_RULES;

  constexpr FixedValue MinNodeSize() const { return m_canUseIntermediateNodes ? FixedValue::ZERO : TILE_SIZE; }
  constexpr LeafFlags GetOpenFlags() const {
    if (m_wallThreshold != 0) return LeafFlags::GateOpen | LeafFlags::Wall;
    return m_ignoreGates ? LeafFlags::GateOpen : LeafFlags::DefaultOpen;
  }
  // If a unit can both ignore gates and cross walls, gates are open and blocked at the same time, and it cannot step on
  // them.
  constexpr LeafFlags GetBlockedFlags() const {
    const LeafFlags blocked = m_ignoreGates ? LeafFlags::GateBlocked : LeafFlags::DefaultBlocked;
    return m_wallThreshold != 0 ? blocked ^ (LeafFlags::Wall | LeafFlags::Gate) : blocked;
  }

  constexpr NodePassageRules ReduceWallThreshold(int32_t a_count) const {
    NodePassageRules result = *this;
    if (m_wallThreshold >= 1) result.m_wallThreshold = m_wallThreshold > a_count ? m_wallThreshold - a_count : 0;
    return result;
  }
  constexpr NodePassageRules WithWallThreshold(int32_t a_threshold) const {
    NodePassageRules result = *this;
    result.m_wallThreshold = a_threshold;
    return result;
  }
  constexpr void Clear() { *this = NodePassageRules(); }

  std::string ToString() const;
  constexpr bool operator==(const NodePassageRules&) const = default;
};

inline constexpr NodePassageRules NodePassageRules::BASE_CITIZEN_RULES{true, 0, true};
inline constexpr NodePassageRules NodePassageRules::DEFAULT_RULES{false, 0, false};

}  // namespace qorv
