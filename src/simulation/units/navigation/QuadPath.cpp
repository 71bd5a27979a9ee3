#include "simulation/units/navigation/QuadPath.h"

#include <fmt/format.h>

#include <mutex>

#include "simulation/units/navigation/QuadNavTree.h"
#include "simulation/units/navigation/QuadPathLists.h"

namespace qorv {

static int64_t s_pathFindID = 0;
static constexpr int32_t c_failuresUntilZones = 8;  // these take as long as rebuilding the zones

// Returns the buffers to the pool, even if a search throws.
class QuadPath::LentLists {
 public:
  explicit LentLists(QuadPath& a_path) : m_path(a_path) { m_path.m_lists = Lists::Pop(); }
  ~LentLists() { Lists::Push(std::move(m_path.m_lists)); }
  LentLists(const LentLists&) = delete;
  LentLists& operator=(const LentLists&) = delete;

 private:
  QuadPath& m_path;
};

QuadPath::QuadPath() = default;
QuadPath::~QuadPath() = default;

FixedValue QuadPath::DistanceApart(QuadPoint a_endPos, QuadPoint a_startPos) {
  return (a_endPos * INV_TILE_SIZE - a_startPos * INV_TILE_SIZE).Magnitude();
}
FixedValue QuadPath::DistanceApartSqr(QuadPoint a_endPos, QuadPoint a_startPos) {
  return (a_endPos * INV_TILE_SIZE - a_startPos * INV_TILE_SIZE).SqrMagnitude();
}

bool QuadPath::FindPath(QuadNavTree& a_navTree, QuadPoint a_startPosition, QuadPoint a_endPosition, bool a_preferRoads,
                        const NodePassageRules& a_rules, std::vector<PathPoint>& a_outPath, FixedValue a_radius,
                        const GridData* a_gridData, const PathWindow* a_window) {
  m_navTree = &a_navTree;
  const GroundArea everything{a_navTree.Bounds.min, a_navTree.Bounds.max};
  m_searched = everything;
  QuadNode* originNode = a_navTree.GetLeafNode(a_startPosition);
  QuadNode* goalNode = a_navTree.GetLeafNode(a_endPosition);
  if (!originNode || !goalNode) return false;
  if (a_rules.m_wallThreshold >= 1) {
    originNode = originNode->AtLeastTile();
    goalNode = goalNode->AtLeastTile();
  }

  const LeafFlags open = a_rules.m_ignoreGates ? LeafFlags::GateOpen : LeafFlags::DefaultOpen;
  const LeafFlags blocked = a_rules.m_ignoreGates ? LeafFlags::GateBlocked : LeafFlags::DefaultBlocked;
  const bool originOK = a_navTree.Root->CanStep(a_startPosition, open, blocked);
  const bool goalOK = a_navTree.Root->CanStep(a_endPosition, open, blocked);
  if (!originOK && !goalOK) return false;
  // Most paths that leave the window can be rejected here, because no open ground connects both ends within it. This
  // does not work for units that cross walls, or for large units, whose paths are moved away from obstacles.
  const bool isPlain = a_rules.m_wallThreshold == 0 && a_radius == FixedValue::ZERO;
  const PathWindow* const window = isPlain ? a_window : nullptr;
  if (window) {
    m_searched = {a_startPosition, a_startPosition};
    m_searched.Add(a_endPosition, a_endPosition);
    if (!a_navTree.IsJoinedWithin(*window, a_startPosition, a_endPosition, a_rules, m_searched)) return false;
  }
  // Zones reject impossible searches. Do not rebuild them for a search that is probably possible.
  const QuadZone::EType zone = a_rules.m_ignoreGates ? QuadZone::EType::Gate : QuadZone::EType::Default;
  const bool mayBeHopeless = !originOK || !goalOK || (!window && a_navTree.AreZonesCurrent());
  if (a_rules.m_wallThreshold <= 0 && mayBeHopeless) {
    const bool isGoalSolid = HasAny(goalNode->LeafNodeFlags(), LeafFlags::GateBlocked);  // solid ground has no zone
    // A unit on blocked ground next to the zone of the goal can still get there.
    if (isGoalSolid || (!a_navTree.CanNavigateBetween(a_startPosition, a_endPosition, zone) &&
                        (!goalOK || !originNode->HasSameZoneNeighbor(goalNode, zone)))) {
      m_searched = everything;
      return false;
    }
  }
  if (a_startPosition == a_endPosition) {
    a_outPath.emplace_back(a_startPosition);
    a_outPath.emplace_back(a_endPosition);
    return true;
  }

  const Request request{a_startPosition, a_endPosition, a_preferRoads, a_rules, open, blocked, a_radius, a_gridData};
  const LentLists lent(*this);
  PathValue* const last = Search(request, *originNode, *goalNode);
  if (last && window && StaysWithin(*window, request, *last)) {
    a_outPath.emplace_back(a_startPosition);
    a_outPath.emplace_back(a_endPosition);
    return true;
  }
  if (last) {
    PolishTravelPath(request, last, a_outPath);
  } else if (++m_failures % c_failuresUntilZones == 0) {
    a_navTree.CanNavigateBetween(a_startPosition, a_endPosition, zone);  // rebuilds the zones to reject such searches
  }
  return !a_outPath.empty();
}

// Returns the last entry of the path, or null if there is no path.
PathValue* QuadPath::Search(const Request& a_request, QuadNode& a_originNode, QuadNode& a_goalNode) {
  PathValue* const last = SearchWith(m_lists->openHeap, a_request, a_originNode, a_goalNode);
  if (!m_lists->openHeap.RanEmpty()) return last;
  m_lists->Clear();
  return SearchWith(m_lists->openList, a_request, a_originNode, a_goalNode);
}

template <class OpenList>
PathValue* QuadPath::SearchWith(OpenList& a_openList, const Request& a_request, QuadNode& a_originNode,
                                QuadNode& a_goalNode) {
  const int64_t id = s_pathFindID++;
  const NodePassageRules& rules = a_request.rules;
  const bool crossesWalls = rules.m_wallThreshold >= 1;

  PathValue* const first = m_lists->PopPathValue(nullptr, &a_originNode, a_request.start);
  first->m_key = FixedValue::ZERO;
  first->Rules = rules;
  a_openList.Add(first);
  a_originNode.AddToOpenList(id, first);

  while (a_openList.Count() > 0) {
    PathValue* const current = a_openList.PopEnd();
    QuadNode& node = *current->Node;
    node.RemoveFromOpenList();
    m_searched.Add(node.Bounds.min, node.Bounds.max);
    if (&node == &a_goalNode) return current;

    const bool canEnterWalls = current->Rules.m_wallThreshold >= 1;
    const LeafFlags open = canEnterWalls ? a_request.open | LeafFlags::Wall : a_request.open;
    const LeafFlags blocked =
        canEnterWalls ? a_request.blocked & (LeafFlags::Building | LeafFlags::Gate) : a_request.blocked;
    const bool isInWall = IsWall(node, rules);
    const QuadPoint direction = current->Parent ? node.Position() - current->Parent->Node->Position() : QuadPoint();

    for (const QuadNode::Neighbor& next : node.GetNeighborsWithDistance(m_navTree->NeighborListWorkspace)) {
      QuadNode& neighbor = crossesWalls ? *next.node->AtLeastTile() : *next.node;
      if (neighbor.IsInClosedList(id)) continue;

      // The first step starts at the position of the unit, not at the centre of the node.
      FixedValue step = next.distance;
      if (&node == &a_originNode) step = DistanceApart(current->Position, neighbor.Position());
      if (a_request.preferRoads && neighbor.LeafNodeType == LeafType::Road) step *= ROAD_COST;
      const FixedValue distanceFromStart = current->DistanceFromStart + step;
      PathValue* entry = neighbor.GetOpenListPV(id);
      if (entry && distanceFromStart >= entry->DistanceFromStart) continue;

      const bool isWall = IsWall(neighbor, rules);
      const bool isAccepted = neighbor.GetBlockedState(open, blocked) == BlockState::Open &&
                              (isInWall || isWall || neighbor.Size() >= rules.MinNodeSize()) &&
                              (!current->Parent || !isInWall || neighbor.Position() - node.Position() == direction);
      if (!isAccepted && !(crossesWalls && &neighbor == &a_goalNode)) continue;

      if (entry) {
        a_openList.Remove(entry);
        entry->Parent = current;
      } else {
        entry = m_lists->PopPathValue(current, &neighbor, neighbor.Position());
        entry->DistanceToEnd = DistanceApart(a_request.end, neighbor.Position());
        neighbor.AddToOpenList(id, entry);
      }
      entry->DistanceFromStart = distanceFromStart;
      entry->Rules = isWall ? current->Rules.ReduceWallThreshold(1) : rules;
      entry->UpdateSortKey();
      a_openList.Add(entry);
    }
    node.AddToClosedList();
  }
  return nullptr;
}

int32_t PathValue::CompareTo(const PathValue& a_other) const {
  if (m_key != a_other.m_key) return m_key < a_other.m_key ? 1 : -1;
  if (DistanceFromStart != a_other.DistanceFromStart) return DistanceFromStart < a_other.DistanceFromStart ? 1 : -1;
  return Index() - a_other.Index();
}

std::string PathValue::ToString() const {
  return fmt::format("{}>[s{}+e{}={} tot units]", Node->ToString(), DistanceFromStart.ToString(),
                     DistanceToEnd.ToString(), (DistanceFromStart + DistanceToEnd).ToString());
}

// --- Buffers ---

static std::mutex s_lock;
static std::vector<std::unique_ptr<QuadPath::Lists>> s_quadPathStack;

QuadPath::Lists::Lists() : m_pathValues(c_preparedValues), m_next(m_pathValues.begin()) {}

void QuadPath::Lists::Clear() {
  openHeap.Clear();
  openList.Clear();
  m_next = m_pathValues.begin();
}

std::unique_ptr<QuadPath::Lists> QuadPath::Lists::Pop() {
  const std::lock_guard guard(s_lock);
  if (s_quadPathStack.empty()) return std::make_unique<Lists>();
  std::unique_ptr<Lists> lists = std::move(s_quadPathStack.back());
  s_quadPathStack.pop_back();
  return lists;
}

void QuadPath::Lists::Push(std::unique_ptr<Lists> a_lists) {
  a_lists->Clear();
  const std::lock_guard guard(s_lock);
  s_quadPathStack.push_back(std::move(a_lists));
}

PathValue* QuadPath::Lists::PopPathValue(PathValue* a_parent, QuadNode* a_node, QuadPoint a_position) {
  if (m_next == m_pathValues.end()) {
    m_pathValues.emplace_back();
    m_next = std::prev(m_pathValues.end());
  }
  PathValue* const value = &*m_next++;
  value->Parent = a_parent;
  value->Node = a_node;
  value->Position = a_position;
  value->Action = PathAction::None;
  value->DistanceFromStart = value->DistanceToEnd = FixedValue::ZERO;
  return value;
}

}  // namespace qorv
