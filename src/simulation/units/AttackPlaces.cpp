#include "simulation/units/AttackPlaces.h"

#include "foundation/collections/StableSort.h"
#include "foundation/math/FixedMath.h"
#include "simulation/state/BuildingInstance.h"
#include "simulation/state/BuildingTileOccupant.h"
#include "simulation/state/GridData.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/navigation/QuadNavTree.h"

namespace qorv {

void AttackPlaces::ForgetOldGround() {
  constexpr size_t c_mostAims = 500;  // units that are aimed at move on
  const uint32_t ground = m_grid.NavTree()->Changes;
  if (ground == m_ground && m_near.size() < c_mostAims) return;
  m_ground = ground;
  m_near.clear();
  for (auto& around : m_around) around.clear();
}

namespace {

class BorderNodeList final : public BuildingInstance::IBorderNodeAccumulator {
 public:
  explicit BorderNodeList(AttackPlaces::Positions& a_nodes) : m_nodes(a_nodes) {}
  void AccumulateBorderNode(FixedVector3 a_node) override { m_nodes.push_back(a_node); }
  void AccumulateFallbackTile(FixedVector3 /*a_tile*/) override {}

 private:
  AttackPlaces::Positions& m_nodes;
};

}  // namespace

const AttackPlaces::Positions& AttackPlaces::Around(const BuildingInstance& a_building, bool a_useIntermediate) {
  ForgetOldGround();
  const auto [entry, isNew] = m_around[a_useIntermediate].try_emplace(a_building.Tile->GridPos);
  Positions& nodes = entry->second;
  if (!isNew) return nodes;
  BorderNodeList list(nodes);
  a_building.GetBorderNodes(a_useIntermediate, list);
  // The comparison runs in a circle, so the result depends on the sort.
  const FixedVector3 focus = a_building.Position();
  StableSort(nodes, [focus](FixedVector3 a, FixedVector3 b) {
    return ((a.x - focus.x) * (b.z - focus.z) - (b.x - focus.x) * (a.z - focus.z)).ToInt();
  });
  return nodes;
}

const AttackPlaces::InRange& AttackPlaces::Near(FixedVector3 a_aim, FixedValue a_reach,
                                                const NodePassageRules& a_rules) {
  ForgetOldGround();
  const auto [entry, isNew] = m_near.try_emplace({a_aim, a_reach, a_rules});
  if (isNew) Find(entry->first, entry->second);
  return entry->second;
}

void AttackPlaces::Find(const Aim& a_aim, InRange& a_found) {
  const FixedVector3 aim = a_aim.position;
  const FixedValue reach = a_aim.reach / TILE_SIZE;  // in tiles, and not a whole number of them
  const FixedValue radius = FixedMath::Max(a_aim.reach, UnitInstance::MIN_RANGE);
  const IntVector2 aimNode = GridData::WorldToPathGridCoordinates(aim.xz());
  const NodePassageRules overWalls = a_aim.rules.WithWallThreshold(-1);
  m_usedNodesWork.clear();
  for (FixedValue x = -reach; x <= reach; x += FixedValue::ONE) {
    for (FixedValue z = -reach; z <= reach; z += FixedValue::ONE) {
      const IntVector2 node = GridData::WorldToPathGridCoordinates({aim.x + x * TILE_SIZE, aim.z + z * TILE_SIZE});
      if (!m_usedNodesWork.insert(node).second) continue;
      const FixedVector3 position = GridData::PathGridToWorldCoordinates(node).x_y();
      if (FixedVector3::SqrDistance(aim, position) > radius * radius) continue;
      const bool isClear =
          m_grid.IsNodeClear(position, a_aim.rules) && m_grid.IsLineClearSimple(overWalls, node, aimNode);
      (isClear ? a_found.clear : a_found.blocked).push_back(position);
    }
  }
}

}  // namespace qorv
