// Finds a walkable path between two points of a town: an A* search over the leaves of the navigation tree, followed by
// a step that removes all unnecessary points (QuadPathPolish.cpp). Each town's grid owns an instance. Units call
// GridData::GeneratePath.
//
// Costs are distances in tiles. Units that can cross walls may cross a limited number of adjacent wall nodes, and only
// in a straight line.
#pragma once

#include <memory>
#include <vector>

#include "simulation/units/navigation/NodePassageRules.h"
#include "simulation/units/navigation/PathResult.h"
#include "simulation/units/navigation/QuadNode.h"

namespace qorv {

class GridData;
class PathWindow;

// An entry of the open list, and later an element of the path.
struct PathValue {
  // The entry from which this one was reached. During polishing: the next entry towards the end.
  PathValue* Parent = nullptr;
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
  // The entry to expand next is sorted last. It has the smallest key, then the smallest distance from the start, then
  // the largest index.
  int32_t CompareTo(const PathValue& a_other) const;

  PathValue* Next(bool a_parentIsNext) const { return a_parentIsNext ? Parent : Child; }
  PathValue* Prev(bool a_parentIsNext) const { return a_parentIsNext ? Child : Parent; }
  void SetNext(bool a_parentIsNext, PathValue* a_value) { (a_parentIsNext ? Parent : Child) = a_value; }
  void SetPrev(bool a_parentIsNext, PathValue* a_value) { (a_parentIsNext ? Child : Parent) = a_value; }
  std::string ToString() const;
};

class QuadPath {
 public:
  class Lists;  // see QuadPathLists.h

  static constexpr FixedValue ROAD_COST{0.375f};

  QuadPath();
  ~QuadPath();

  // Appends the points to a_outPath. Returns false if there is no path. If a_radius is not 0, the first part of the
  // path keeps that distance from obstacles. a_gridData provides the gates on the path. Pass a_window if you only need
  // to know whether the path stays in that window: a_outPath then may contain only the two ends of such a path.
  bool FindPath(QuadNavTree& a_navTree, QuadPoint a_startPosition, QuadPoint a_endPosition, bool a_preferRoads,
                const NodePassageRules& a_rules, std::vector<PathPoint>& a_outPath, FixedValue a_radius,
                const GridData* a_gridData, const PathWindow* a_window = nullptr);
  // Returns the area on which the result of the last search depends: all expanded nodes and their neighbours.
  GroundArea Searched() const { return m_searched.Widened(TILE_SIZE); }

  // In tiles.
  static FixedValue DistanceApart(QuadPoint a_endPos, QuadPoint a_startPos);
  static FixedValue DistanceApartSqr(QuadPoint a_endPos, QuadPoint a_startPos);
  static bool IsWall(const QuadNode& a_node, const NodePassageRules& a_rules) {
    const LeafFlags flags = a_node.LeafNodeFlags();
    return HasAny(flags, LeafFlags::Wall) || (HasAny(flags, LeafFlags::Gate) && !a_rules.m_ignoreGates);
  }

 private:
  // Removes entries of a finished path whose neighbours have a line of sight. One instance works from each end.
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
    LeafFlags open;  // only considers the rules for gates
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
  static QuadPoint FindStartExit(const QuadNode& a_firstStep, QuadPoint a_start, QuadPoint a_target);
  void RemoveLineOfSightNodes(const Request& a_request, PathValue& a_first, PathValue& a_end);
  void PushFromObstacles(const Request& a_request, PathValue& a_first);
  static PathValue* MoveForward(PathValue* a_node, int32_t a_count);
  static void EmitPoints(const Request& a_request, const PathValue& a_first, std::vector<PathPoint>& a_outPath);

  QuadNavTree* m_navTree = nullptr;
  GroundArea m_searched;
  int32_t m_failures = 0;          // number of searches without a result
  std::unique_ptr<Lists> m_lists;  // null except during a search
  LOSNodeRemover m_forwardRemover{true};
  LOSNodeRemover m_backwardRemover{false};
};

}  // namespace qorv
