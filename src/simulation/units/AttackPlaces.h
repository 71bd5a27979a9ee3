// From where targets can be attacked. Crowds ask this about the same few buildings in every tick, so the answers are
// kept until the ground changes. GridData has one for its town.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"
#include "simulation/units/navigation/NodePassageRules.h"

namespace qorv {

class BuildingInstance;
class GridData;

class AttackPlaces {
 public:
  using Positions = std::vector<FixedVector3>;
  struct InRange {
    Positions clear;
    Positions blocked;
  };

  explicit AttackPlaces(const GridData& a_grid) : m_grid(a_grid) {}

  // The places around a building that has a tile, clockwise. Valid until the next call of either.
  const Positions& Around(const BuildingInstance& a_building, bool a_useIntermediate);
  // The nodes from which a shot over walls reaches the aim, and those as near that are taken or do not see it.
  const InRange& Near(FixedVector3 a_aim, FixedValue a_reach, const NodePassageRules& a_rules);

 private:
  struct Aim {
    FixedVector3 position;
    FixedValue reach;
    NodePassageRules rules;
    bool operator==(const Aim&) const = default;
  };
  struct AimHash {
    size_t operator()(const Aim& a_aim) const noexcept { return std::hash<FixedVector3>()(a_aim.position); }
  };

  void ForgetOldGround();
  void Find(const Aim& a_aim, InRange& a_found);

  const GridData& m_grid;
  uint32_t m_ground = 0;
  std::unordered_map<IntVector2, Positions> m_around[2];  // by the building's tile
  std::unordered_map<Aim, InRange, AimHash> m_near;
  std::unordered_set<IntVector2> m_usedNodesWork;
};

}  // namespace qorv
