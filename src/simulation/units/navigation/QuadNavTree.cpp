#include "simulation/units/navigation/QuadNavTree.h"

#include <algorithm>
#include <bit>
#include <utility>

#include "foundation/math/FixedMath.h"
#include "simulation/units/navigation/PathWindow.h"

namespace qorv {

static constexpr size_t c_workspaceSize = 128;
static constexpr int c_maxPushRounds = 20;

QuadNavTree::QuadNavTree() {
  NeighborListWorkspace.reserve(c_workspaceSize);
  m_obstacleWorkspace.reserve(c_workspaceSize);
}
QuadNavTree::~QuadNavTree() {
  QuadNode::ReturnNodeToPool(Root);
}

int32_t QuadNavTree::NextPowerOf2(int32_t a_value) {
  int32_t power = 1;
  while (power < a_value && power < 1 << 30) power *= 2;
  return power;
}

void QuadNavTree::Initialize(const QuadBounds& a_bounds, bool a_allowDiagonalPathing, FixedValue a_quadSize,
                             int32_t a_width, int32_t a_height) {
  Finalized = false;
  AllowDiagonalPathing = a_allowDiagonalPathing;
  QuadSize = a_quadSize;
  const auto divisor = static_cast<uint64_t>(QuadSize.m_rawValue);
  m_inverseShift = 31 + std::bit_width(divisor);
  m_inverseQuadSize = ((uint64_t{1} << m_inverseShift) + divisor - 1) / divisor;
  HalfQuadSize = QuadSize * FixedValue::POINTFIVE;
  QuadNudgeAmount = QuadSize * NUDGE_AMT;

  Width = Height = std::max(NextPowerOf2(a_width), NextPowerOf2(a_height));
  m_leafGrid.assign(static_cast<size_t>(Width) * static_cast<size_t>(Height), nullptr);
  m_ground.assign(m_leafGrid.size(), {});
  m_lines.assign(c_lines, {});
  m_blocks = (Width + c_blockSize - 1) / c_blockSize;
  m_lastChanges.assign(static_cast<size_t>(m_blocks) * static_cast<size_t>(m_blocks), 0);

  QuadPoint center = a_bounds.center;
  if (a_width % 2 != 0) center.x += HalfQuadSize;
  if (a_height % 2 != 0) center.y += HalfQuadSize;
  const FixedValue side = FixedValue(static_cast<float>(Width)) * QuadSize;
  Bounds = QuadBounds::FromCenterSize(center, {side, side});
  m_edges.clear();
  for (int32_t i = 0; i <= Width; ++i) {
    const FixedValue offset = QuadSize * FixedValue(i);
    m_edges.push_back(Bounds.min + QuadPoint(offset, offset));
  }

  QuadNode::ReturnNodeToPool(Root);
  Root = QuadNode::Create(this, nullptr, Bounds, QuadNode::Quadrant::Root, LeafType::Empty);
}

void QuadNavTree::PostInitialize() {
  Finalized = true;
  Root->InitializeGridNodes();
  RebuildZones();
}

// --- Leaf grid ---

void QuadNavTree::SetLeafNodes(QuadNode& a_node) {
  const Ground ground{a_node.LeafNodeFlags(), static_cast<uint8_t>(std::countr_zero(unsigned(a_node.CellCount)))};
  for (int32_t i = 0; i < a_node.CellCount; ++i) {
    const auto first = static_cast<ptrdiff_t>(Index(a_node.FirstColumn + i, a_node.FirstRow));
    std::fill_n(m_leafGrid.begin() + first, a_node.CellCount, &a_node);
    std::fill_n(m_ground.begin() + first, a_node.CellCount, ground);
  }
}

void QuadNavTree::GetNeighbors(QuadNode::List& a_list, const QuadNode& a_node) const {
  a_list.clear();
  const int32_t left = a_node.FirstColumn;
  const int32_t bottom = a_node.FirstRow;
  const int32_t right = left + a_node.CellCount;  // first column beyond the node; top is the first row beyond it
  const int32_t top = bottom + a_node.CellCount;
  const int32_t corner = AllowDiagonalPathing ? 1 : 0;
  const auto look = [&](int32_t a_column, int32_t a_row) -> const QuadNode* {
    QuadNode* leaf = LeafGrid(a_column, a_row);
    // A leaf can only be repeated directly or at the very end.
    if (leaf && (a_list.empty() || (leaf != a_list.front() && leaf != a_list.back()))) a_list.push_back(leaf);
    return leaf;
  };

  for (int32_t column = left - corner; column < right;) {
    const QuadNode* leaf = look(column, top);
    column = leaf ? leaf->FirstColumn + leaf->CellCount : column + 1;
  }
  for (int32_t row = top - 1 + corner; row >= bottom;) {
    const QuadNode* leaf = look(right, row);
    row = leaf ? leaf->FirstRow - 1 : row - 1;
  }
  for (int32_t column = right - 1 + corner; column >= left;) {
    const QuadNode* leaf = look(column, bottom - 1);
    column = leaf ? leaf->FirstColumn - 1 : column - 1;
  }
  for (int32_t row = bottom - corner; row < top;) {
    const QuadNode* leaf = look(left - 1, row);
    row = leaf ? leaf->FirstRow + leaf->CellCount : row + 1;
  }
}

// --- Changes and zones ---

void QuadNavTree::NoteChange(const QuadNode& a_node) {
  ++Changes;
  const int32_t endColumn = (a_node.FirstColumn + a_node.CellCount - 1) / c_blockSize;
  const int32_t endRow = (a_node.FirstRow + a_node.CellCount - 1) / c_blockSize;
  for (int32_t column = a_node.FirstColumn / c_blockSize; column <= endColumn; ++column) {
    for (int32_t row = a_node.FirstRow / c_blockSize; row <= endRow; ++row) {
      m_lastChanges[static_cast<size_t>(column * m_blocks + row)] = Changes;
    }
  }
}

bool QuadNavTree::HasChangedSince(uint32_t a_changes, const GroundArea& a_area) const {
  if (a_changes == Changes) return false;
  const auto block = [this](int32_t a_cell) { return std::clamp(a_cell, 0, Width - 1) / c_blockSize; };
  const int32_t endColumn = block(LeafGridX(a_area.max.x));
  const int32_t firstRow = block(LeafGridY(a_area.min.y));
  const int32_t endRow = block(LeafGridY(a_area.max.y));
  for (int32_t column = block(LeafGridX(a_area.min.x)); column <= endColumn; ++column) {
    for (int32_t row = firstRow; row <= endRow; ++row) {
      if (m_lastChanges[static_cast<size_t>(column * m_blocks + row)] > a_changes) return true;
    }
  }
  return false;
}

void QuadNavTree::BottomUpMergeTest(QuadPoint a_startPoint, QuadPoint a_endPoint) {
  const int32_t endColumn = std::min(LeafGridX(a_endPoint.x), Width - 1);
  const int32_t endRow = std::min(LeafGridY(a_endPoint.y), Height - 1);
  for (int32_t column = std::max(LeafGridX(a_startPoint.x), 0); column <= endColumn; ++column) {
    for (int32_t row = std::max(LeafGridY(a_startPoint.y), 0); row <= endRow; ++row) {
      if (QuadNode* leaf = LeafGrid(column, row)) leaf->BottomUpMerge();
    }
  }
}

QuadZone* QuadNavTree::CreateZone(QuadZone::EType a_type) {
  const int32_t id = GetNewZoneId();
  return &Zones.emplace_back(QuadZone{id, id, a_type});
}

void QuadNavTree::ReassignZones(const QuadZone& a_changeToZone, int32_t a_zoneIdToChange) {
  for (QuadZone& zone : Zones) {
    if (zone.Id == a_zoneIdToChange) zone.ReassignTo(a_changeToZone);
  }
}

bool QuadNavTree::CanNavigateBetween(QuadPoint a_position1, QuadPoint a_position2, QuadZone::EType a_zoneType) {
  if (!std::exchange(m_areZonesCurrent, true)) {
    LastZoneIdAssigned = 0;
    Root->ClearZones();
    Zones.clear();
    Root->AssignZones();
  }
  const QuadNode* node1 = GetLeafNode(a_position1);
  const QuadNode* node2 = GetLeafNode(a_position2);
  const QuadZone* zone1 = node1 ? node1->GetZone(a_zoneType) : nullptr;
  const QuadZone* zone2 = node2 ? node2->GetZone(a_zoneType) : nullptr;
  return zone1 && zone2 && zone1->Id == zone2->Id;
}

bool QuadNavTree::IsJoinedWithin(const PathWindow& a_window, QuadPoint a_position1, QuadPoint a_position2,
                                 const NodePassageRules& a_rules, GroundArea& a_searched) {
  const LeafFlags open = a_rules.GetOpenFlags();
  const LeafFlags blocked = a_rules.GetBlockedFlags();
  const QuadNode* const goal = GetLeafNode(a_position2);
  const auto sqrDistance = [goal](const QuadNode& a_node) {
    const int64_t x = int64_t{a_node.Bounds.center.x.m_rawValue} - goal->Bounds.center.x.m_rawValue;
    const int64_t y = int64_t{a_node.Bounds.center.y.m_rawValue} - goal->Bounds.center.y.m_rawValue;
    return x * x + y * y;
  };
  QuadNode* node = GetLeafNode(a_position1);
  const int64_t flood = --m_lastFlood;
  node->AddToOpenList(flood, nullptr);
  m_floodWorkspace.clear();
  while (node != goal) {
    int64_t best = INT64_MAX;
    a_searched.Add(node->Bounds.min, node->Bounds.max);
    for (QuadNode* next : node->GetNeighbors(NeighborListWorkspace)) {
      if (next == goal) return true;
      if (next->IsMarked(flood)) continue;
      next->AddToOpenList(flood, nullptr);
      const bool isOpen = next->GetBlockedState(open, blocked) == BlockState::Open;
      if (!isOpen || !a_window.MayTouch(next->Bounds)) continue;
      // The neighbour that is closest to the goal must be the last one. It is examined next, and usually leads there.
      m_floodWorkspace.push_back(next);
      const int64_t distance = sqrDistance(*next);
      if (distance >= best) std::swap(m_floodWorkspace.back(), m_floodWorkspace.end()[-2]);
      best = std::min(best, distance);
    }
    if (m_floodWorkspace.empty()) return false;
    node = m_floodWorkspace.back();
    m_floodWorkspace.pop_back();
  }
  return true;
}

// --- Lines of sight ---

bool QuadNavTree::IsLineOfSight(QuadPoint a_position1, QuadPoint a_position2, const NodePassageRules& a_rules) const {
  QuadPoint blockedPosition;
  return IsLineOfSight(a_position1, a_position2, a_rules, blockedPosition);
}

bool QuadNavTree::IsLineOfSight(QuadPoint a_position1, QuadPoint a_position2, const NodePassageRules& a_rules,
                                QuadPoint& a_blockedPosition) const {
  const BlockState all = Root->GetBlockedState(a_rules.GetOpenFlags(), a_rules.GetBlockedFlags());
  if (all == BlockState::Open) return true;
  if (all == BlockState::Fully) {
    a_blockedPosition = Root->Position();
    return false;
  }
  NodeStep step;
  const bool isLine = FollowLine(a_position1, a_position2, a_rules, step);
  if (isLine && step.AtEnd && !step.Blocked) return true;
  a_blockedPosition = step.Point;
  return isLine && step.AtEnd;
}

bool QuadNavTree::FollowLine(QuadPoint a_from, QuadPoint a_to, const NodePassageRules& a_rules,
                             NodeStep& a_step) const {
  constexpr FixedValue c_beside = FixedValue::TWO;  // includes squares that touch the line
  const auto mix = [](uint32_t a_sum, FixedValue a_value) {
    return (a_sum ^ static_cast<uint32_t>(a_value.m_rawValue)) * 0x9E3779B1u;
  };
  Line& line = m_lines[mix(mix(mix(mix(0, a_from.x), a_from.y), a_to.x), a_to.y) >> 16 & (c_lines - 1)];
  GroundArea area{a_from, a_from};
  area.Add(a_to, a_to);
  const bool isKnown = line.isKnown && line.from == a_from && line.to == a_to && line.rules == a_rules &&
                       !HasChangedSince(line.ground, area.Widened(c_beside));
  if (!isKnown) {
    line = {a_from, a_to, a_rules, Finalized, false, Changes, {}};
    line.canBeFollowed = GetBlockingNode(a_from, a_to, a_rules, line.end);
  }
  line.ground = Changes;
  a_step = line.end;
  return line.canBeFollowed;
}

// Moves a coordinate away from the edges of a leaf, because points on an edge could belong to either side.
static void KeepOffEdges(FixedValue& a_value, FixedValue a_min, FixedValue a_max) {
  if (FixedMath::Abs(a_value - a_min) < QuadNavTree::NUDGE_AMT) a_value = a_min + QuadNavTree::DOUBLE_NUDGE_AMT;
  if (FixedMath::Abs(a_value - a_max) < QuadNavTree::NUDGE_AMT) a_value = a_max - QuadNavTree::DOUBLE_NUDGE_AMT;
}

bool QuadNavTree::GetBlockingNode(QuadPoint a_position1, QuadPoint a_position2, const NodePassageRules& a_rules,
                                  NodeStep& a_step) const {
  if (!Finalized) return false;
  const Square endSquare = SquareAt(a_position2.x, a_position2.y);
  const QuadPoint endMin = CornerOf(endSquare.column, endSquare.row);
  const QuadPoint endMax = CornerOf(endSquare.column + endSquare.cells, endSquare.row + endSquare.cells);
  QuadPoint end = a_position2;
  KeepOffEdges(end.x, endMin.x, endMax.x);
  KeepOffEdges(end.y, endMin.y, endMax.y);

  NodePassageRules rules = a_rules;
  LeafFlags open = rules.GetOpenFlags();
  LeafFlags blocked = rules.GetBlockedFlags();
  const auto isBlocked = [&](const Square& a_square) {
    return HasAny(a_square.flags, blocked) && !HasAny(a_square.flags, open);
  };
  Square current = SquareAt(a_position1.x, a_position1.y);
  a_step = {false, isBlocked(current), a_position1};
  if (a_step.Blocked) return false;
  if (current.cells == Width) return true;

  Square previous{-1, -1, 0, LeafFlags::Undefined};
  QuadPoint point = a_position1;
  while (true) {
    if (current == endSquare) {
      a_step.AtEnd = true;
      a_step.Blocked = isBlocked(endSquare);
      a_step.Point = end;
      return true;
    }
    FixedRay ray(point, end - point);
    a_step.Point = point;
    ray.origin = point - ray.direction;
    QuadNode::WallDir wall;
    FixedValue when;
    if (!QuadNode::GetWallHitInterior(CornerOf(current.column, current.row),
                                      CornerOf(current.column + current.cells, current.row + current.cells), ray, wall,
                                      when)) {
      return true;
    }
    const QuadPoint hit = ray.origin + ray.direction * when;
    const QuadPoint next = hit + ray.direction * QuadNudgeAmount;

    const Square nextSquare = SquareAt(next.x, next.y);
    if (a_rules.m_wallThreshold != 0) {
      const bool isInWall = HasAny(nextSquare.flags, LeafFlags::Wall | LeafFlags::Gate);
      rules = isInWall ? rules.ReduceWallThreshold(1) : a_rules;
      open = rules.GetOpenFlags();
      blocked = rules.GetBlockedFlags();
    }
    a_step.Point = next;
    a_step.Blocked = isBlocked(nextSquare);
    if (nextSquare == previous || nextSquare == current || a_step.Blocked) return true;
    point = next;

    if (!AllowDiagonalPathing) {
      const auto isOther = [&](const Square& a_square) {
        return isBlocked(a_square) && !(a_square == current) && !(a_square == nextSquare);
      };
      const Square beside1 = SquareAt(next.x, hit.y - ray.direction.y);
      if (isOther(beside1)) {
        const Square beside2 = SquareAt(hit.x - ray.direction.x, next.y);
        if (!(beside1 == beside2) && isOther(beside2)) return false;
      }
    }
    previous = current;
    current = nextSquare;
  }
}

// --- Pushing ---

// The first edge of the leaf that touches the circle pushes it away from the centre of the leaf. Returns false if no
// edge touches it.
static bool PushOffLeaf(QuadNode& a_leaf, FixedValue a_radius, QuadPoint a_point, QuadPoint& a_push) {
  for (const QuadNode::LineSegment& segment : a_leaf.Segment()) {
    if (!segment.SegmentCircle(a_point, a_radius, a_push) || a_push == QuadPoint::ZERO) continue;
    const QuadPoint center = a_leaf.Position();
    if ((a_point + a_push - center).SqrMagnitude() < (a_point - a_push - center).SqrMagnitude()) a_push = -a_push;
    return true;
  }
  return false;
}

bool QuadNavTree::IsFree(FixedValue a_radius, QuadPoint a_point, LeafFlags a_openFlags,
                         LeafFlags a_blockedFlags) const {
  if (!Finalized) return true;                               // the town is still loading
  const FixedValue reach = a_radius + FixedValue::POINTONE;  // the margin is for rounding errors
  const auto inside = [this](int32_t a_cell) { return std::clamp(a_cell, 0, Width - 1); };
  const int32_t endColumn = inside(LeafGridX(a_point.x + reach));
  const int32_t endRow = inside(LeafGridY(a_point.y + reach));
  for (int32_t column = inside(LeafGridX(a_point.x - reach)); column <= endColumn; ++column) {
    for (int32_t row = inside(LeafGridY(a_point.y - reach)); row <= endRow; ++row) {
      const LeafFlags flags = m_ground[Index(column, row)].flags;
      if (HasAny(flags, a_blockedFlags) || !HasAny(flags, a_openFlags)) return false;
    }
  }
  return true;
}

bool QuadNavTree::CalculateObstaclePushVector(FixedValue a_radius, QuadPoint a_point, LeafFlags a_openFlags,
                                              LeafFlags a_blockedFlags, QuadPoint& a_push) {
  a_push = QuadPoint::ZERO;
  bool found = false;
  QuadPoint point = a_point;
  for (int round = 0; round < c_maxPushRounds; ++round) {
    const QuadBounds box = QuadBounds::FromCenterExtent(point, {a_radius, a_radius});
    QuadNode& here = *GetLeafNode(point);
    if (here.Bounds.Surrounds(box)) break;  // no neighbour touches it
    bool moved = false;
    for (QuadNode* leaf : here.GetNeighbors(m_obstacleWorkspace)) {
      if (leaf->GetBlockedState(a_openFlags, a_blockedFlags) == BlockState::Open) continue;
      QuadPoint push;
      if (!leaf->Bounds.Intersects(box) || !PushOffLeaf(*leaf, a_radius, point, push)) continue;
      point = point + push;
      a_push = a_push + push;
      found = moved = true;
    }
    if (!moved) break;
  }
  return found;
}

}  // namespace qorv
