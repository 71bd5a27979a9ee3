#include "simulation/units/AttackPlaces.h"

#include <functional>

#include "foundation/collections/StableSort.h"
#include "foundation/math/FixedMath.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/Distances.h"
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

template <class Places, class Position>
static auto Nearest(Places& a_places, FixedVector3 a_from, Position a_position) {
  auto nearest = a_places.end();
  FixedValue best = FixedValue::MaxValue;
  for (auto place = a_places.begin(); place != a_places.end(); ++place) {
    const FixedVector3 position = std::invoke(a_position, *place);
    if (AreFurtherApart(a_from, position, best)) continue;
    const FixedValue distance = FixedVector3::Distance(a_from, position);
    if (distance >= best) continue;
    nearest = place;
    best = distance;
  }
  return nearest;
}

std::optional<FixedVector3> AttackPlaces::FindNearest(const Aim& a_aim, FixedVector3 a_from) {
  ForgetOldGround();
  const auto [entry, isNew] = m_near.try_emplace(a_aim);
  InReach& places = entry->second;
  if (isNew) places = Find(a_aim);
  // Few are tested: the nearest one mostly serves.
  while (!places.open.empty()) {
    const auto nearest = Nearest(places.open, a_from, &Place::position);
    if (nearest == places.open.end()) break;
    if (nearest->isClear || IsClear(a_aim, nearest->position)) {
      nearest->isClear = true;
      return nearest->position;
    }
    places.open.erase(nearest);
  }
  const auto blocked = Nearest(places.all, a_from, std::identity());
  return blocked == places.all.end() ? std::nullopt : std::optional(*blocked);
}

AttackPlaces::InReach AttackPlaces::Find(const Aim& a_aim) {
  const FixedVector3 aim = a_aim.position;
  const FixedValue reach = a_aim.reach / TILE_SIZE;  // in tiles, and not a whole number of them
  const FixedValue radius = FixedMath::Max(a_aim.reach, UnitInstance::MIN_RANGE);
  InReach found;
  for (FixedValue x = -reach; x <= reach; x += FixedValue::ONE) {
    for (FixedValue z = -reach; z <= reach; z += FixedValue::ONE) {
      const IntVector2 node = GridData::WorldToPathGridCoordinates({aim.x + x * TILE_SIZE, aim.z + z * TILE_SIZE});
      const FixedVector3 position = GridData::PathGridToWorldCoordinates(node).x_y();
      if (FixedVector3::SqrDistance(aim, position) <= radius * radius) found.all.push_back(position);
    }
  }
  for (const FixedVector3 position : found.all) found.open.push_back({position});
  return found;
}

bool AttackPlaces::IsClear(const Aim& a_aim, FixedVector3 a_position) const {
  return m_grid.IsNodeClear(a_position, a_aim.rules) &&
         m_grid.IsLineClearSimple(a_aim.rules.WithWallThreshold(-1),
                                  GridData::WorldToPathGridCoordinates(a_position.xz()),
                                  GridData::WorldToPathGridCoordinates(a_aim.position.xz()));
}

}  // namespace qorv
