// Finds the positions from which targets can be attacked. Crowds need them for the same few buildings in every tick, so
// the results are cached until something changes around the target. GridData has one instance for its town.
#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>
#include <vector>

#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"
#include "simulation/units/navigation/NodePassageRules.h"

namespace qorv {

class BuildingInstance;
class BuildingTemplate;
class GridData;

class AttackPlaces {
 public:
  using Positions = std::vector<FixedVector3>;

  explicit AttackPlaces(const GridData& a_grid) : m_grid(a_grid) {}

  struct Aim {
    FixedVector3 position;
    FixedValue reach;
    NodePassageRules rules;
    bool operator==(const Aim&) const = default;
  };

  // Returns the positions around a building, sorted clockwise. The building must have a tile. The result is valid until
  // the next call.
  const Positions& Around(const BuildingInstance& a_building, bool a_useIntermediate);
  // Returns the node closest to a_from from which a shot over walls reaches the aim. If there is none, returns the
  // closest node in reach that is occupied or has no line of sight. Returns nullopt if no node is in reach.
  std::optional<FixedVector3> FindNearest(const Aim& a_aim, FixedVector3 a_from);

 private:
  struct AimHash {
    size_t operator()(const Aim& a_aim) const noexcept { return std::hash<FixedVector3>()(a_aim.position); }
  };
  struct Place {
    FixedVector3 position;
    bool isSeen = false;  // has a line of sight to the aim; false: not tested yet
  };
  struct InReach {
    Positions all;
    std::vector<Place> open;  // clear places, without those that have no line of sight
    uint32_t ground = 0;      // value of QuadNavTree::Changes when open was filled
  };
  struct Border {
    const BuildingTemplate* kind = nullptr;
    FixedVector3 middle;
    Positions nodes;
  };

  InReach& PlacesInReach(const Aim& a_aim);
  static Positions Find(const Aim& a_aim);
  bool IsGroundNew(const Aim& a_aim, uint32_t a_ground) const;
  bool IsSeen(const Aim& a_aim, FixedVector3 a_position) const;

  const GridData& m_grid;
  LeafFlags m_kindsOfGround = LeafFlags::Undefined;
  std::unordered_map<IntVector2, Border> m_around[2];  // by the building's tile
  std::unordered_map<Aim, InReach, AimHash> m_near;
};

}  // namespace qorv
