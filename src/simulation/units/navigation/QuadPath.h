// Finds a way on foot between two points of a town: an A* search over the leaves of the navigation tree, and then the
// polishing that leaves only the points that a walker needs (QuadPathPolish.cpp). Each town's grid owns one; units ask
// through GridData::GeneratePath.
//
// Costs are distances in tiles. Who may cross walls counts them: so many wall nodes in a row, straight on inside them.
#pragma once

#include <memory>
#include <vector>

#include "simulation/units/navigation/NodePassageRules.h"
#include "simulation/units/navigation/PathResult.h"
#include "simulation/units/navigation/QuadNode.h"

namespace qorv {

class GridData;
class PathWindow;

// An entry of the open list, and later a link of the path.
struct PathValue {
  PathValue* Parent = nullptr;  // where it was reached from; while the path is polished, the next one toward the end
  PathValue* Child = nullptr;
  QuadNode* Node = nullptr;
  QuadPoint Position;
  FixedValue DistanceFromStart;
  FixedValue DistanceToEnd;
  NodePassageRules Rules;
  PathAction Action = PathAction::None;
  FixedValue m_key;

  FixedValue Key() const { return m_key; }
  int32_t Index() const { return Node->Index(); }
  void UpdateSortKey() { m_key = DistanceFromStart + DistanceToEnd; }
  // The next one to expand comes last: smallest key, then smallest way from the start, then largest index.
  int32_t CompareTo(const PathValue& a_other) const;

  PathValue* Next(bool a_parentIsNext) const { return a_parentIsNext ? Parent : Child; }
  PathValue* Prev(bool a_parentIsNext) const { return a_parentIsNext ? Child : Parent; }
  void SetNext(bool a_parentIsNext, PathValue* a_value) { (a_parentIsNext ? Parent : Child) = a_value; }
  void SetPrev(bool a_parentIsNext, PathValue* a_value) { (a_parentIsNext ? Child : Parent) = a_value; }
  std::string ToString() const;
};

class QuadPath {
 public:
  class Lists;  // QuadPathLists.h

  static constexpr FixedValue ROAD_COST{0.375f};

  QuadPath();
  ~QuadPath();

  // Appends the points to a_outPath; false when there is no way. A radius above 0 keeps the beginning of the path that
  // far off obstacles. a_gridData tells which gates stand on it. Who only asks whether the path stays in a window gives
  // it: then the two ends may stand for a path that does.
  bool FindPath(QuadNavTree& a_navTree, QuadPoint a_startPosition, QuadPoint a_endPosition, bool a_preferRoads,
                const NodePassageRules& a_rules, std::vector<PathPoint>& a_outPath, FixedValue a_radius,
                const GridData* a_gridData, const PathWindow* a_window = nullptr);
  // On what the result of the last search depends: the nodes that it has left, and those beside them.
  GroundArea Searched() const { return m_searched.Widened(TILE_SIZE); }

  // In tiles.
  static FixedValue DistanceApart(QuadPoint a_endPos, QuadPoint a_startPos);
  static FixedValue DistanceApartSqr(QuadPoint a_endPos, QuadPoint a_startPos);
  static bool IsWall(const QuadNode& a_node, const NodePassageRules& a_rules) {
    const LeafFlags flags = a_node.LeafNodeFlags();
    return HasAny(flags, LeafFlags::Wall) || (HasAny(flags, LeafFlags::Gate) && !a_rules.m_ignoreGates);
  }

 private:
  // Takes entries out of a finished path whose neighbours see each other; one works from each end.
  class LOSNodeRemover {
   public:
    explicit LOSNodeRemover(bool a_parentIsNext) : m_parentIsNext(a_parentIsNext) {}
    void Init(PathValue* a_startPoint);
    void Advance(const QuadNavTree& a_navTree, const NodePassageRules& a_rules, bool a_preferRoads,
                 NodePassageRules& a_currentRules);
    PathValue* NextValue() const { return m_pathIterator->Next(m_parentIsNext); }
    bool IsDone() const { return !NextValue(); }

   private:
    bool m_parentIsNext;
    QuadPoint m_lastUsed;
    PathValue* m_pathIterator = nullptr;
    PathValue* m_previousValue = nullptr;
    bool m_keptWallLastIter = false;
  };

  class LentLists;
  struct Request {
    QuadPoint start;
    QuadPoint end;
    bool preferRoads;
    const NodePassageRules& rules;
    LeafFlags open;  // by the rules for gates alone
    LeafFlags blocked;
    FixedValue radius;
    const GridData* grid;
  };

  PathValue* Search(const Request& a_request, QuadNode& a_originNode, QuadNode& a_goalNode);
  template <class OpenList>
  PathValue* SearchWith(OpenList& a_openList, const Request& a_request, QuadNode& a_originNode, QuadNode& a_goalNode);

  bool StaysWithin(const PathWindow& a_window, const Request& a_request, const PathValue& a_last) const;
  void PolishTravelPath(const Request& a_request, PathValue* a_pathToFollow, std::vector<PathPoint>& a_outPath);
  void FlattenPath(const Request& a_request, PathValue& a_first, PathValue& a_end);
  static QuadPoint LeaveStart(const QuadNode& a_firstStep, QuadPoint a_start, QuadPoint a_target);
  void RemoveLineOfSightNodes(const Request& a_request, PathValue& a_first, PathValue& a_end);
  void PushFromObstacles(const Request& a_request, PathValue& a_first);
  static PathValue* MoveForward(PathValue* a_node, int32_t a_count);
  static void EmitPoints(const Request& a_request, const PathValue& a_first, std::vector<PathPoint>& a_outPath);

  QuadNavTree* m_navTree = nullptr;
  GroundArea m_searched;
  int32_t m_failures = 0;          // searches that found no way
  std::unique_ptr<Lists> m_lists;  // only during a search
  LOSNodeRemover m_forwardRemover{true};
  LOSNodeRemover m_backwardRemover{false};
};

}  // namespace qorv
