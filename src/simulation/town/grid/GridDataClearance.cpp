// Checks where units can stand, walk and shoot, and finds the nearest valid position.
#include <algorithm>
#include <array>

#include "foundation/collections/StableSort.h"
#include "foundation/types/QuickAs.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/navigation/NodePassageRules.h"
#include "simulation/units/navigation/QuadNavTree.h"

namespace qorv {

bool GridData::IsNodeClear(FixedVector3 a_position, const NodePassageRules& a_rules) const {
  const QuadNode* leaf = m_quadNavTree->GetLeafNode(QuadPoint(a_position));
  return leaf && leaf->Size() >= a_rules.MinNodeSize() &&
         leaf->GetBlockedState(a_rules.GetOpenFlags(), a_rules.GetBlockedFlags()) == BlockState::Open;
}

bool GridData::FindReachablePosition(const NodePassageRules& a_rules, FixedVector2& a_position,
                                     IntVector2& a_pathNode) const {
  const QuadNode* leaf = m_quadNavTree->GetLeafNode(QuadPoint(a_position));
  if (leaf && leaf->GetBlockedState(a_rules.GetOpenFlags(), a_rules.GetBlockedFlags()) == BlockState::Open) return true;

  bool isBlocked = true;
  bool retest = false;
  if (auto* building = QuickAs<BuildingTileOccupant>(GetOccupant(ConvertGraphPositionToTilePosition(a_pathNode)))) {
    retest = a_rules.m_canUseIntermediateNodes;
    isBlocked = building->FindReachablePosition(*this, a_rules, a_position, a_pathNode, retest);
  }
  if (retest) {
    // The position was moved into an adjacent building. If that one has a skirt, its edge may be free.
    const IntVector2 tile = WorldToGridCoordinatesFloorInt(a_position.x.ToFloat(), a_position.y.ToFloat());
    const auto* neighbor = QuickAs<BuildingTileOccupant>(GetOccupant(tile));
    if (neighbor && neighbor->Template() && neighbor->Template()->m_hasSkirt) {
      return FindReachablePosition(a_rules, a_position, a_pathNode);
    }
  }
  return !isBlocked;
}

bool GridData::IsLineClearSimple(const NodePassageRules& a_rules, IntVector2 a_node0, IntVector2 a_node1) const {
  return m_quadNavTree->IsLineOfSight(QuadPoint(PathGridToWorldCoordinates(a_node0)),
                                      QuadPoint(PathGridToWorldCoordinates(a_node1)), a_rules);
}

TileOccupant* GridData::GetPathBlocker(IntVector2 a_blockedNode) const {
  return GetOccupant((a_blockedNode.X - 1) / 2, (a_blockedNode.Y - 1) / 2);
}

// Does not change a_blocker if the line is clear.
bool GridData::IsLineClear(const NodePassageRules& a_rules, FixedVector3 a_start, FixedVector3 a_end,
                           TileOccupant*& a_blocker) const {
  QuadPoint blocked;
  if (m_quadNavTree->IsLineOfSight(QuadPoint(a_start), QuadPoint(a_end), a_rules, blocked)) return true;
  a_blocker = GetOccupantAtPosition(static_cast<FixedVector3>(blocked));
  return false;
}

bool GridData::IsAttackPathClear(const NodePassageRules& a_rules, FixedVector3 a_start, FixedVector3 a_end,
                                 TileOccupant*& a_blocker) const {
  a_blocker = nullptr;
  NodePassageRules rules = a_rules;
  rules.m_ignoreGates = false;
  return IsLineClear(rules, a_start, a_end, a_blocker) || !a_blocker;
}
bool GridData::IsAttackPathClearSimple(const NodePassageRules& a_rules, FixedVector3 a_start,
                                       FixedVector3 a_end) const {
  TileOccupant* blocker;
  return IsAttackPathClear(a_rules, a_start, a_end, blocker);
}

bool GridData::IsWalkingPathClear(const NodePassageRules& a_rules, FixedVector3 a_start, FixedVector3 a_end,
                                  TileOccupant*& a_blocker) const {
  a_blocker = nullptr;
  FixedVector3 direction = a_end - a_start;
  direction.Normalize();
  const FixedVector3 side = FixedVector3(direction.z, FixedValue::ZERO, -direction.x) * FixedValue::TWO;
  for (const FixedVector3 offset : {FixedVector3(), side, FixedVector3() - side}) {
    IsLineClear(a_rules, a_start + offset, a_end + offset, a_blocker);
    if (QuickAs<BuildingTileOccupant>(a_blocker)) return false;
  }
  return true;
}
bool GridData::IsWalkingPathClear(const NodePassageRules& a_rules, FixedVector3 a_start, FixedVector3 a_end) const {
  TileOccupant* blocker;
  return IsWalkingPathClear(a_rules, a_start, a_end, blocker);
}

bool GridData::IsPositionClear(const NodePassageRules& a_rules, FixedVector3 a_position, FixedVector3 a_otherPosition,
                               TileOccupant*& a_blocker, bool a_checkLOS) const {
  a_blocker = nullptr;
  FixedVector2 position = a_position.xz();
  IntVector2 node;
  FindClosestNode(position, node);
  if (FindReachablePosition(a_rules, position, node)) return true;

  // Find the nearest adjacent building. With a_checkLOS, prefer those with a clear path.
  const IntVector2 tile = ConvertGraphPositionToTilePosition(node);
  TileOccupant* anyNearest = nullptr;
  FixedValue anyBest = FixedValue::MaxValue;
  FixedValue seenBest = FixedValue::MaxValue;
  for (const IntVector2 offset : {IntVector2(1, 0), {-1, 0}, {0, 1}, {0, -1}}) {
    auto* building = QuickAs<BuildingTileOccupant>(GetOccupant(tile + offset));
    if (!building || !building->BuildingInstance()) continue;
    const FixedValue distance = building->BuildingInstance()->SqrDistanceFromPoint(a_otherPosition);
    if (distance < anyBest) {
      anyNearest = building;
      anyBest = distance;
    }
    const bool isSeen =
        a_checkLOS && IsWalkingPathClear(a_rules, a_position, GetAdjacentPosition(a_position, tile + offset));
    if (isSeen && distance < seenBest) {
      a_blocker = building;
      seenBest = distance;
    }
  }
  if (!a_blocker) a_blocker = anyNearest;
  return false;
}

FixedVector3 GridData::GetAdjacentPosition(FixedVector3 a_position, IntVector2 a_tile) {
  return GetAdjacentPosition(a_position, GenerateGridToWorldCoordinates(a_tile).x_y());
}
FixedVector3 GridData::GetAdjacentPosition(FixedVector3 a_position, FixedVector3 a_worldPosition) {
  FixedVector3 direction = a_position - a_worldPosition;
  direction.Normalize();
  return a_worldPosition + direction * 11.0f;
}

FixedVector3 GridData::GetNearestOpenNodePosition(FixedVector3 a_position) const {
  const auto isOpen = [](const QuadNode& a_node) {
    return a_node.GetBlockedState(LeafFlags::DefaultOpen, LeafFlags::DefaultBlocked) == BlockState::Open;
  };
  QuadNode* leaf = m_quadNavTree->GetLeafNode(QuadPoint(a_position));
  if (!leaf || isOpen(*leaf)) return a_position;
  const QuadNode* nearest = nullptr;
  FixedValue best = FixedValue::MaxValue;
  for (const QuadNode* neighbor : leaf->GetNeighbors(m_quadNavTree->NeighborListWorkspace)) {
    const FixedValue distance = (neighbor->Position() - QuadPoint(a_position)).SqrMagnitude();
    if (!isOpen(*neighbor) || distance >= best) continue;
    nearest = neighbor;
    best = distance;
  }
  return nearest ? static_cast<FixedVector3>(nearest->Position()) : a_position;
}

// Returns the nearest open leaf within three rings of cells, or null.
static const QuadNode* FindOpenLeafNear(const QuadNavTree& a_tree, QuadPoint a_point, LeafFlags a_open,
                                        LeafFlags a_blocked) {
  const int32_t column = std::clamp(a_tree.LeafGridX(a_point.x), 0, a_tree.Width - 1);
  const int32_t row = std::clamp(a_tree.LeafGridY(a_point.y), 0, a_tree.Height - 1);
  const QuadNode* nearest = nullptr;
  FixedValue best = FixedValue::MaxValue;
  for (int32_t ring = 1; ring <= 3 && !nearest; ++ring) {
    for (int32_t x = -ring; x <= ring; ++x) {
      for (int32_t y = -ring; y <= ring; ++y) {
        const bool isEdge = x == -ring || x == ring || y == -ring || y == ring;
        const QuadNode* leaf = isEdge ? a_tree.LeafGrid(column + x, row + y) : nullptr;
        if (!leaf || leaf->GetBlockedState(a_open, a_blocked) != BlockState::Open) continue;
        const FixedValue distance = (leaf->Position() - a_point).SqrMagnitude();
        if (distance >= best) continue;
        nearest = leaf;
        best = distance;
      }
    }
  }
  return nearest;
}

bool GridData::CalculateObstaclePushVector(FixedValue a_radius, FixedVector3 a_position,
                                           const NodePassageRules& a_rules, FixedVector2 a_direction,
                                           FixedVector2& a_push) const {
  a_push.ToZero();
  const LeafFlags open = a_rules.GetOpenFlags();
  const LeafFlags blocked = a_rules.GetBlockedFlags();
  QuadPoint point(a_position);
  QuadNode& leaf = *m_quadNavTree->GetLeafNode(point);
  const bool isInside = leaf.GetBlockedState(open, blocked) != BlockState::Open;
  if (isInside) {
    const QuadNode* goal = FindOpenLeafNear(*m_quadNavTree, point, open, blocked);
    if (!goal) return false;
    FixedVector2 inward(leaf.Position() - point);
    inward.Normalize();
    const QuadPoint start = point + QuadPoint(inward) * QuadNavTree::NUDGE_AMT;
    const FixedRay ray(start, goal->Position() - start);
    QuadPoint normal = ray.direction;
    FixedValue distance = a_radius;
    QuadNode::WallDir wall;
    FixedValue when;
    if (leaf.GetWallHitInterior(ray, wall, when)) {
      const FixedPlane plane = leaf.Wall()[static_cast<size_t>(wall)];
      const FixedValue depth = plane.GetDistanceToPoint(point);
      // A unit that was moving through this side is pushed back.
      const bool turnsBack = FixedVector2::Dot(a_direction, static_cast<FixedVector2>(plane.normal)) > FixedValue::ZERO;
      normal = turnsBack ? -plane.normal : plane.normal;
      distance = turnsBack ? a_radius + (m_quadNavTree->QuadSize + depth) : a_radius - depth;
    }
    a_push = static_cast<FixedVector2>(normal * distance);
    point = point + QuadPoint(a_push);
  }
  QuadPoint further;
  const bool isPushed = m_quadNavTree->CalculateObstaclePushVector(a_radius, point, open, blocked, further);
  a_push += static_cast<FixedVector2>(further);
  return isPushed || isInside;
}

void GridData::RadialTileSearch(IntVector2 a_center, int32_t a_startWidth, int32_t a_startHeight,
                                FixedVector2 a_sortPoint, const TileTest& a_test) const {
  if (!a_test) return;
  const auto distance = [&](IntVector2 a_tile) {
    const FixedVector2 corner(FixedValue(a_tile.X) * TILE_SIZE, FixedValue(a_tile.Y) * TILE_SIZE);
    return FixedVector2::Distance(corner, a_sortPoint);
  };
  const int32_t rings = std::max(m_validTileMaxX, m_validTileMaxY) / 2;
  std::vector<IntVector2> tiles;
  for (int32_t ring = 0; ring <= rings; ++ring) {
    const int32_t width = ring + a_startWidth;
    const int32_t height = ring + a_startHeight;
    tiles.clear();
    for (int32_t x = width; x >= -width; --x) {
      for (int32_t y = height; y >= -height; --y) {
        const bool isEdge = x == width || x == -width || y == height || y == -height;
        if (isEdge) tiles.push_back(a_center + IntVector2(x, y));
      }
    }
    StableSort(tiles, [&](IntVector2 a, IntVector2 b) { return (distance(a) - distance(b)).ToInt(); });
    if (a_test(tiles)) return;
  }
}

FixedVector3 GridData::FindValidSpawnPosition(const NodePassageRules& a_rules, FixedVector3 a_position,
                                              bool a_exhaustiveSearch) const {
  FixedVector2 position = a_position.xz();
  IntVector2 node;
  FindClosestNode(position, node);
  if (!FindReachablePosition(a_rules, position, node) && a_exhaustiveSearch) {
    const IntVector2 center((node.X - 1) / 2, (node.Y - 1) / 2);
    RadialTileSearch(center, 1, 1, position, [&](const std::vector<IntVector2>& a_tiles) {
      for (const IntVector2 tile : a_tiles) {
        const FixedVector3 at = GridToWorldCoordinatesCentered(tile);
        if (!IsNodeClear(at, a_rules)) continue;
        position = at.xz();
        return true;
      }
      return false;
    });
  }
  return position.x_y();
}

}  // namespace qorv
