// The geometry of a building: distance, target points and border nodes. Only the two tiles in the middle of each side
// count as an edge; the rest belongs to the corners. Recorded battles depend on every rounding and asymmetry in this
// file.
#include "foundation/math/FixedMath.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BorderNodeCollectors.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/navigation/NodePassageRules.h"

namespace qorv {

namespace {

struct Footprint {
  FixedValue minX, maxX, minZ, maxZ;

  explicit Footprint(const BuildingTileOccupant& a_tile) {
    const IntVector2 at = a_tile.GridPos;
    const IntVector2 size = a_tile.Template()->Dimension;
    minX = FixedValue(at.X) * TILE_SIZE;
    maxX = FixedValue(at.X + size.X) * TILE_SIZE;
    minZ = FixedValue(at.Y) * TILE_SIZE;
    maxZ = FixedValue(at.Y + size.Y) * TILE_SIZE;
  }
  FixedValue CenterX() const { return (maxX + minX) * FixedValue::POINTFIVE; }
  FixedValue CenterZ() const { return (minZ + maxZ) * FixedValue::POINTFIVE; }
};

// The part of a footprint that is nearest to a point: a corner, the middle of an edge, or none if the point is inside.
struct NearestPlace {
  enum { Corner, Edge, Inside } kind;
  FixedVector3 point;
  FixedValue edgeDistance{};  // perpendicular to the edge

