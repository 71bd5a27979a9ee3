// QuadPath: converts the nodes of a found path to the points that a unit walks along.
#include <algorithm>

#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/navigation/PathWindow.h"
#include "simulation/units/navigation/QuadNavTree.h"
#include "simulation/units/navigation/QuadPathLists.h"

namespace qorv {

static constexpr int32_t c_pushedSegments = 5;
static constexpr int32_t c_maxPushSamples = 15;

// Checks the path without polishing it, which would take longer than the search. Polishing only removes points, and
// moves the start depending on the next point that is left (see FlattenPath). So every point, and the start that
// results from it, must be in the window. Returns false in case of doubt.
bool QuadPath::StaysWithin(const PathWindow& a_window, const Request& a_request, const PathValue& a_last) const {
  const auto holds = [&](QuadPoint a_point) { return a_window.Holds(static_cast<FixedVector2>(a_point)); };
  if (!a_last.Parent) return false;
  const PathValue* firstStep = &a_last;
  while (firstStep->Parent->Parent) firstStep = firstStep->Parent;
  const QuadPoint start = firstStep->Parent->Position;
  if (IsWall(*firstStep->Parent->Node, a_request.rules) || !holds(start)) return false;

  const auto isGood = [&](QuadPoint a_point) {
    return holds(a_point) && holds(FindStartExit(*firstStep->Node, start, a_point));
  };
  for (const PathValue* value = &a_last; value->Parent; value = value->Parent) {
    if (!isGood(value->Position)) return false;
  }
  return isGood(a_request.end);
}

void QuadPath::PolishTravelPath(const Request& a_request, PathValue* a_pathToFollow,
                                std::vector<PathPoint>& a_outPath) {
  PathValue* const end = m_lists->PopPathValue(a_pathToFollow, m_navTree->GetLeafNode(a_request.end), a_request.end);
  // Reverse the list, which leads from the end to the start.
  PathValue* first = nullptr;
  for (PathValue* value = end; value;) {
    PathValue* const before = value->Parent;
    value->Parent = first;
    value->Child = before;
    first = value;
    value = before;
  }
  if (first->Parent) FlattenPath(a_request, *first, *end);
  if (a_request.radius > FixedValue::ZERO) PushFromObstacles(a_request, *first);
  EmitPoints(a_request, *first, a_outPath);
}

// Moves the start to the position where the unit leaves the first node on the way to the next point that is left.
void QuadPath::FlattenPath(const Request& a_request, PathValue& a_first, PathValue& a_end) {
  const QuadPoint start = a_first.Position;
  const QuadPoint firstStep = a_first.Parent->Position;
  RemoveLineOfSightNodes(a_request, a_first, a_end);
  const QuadPoint target = a_first.Parent ? a_first.Parent->Position : firstStep;

  QuadNode* leaf = m_navTree->GetLeafNode(firstStep);
  if (a_request.rules.m_wallThreshold >= 1) leaf = leaf->AtLeastTile();
  a_first.Position = FindStartExit(*leaf, start, target);
}

QuadPoint QuadPath::FindStartExit(const QuadNode& a_firstStep, QuadPoint a_start, QuadPoint a_target) {
  const FixedRay ray(a_start, a_target - a_start);
  QuadNode::WallDir wall;
  FixedValue distance;
  return a_firstStep.GetWallHitExterior(ray, wall, distance) ? a_start + ray.direction * distance : a_start;
}

void QuadPath::RemoveLineOfSightNodes(const Request& a_request, PathValue& a_first, PathValue& a_end) {
  if (!a_first.Parent || !a_first.Parent->Parent) return;
  NodePassageRules currentRules = a_request.rules;
  m_forwardRemover.Init(&a_first);
  m_backwardRemover.Init(&a_end);
  bool isForward = true;
  while (!m_forwardRemover.IsDone() && !m_backwardRemover.IsDone()) {
    LOSNodeRemover& remover = isForward ? m_forwardRemover : m_backwardRemover;
    remover.Advance(*m_navTree, a_request.rules, a_request.preferRoads, currentRules);
    isForward = !isForward;
  }
}

void QuadPath::LOSNodeRemover::Init(PathValue* a_startPoint) {
  m_lastUsed = a_startPoint->Position;
  m_pathIterator = a_startPoint->Next(m_parentIsNext);
  m_previousValue = a_startPoint;
  m_keptWallLastIter = false;
}

void QuadPath::LOSNodeRemover::Advance(const QuadNavTree& a_navTree, const NodePassageRules& a_rules,
                                       bool a_preferRoads, NodePassageRules& a_currentRules) {
  PathValue* const value = m_pathIterator;
  const QuadPoint position = value->Position;
  PathValue* const next = NextValue();
  m_pathIterator = next;

  bool retain = a_preferRoads && value->Node->LeafNodeType == LeafType::Road;
  if (a_rules.m_ignoreGates && value->Node->LeafNodeType == LeafType::Gate) {
    value->Action = PathAction::GateOpen;
    retain = true;
  }
  if (a_rules.m_wallThreshold >= 1) {
    if (IsWall(*value->Node, a_rules)) {
      m_keptWallLastIter = true;
      retain = true;
    } else if (m_keptWallLastIter && IsWall(*m_previousValue->Node, a_rules)) {
      // Keep the first open point behind a wall, unless it is the last one before an end that is close.
      m_keptWallLastIter = false;
      retain = next->Next(m_parentIsNext) || (next->Position - position).SqrMagnitude() > TILE_SIZE_SQR;
      a_currentRules = retain ? a_currentRules.ReduceWallThreshold(1) : a_rules;
    } else {
      m_keptWallLastIter = false;
    }
  }

  // Units jump only at the wall nodes of the path. Between other nodes, walls and gates block them.
  const bool jumps = IsWall(*m_previousValue->Node, a_rules) || IsWall(*next->Node, a_rules);
  const NodePassageRules rules = jumps ? a_currentRules : a_currentRules.WithWallThreshold(0);
  if (!retain && a_navTree.IsLineOfSight(m_lastUsed, next->Position, rules)) {
    m_previousValue->SetNext(m_parentIsNext, next);
    next->SetPrev(m_parentIsNext, m_previousValue);
  } else {
    m_previousValue = value;
    m_lastUsed = position;
  }
}

void QuadPath::PushFromObstacles(const Request& a_request, PathValue& a_first) {
  const FixedValue step = a_request.radius * FixedValue::POINTFIVE;
  const PathValue* const stop = MoveForward(&a_first, c_pushedSegments);
  int32_t total = 0;
  for (PathValue* node = &a_first; node != stop && node->Parent; node = node->Parent) {
    const QuadPoint base = node->Position;
    const QuadPoint segment = node->Parent->Position - base;
    const FixedValue length = segment.Magnitude();
    const int32_t count = (length / step).ToInt();
    if (count <= 0) continue;

    const QuadPoint delta = segment * (step / length);
    for (int32_t i = 0; i < count; ++i) {
      const QuadPoint sample = base + delta * FixedValue(i);
      QuadPoint push;
      m_navTree->CalculateObstaclePushVector(a_request.radius, sample, a_request.open, a_request.blocked, push);
      if (push == QuadPoint::ZERO) continue;
      const QuadPoint pushed = sample + push;
      if (i == 0) {
        node->Position = pushed;
      } else {
        PathValue* const added = m_lists->PopPathValue(node->Parent, m_navTree->GetLeafNode(pushed), pushed);
        node->Parent = added;
        node = added;
      }
    }
    total += count;
    if (total > c_maxPushSamples) return;
  }
}

PathValue* QuadPath::MoveForward(PathValue* a_node, int32_t a_count) {
  for (; a_count > 0 && a_node->Parent; --a_count) a_node = a_node->Parent;
  return a_node;
}

void QuadPath::EmitPoints(const Request& a_request, const PathValue& a_first, std::vector<PathPoint>& a_outPath) {
  const auto isWall = [&](const PathValue& a_value) { return IsWall(*a_value.Node, a_request.rules); };
  const PathValue* previous = nullptr;
  bool jumping = false;
  for (const PathValue* value = &a_first; value; value = value->Parent) {
    PathAction action = value->Action;
    GateTileOccupant* gate = nullptr;
    if (action == PathAction::GateOpen && a_request.grid) {
      gate = As<GateTileOccupant>(a_request.grid->GetOccupantAtPosition(static_cast<FixedVector3>(value->Position)));
    }

    if (isWall(*value)) {
      if (!previous) {
        a_outPath.emplace_back(a_request.start, PathAction::JumpStart);
      } else if (!jumping && a_outPath.back().m_action == PathAction::None) {
        a_outPath.back().m_action = PathAction::JumpStart;
      } else if (!jumping && a_outPath.back().m_action != PathAction::JumpStart) {
        PathPoint point = a_outPath.back();
        point.m_action = PathAction::JumpStart;
        a_outPath.push_back(std::move(point));
      }
      jumping = true;
    } else if (previous && isWall(*previous)) {
      jumping = false;
      const FixedVector2 last = a_outPath.back().m_pos;
      FixedVector2 way = static_cast<FixedVector2>(value->Position) - last;
      if (way.SqrMagnitude() > HALF_TILE_SIZE_SQR) {
        way.Normalize();
        a_outPath.emplace_back(last + way * HALF_TILE_SIZE, PathAction::JumpEnd);
      } else {
        action = PathAction::JumpEnd;
      }
    }
    a_outPath.emplace_back(value->Position, action, gate);
    previous = value;
  }
}

}  // namespace qorv
