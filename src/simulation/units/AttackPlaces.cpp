#include "simulation/units/AttackPlaces.h"

#include <functional>
#include <utility>

#include "foundation/collections/StableSort.h"
#include "foundation/math/FixedMath.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/Distances.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/navigation/QuadNavTree.h"

namespace qorv {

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
  Border& border = m_around[a_useIntermediate][a_building.Tile->GridPos];
  const FixedVector3 middle = a_building.Position();
  if (border.kind == a_building.Template() && border.middle == middle) return border.nodes;
  border = {a_building.Template(), middle, {}};
  BorderNodeList list(border.nodes);
  a_building.GetBorderNodes(a_useIntermediate, list);
  // This comparison is no strict order, because the positions form a circle. The result depends on the sorting
  // algorithm.
  StableSort(border.nodes, [middle](FixedVector3 a, FixedVector3 b) {
    return ((a.x - middle.x) * (b.z - middle.z) - (b.x - middle.x) * (a.z - middle.z)).ToInt();
  });
  return border.nodes;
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
  InReach& places = PlacesInReach(a_aim);
  // Only a few places are tested, because the closest one usually has a line of sight.
  while (!places.open.empty()) {
    const auto nearest = Nearest(places.open, a_from, &Place::position);
    if (nearest == places.open.end()) break;
    if (nearest->isSeen || IsSeen(a_aim, nearest->position)) {
      nearest->isSeen = true;
      return nearest->position;
    }
    places.open.erase(nearest);
  }
  const auto blocked = Nearest(places.all, a_from, std::identity());
  return blocked == places.all.end() ? std::nullopt : std::optional(*blocked);
}

AttackPlaces::InReach& AttackPlaces::PlacesInReach(const Aim& a_aim) {
  constexpr size_t c_mostAims = 500;  // limits the cache: moving targets keep adding new aims
  // Lines of sight also depend on which types of ground exist in the whole town. Clear the cache if these change.
  const LeafFlags kinds = m_grid.NavTree()->Root->LeafNodeFlags();
  if (std::exchange(m_kindsOfGround, kinds) != kinds || m_near.size() >= c_mostAims) m_near.clear();

  const auto [entry, isNew] = m_near.try_emplace(a_aim);
  InReach& places = entry->second;
  if (isNew) {
    places.all = Find(a_aim);
  } else if (!IsGroundNew(a_aim, places.ground)) {
    return places;
  }
  places.ground = m_grid.NavTree()->Changes;
  places.open.clear();
  for (const FixedVector3 position : places.all) {
    if (m_grid.IsNodeClear(position, a_aim.rules)) places.open.push_back({position});
  }
  return places;
}

AttackPlaces::Positions AttackPlaces::Find(const Aim& a_aim) {
  const FixedVector3 aim = a_aim.position;
  const FixedValue reach = a_aim.reach / TILE_SIZE;  // in tiles, not rounded
  const FixedValue radius = FixedMath::Max(a_aim.reach, UnitInstance::MIN_RANGE);
  Positions found;
  for (FixedValue x = -reach; x <= reach; x += FixedValue::ONE) {
    for (FixedValue z = -reach; z <= reach; z += FixedValue::ONE) {
      const IntVector2 node = GridData::WorldToPathGridCoordinates({aim.x + x * TILE_SIZE, aim.z + z * TILE_SIZE});
      const FixedVector3 position = GridData::PathGridToWorldCoordinates(node).x_y();
      if (FixedVector3::SqrDistance(aim, position) <= radius * radius) found.push_back(position);
    }
  }
  return found;
}

// Returns true if the ground has changed in the area of the places and their lines to the aim.
bool AttackPlaces::IsGroundNew(const Aim& a_aim, uint32_t a_ground) const {
  const FixedValue reach = FixedMath::Max(a_aim.reach, UnitInstance::MIN_RANGE) + TILE_SIZE;
  const QuadPoint aim(a_aim.position);
  return m_grid.NavTree()->HasChangedSince(a_ground, GroundArea{aim, aim}.Widened(reach));
}

bool AttackPlaces::IsSeen(const Aim& a_aim, FixedVector3 a_position) const {
  return m_grid.IsLineClearSimple(a_aim.rules.WithWallThreshold(-1),
                                  GridData::WorldToPathGridCoordinates(a_position.xz()),
                                  GridData::WorldToPathGridCoordinates(a_aim.position.xz()));
}

}  // namespace qorv