  NearestPlace(const Footprint& a_area, FixedVector3 a_point) : kind(Inside) {
    const bool isWest = a_point.x < a_area.minX;
    const bool isEast = a_point.x > a_area.maxX;
    const bool isNorth = a_point.z > a_area.maxZ;
    const bool isSouth = a_point.z < a_area.minZ;
    if (isWest || isEast) {
      point.x = isWest ? a_area.minX : a_area.maxX;
      const FixedValue along = a_point.z - a_area.CenterZ();
      if (isNorth || along > TILE_SIZE) {
        kind = Corner;
        point.z = a_area.maxZ;
      } else if (isSouth || along < -TILE_SIZE) {
        kind = Corner;
        point.z = a_area.minZ;
      } else {
        kind = Edge;
        point.z = a_area.CenterZ();
        edgeDistance = isWest ? a_area.minX - a_point.x : a_point.x - a_area.maxX;
      }
    } else if (isNorth || isSouth) {
      point.z = isNorth ? a_area.maxZ : a_area.minZ;
      const FixedValue along = a_point.x - a_area.CenterX();
      if (along > TILE_SIZE || along < -TILE_SIZE) {
        kind = Corner;
        point.x = along > TILE_SIZE ? a_area.maxX : a_area.minX;
      } else {
        kind = Edge;
        point.x = a_area.CenterX();
        edgeDistance = isNorth ? a_point.z - a_area.maxZ : a_area.minZ - a_point.z;
      }
    }
  }
};

}  // namespace

FixedValue BuildingInstance::DistanceFromPoint(FixedVector3 a_point) const {
  if (!Tile) return FixedValue::MaxValue;
  const NearestPlace nearest(Footprint(*Tile), a_point);
  return nearest.kind == NearestPlace::Corner ? (a_point - nearest.point).Magnitude() : nearest.edgeDistance;
}
FixedValue BuildingInstance::SqrDistanceFromPoint(FixedVector3 a_point) const {
  if (!Tile) return FixedValue::MaxValue;
  const NearestPlace nearest(Footprint(*Tile), a_point);
  return nearest.kind == NearestPlace::Corner ? (a_point - nearest.point).SqrMagnitude()
                                              : nearest.edgeDistance * nearest.edgeDistance;
}

FixedVector3 BuildingInstance::GetClosestTargetPoint(FixedVector3 a_point) const {
  if (!Tile) return Position();
  const NearestPlace nearest(Footprint(*Tile), a_point);
  return nearest.kind == NearestPlace::Inside ? Position() : nearest.point;
}

// Moves a value on the border half a tile into the building. For a building that is one tile wide this is its centre
// line.
static FixedValue MoveInside(FixedValue a_value, FixedValue a_min, FixedValue a_max) {
  if (a_value == a_min) a_value += HALF_TILE_SIZE;
  if (a_value == a_max) a_value -= HALF_TILE_SIZE;
  return a_value;
}
FixedVector3 BuildingInstance::GetClosestTargetImpactPoint(FixedVector3 a_point) const {
  const FixedVector3 target = GetClosestTargetPoint(a_point);
  if (!Tile) return target;
  const Footprint area(*Tile);
  return {MoveInside(target.x, area.minX, area.maxX), target.y, MoveInside(target.z, area.minZ, area.maxZ)};
}

FixedVector3 BuildingInstance::GetNearestLOSTarget(FixedVector3 a_point) const {
  const FixedVector3 center = Position();
  const FixedVector2 way = (a_point - center).xz();
  const auto width = static_cast<float>(Template()->Dimension.X);
  const auto height = static_cast<float>(Template()->Dimension.Y);
  const FixedValue limit = width * width * 5.5f * 5.5f + 121.0f + height * height * 5.5f * 5.5f;
  if (way.SqrMagnitude() <= limit) return a_point;
  if (!Tile) return center;

  const auto reach = [](FixedValue a_way, int32_t a_size) {
    return FixedMath::Sign(a_way) * FixedValue(a_size + 1) * HALF_TILE_SIZE - QUARTER_TILE_SIZE;
  };
  if (FixedMath::Abs(way.x) >= FixedMath::Abs(way.y)) {
    const FixedValue x = reach(way.x, Template()->Dimension.X);
    const FixedValue z = way.x == FixedValue::ZERO ? FixedValue::ZERO : way.y / way.x * x;
    return {center.x + x, center.y, center.z + z};
  }
  const FixedValue z = reach(way.y, Template()->Dimension.Y);
  return {center.x + way.x / way.y * z, center.y, center.z + z};
}

// --- Border nodes ---

void BuildingInstance::GetBorderNodes(bool a_useIntermediate, IBorderNodeAccumulator& a_accumulator) const {
  if (!Tile) return;
  const IntVector2 at = Tile->GridPos;
  const int32_t width = Tile->Width();
  const int32_t height = Tile->Height();
  if (!Template()->m_hasSkirt || !a_useIntermediate) {
    for (int32_t row = height; row >= -1; --row) {
      for (int32_t column = width; column >= -1; --column) {
        const FixedVector3 center = GridData::GridToWorldCoordinatesCentered(at.X + column, at.Y + row);
        if (column == -1 || column == width || row == -1 || row == height) {
          a_accumulator.AccumulateBorderNode(center);
        } else {
          a_accumulator.AccumulateFallbackTile(center);
        }
      }
    }
    return;
  }
  // The centres of the outermost quarter tiles.
  for (int32_t row = 8 * height - 1; row >= 1; row -= 2) {
    for (int32_t column = 8 * width - 1; column >= 1; column -= 2) {
      if (row != 8 * height - 1 && row != 1 && column != 1 && column != 8 * width - 1) continue;
      a_accumulator.AccumulateBorderNode({FixedValue(at.X * 8 + column) * EIGHTH_TILE_SIZE, FixedValue::ZERO,
                                          FixedValue(at.Y * 8 + row) * EIGHTH_TILE_SIZE});
    }
  }
  for (int32_t column = 0; column < width; ++column) {
    for (int32_t row = 0; row < height; ++row) {
      const IntVector2 node = GridData::ConvertTilePositionToGraphPosition(at + IntVector2(column, row));
      a_accumulator.AccumulateFallbackTile(GridData::PathGridToWorldCoordinates(node).x_y());
    }
  }
}

bool BuildingInstance::FindClosestBorderNode(const NodePassageRules& a_rules, const GridData* /*a_grid*/,
                                             FixedVector2 a_position, FixedVector2& a_found) const {
  ClosestNodeSelector selector;
  selector.Init(a_position, a_found);
  GetBorderNodes(a_rules.m_canUseIntermediateNodes, selector);
  if (selector.Found()) a_found = selector.FoundPos();
  return selector.Found();
}

void BuildingInstance::PopulateClearBorderNodes(std::vector<FixedVector3>& a_nodes,
                                                const NodePassageRules& a_rules) const {
  PopulateClearNodes collector;
  collector.Init(a_rules, *Game->CurrentTown->Data->Grid, a_nodes);
  GetBorderNodes(a_rules.m_canUseIntermediateNodes, collector);
}
void BuildingInstance::PopulateClearBorderNodes(std::unordered_set<FixedVector3>& a_nodes,
                                                const NodePassageRules& a_rules) const {
  PopulateClearNodes collector;
  collector.Init(a_rules, *Game->CurrentTown->Data->Grid, a_nodes);
  GetBorderNodes(a_rules.m_canUseIntermediateNodes, collector);
}

FixedVector3 BuildingInstance::GetRandomBorderNode(const NodePassageRules& a_rules) const {
  RandomNodeSelector selector(a_rules, *Game->CurrentTown->Data->Grid, *Game->Random);
  GetBorderNodes(a_rules.m_canUseIntermediateNodes, selector);
  return selector.SelectNode();
}

const BuildingInstance::Node& BuildingInstance::GetNode(const std::vector<Node>& a_list, int32_t a_index) const {
  const bool isThere = a_index >= 0 && a_index < static_cast<int32_t>(a_list.size());
  return isThere ? a_list[static_cast<size_t>(a_index)] : m_homeNode;
}

}  // namespace qorv
