// The navigation tree of a town: a quadtree whose leaves are squares with one type of ground (LeafType). A few large
// squares cover open land; around walls, squares are a quarter of a tile wide.
//
// GridData owns the tree and sets all squares. While a town is loaded, squares are only set; then EnsureMerged on the
// root and PostInitialize complete the tree. After that, the tree stays valid through every change except for the
// zones: call RebuildZones after each change. Zones reject impossible searches early, and show which obstacles a unit
// can reach to attack them.
//
// Everything that decides between equally good paths, above all the order of neighbours, is part of every recorded
// battle and must not change.
#pragma once

#include <algorithm>
#include <deque>

#include "simulation/units/navigation/GroundArea.h"
#include "simulation/units/navigation/NodePassageRules.h"
#include "simulation/units/navigation/QuadNode.h"

namespace qorv {

class PathWindow;

class QuadNavTree {
 public:
  static constexpr FixedValue NUDGE_AMT = FixedValue::FromRaw(256);
  static constexpr FixedValue DOUBLE_NUDGE_AMT = NUDGE_AMT * FixedValue::TWO;

  // The result of following a straight line.
  struct NodeStep {
    bool AtEnd = false;    // reached the leaf of the end point
    bool Blocked = false;  // the last leaf is fully blocked
    QuadPoint Point;       // last point that was reached
  };

  QuadNavTree();
  ~QuadNavTree();
  QuadNavTree(const QuadNavTree&) = delete;
  QuadNavTree& operator=(const QuadNavTree&) = delete;

  QuadBounds Bounds;
  FixedValue QuadSize;  // size of the smallest squares
  FixedValue HalfQuadSize;
  int32_t Width = 0;  // in smallest squares; equal to Height, and a power of two
  int32_t Height = 0;
  int32_t LastZoneIdAssigned = 0;
  QuadNode* Root = nullptr;
  int32_t MaxDepth = 0;
  uint32_t Changes = 0;  // increases with each change of the ground
  bool Finalized = false;
  bool AllowDiagonalPathing = false;
  std::deque<QuadZone> Zones;
  QuadNode::List NeighborListWorkspace;
  FixedValue QuadNudgeAmount;  // moves a point across an edge

  // Creates a single leaf of empty ground.
  void Initialize(const QuadBounds& a_bounds, bool a_allowDiagonalPathing, FixedValue a_quadSize, int32_t a_width,
                  int32_t a_height);
  void PostInitialize();
  static int32_t NextPowerOf2(int32_t a_value);

  int32_t LeafGridX(FixedValue a_x) const { return CellOf(a_x - Bounds.min.x); }
  int32_t LeafGridY(FixedValue a_y) const { return CellOf(a_y - Bounds.min.y); }
  // Returns the closest leaf for points outside of the tree, and null before PostInitialize.
  QuadNode* GetLeafNode(QuadPoint a_point) const { return GetLeafNode(a_point.x, a_point.y); }
  QuadNode* GetLeafNode(FixedValue a_x, FixedValue a_y) const {
    const int32_t column = std::clamp(LeafGridX(a_x), 0, Width - 1);
    return m_leafGrid[Index(column, std::clamp(LeafGridY(a_y), 0, Height - 1))];
  }
  // Enters the leaf in all cells that it covers. Must be called again when its ground has changed.
  void SetLeafNodes(QuadNode& a_node);
  // Returns null outside of the tree.
  QuadNode* LeafGrid(int32_t a_column, int32_t a_row) const {
    const bool isInside = a_column >= 0 && a_row >= 0 && a_column < Width && a_row < Height;
    return isInside ? m_leafGrid[Index(a_column, a_row)] : nullptr;
  }

  void GetNeighbors(QuadNode::List& a_list, const QuadNode& a_node) const;

  // Merges equal squares after a change within that rectangle.
  void BottomUpMergeTest(QuadPoint a_startPoint, QuadPoint a_endPoint);
  // Marks the zones as outdated. They are rebuilt on their next use, because walls often fall in quick succession.
  void RebuildZones() { m_areZonesCurrent = false; }
  void NoteChange(const QuadNode& a_node);  // call this when the ground or the division of the node has changed
  // Returns true if the ground in that area may have changed since Changes had that value.
  bool HasChangedSince(uint32_t a_changes, const GroundArea& a_area) const;
  void ReassignZones(const QuadZone& a_changeToZone, int32_t a_zoneIdToChange);
  int32_t GetNewZoneId() { return ++LastZoneIdAssigned; }
  QuadZone* CreateZone(QuadZone::EType a_type);
  bool AreZonesCurrent() const { return m_areZonesCurrent; }
  bool CanNavigateBetween(QuadPoint a_position1, QuadPoint a_position2, QuadZone::EType a_zoneType);

  // Returns true if open ground connects both positions within the window. If not, no path between them stays in the
  // window. Adds all leaves to a_searched whose neighbours were examined.
  bool IsJoinedWithin(const PathWindow& a_window, QuadPoint a_position1, QuadPoint a_position2,
                      const NodePassageRules& a_rules, GroundArea& a_searched);

  // --- Lines of sight ---
  // Returns true if a unit with these rules can walk in a straight line. Otherwise, a_blockedPosition is the position
  // at which it is stopped.
  bool IsLineOfSight(QuadPoint a_position1, QuadPoint a_position2, const NodePassageRules& a_rules,
                     QuadPoint& a_blockedPosition) const;
  bool IsLineOfSight(QuadPoint a_position1, QuadPoint a_position2, const NodePassageRules& a_rules) const;
  // Returns false if the line cannot be followed.
  bool GetBlockingNode(QuadPoint a_position1, QuadPoint a_position2, const NodePassageRules& a_rules,
                       NodeStep& a_step) const;

  // Returns true only if nothing blocks the circle.
  bool IsFree(FixedValue a_radius, QuadPoint a_point, LeafFlags a_openFlags, LeafFlags a_blockedFlags) const;
  // Moves a circle out of obstacles. a_push is zero if nothing blocks it.
  bool CalculateObstaclePushVector(FixedValue a_radius, QuadPoint a_point, LeafFlags a_openFlags,
                                   LeafFlags a_blockedFlags, QuadPoint& a_push);

 private:
  // Equals (a_offset / QuadSize).ToInt(), but avoids the division.
  int32_t CellOf(FixedValue a_offset) const {
    if (a_offset < FixedValue::ZERO) return (a_offset / QuadSize).ToInt();
    return static_cast<int32_t>(static_cast<uint64_t>(a_offset.m_rawValue) * m_inverseQuadSize >> m_inverseShift);
  }
  size_t Index(int32_t a_column, int32_t a_row) const {
    return static_cast<size_t>(a_column) * static_cast<size_t>(Height) + static_cast<size_t>(a_row);
  }

  // The data of a cell that lines of sight and IsFree need. They read nothing else, so that it stays in the processor's
  // cache.
  struct Ground {
    LeafFlags flags = LeafFlags::Undefined;
    uint8_t level = 0;  // its leaf is 1 << level cells wide
  };
  // The data of a leaf that lines of sight need.
  struct Square {
    int32_t column;
    int32_t row;
    int32_t cells;
    LeafFlags flags;
    bool operator==(const Square& a_other) const { return column == a_other.column && row == a_other.row; }
  };
  Square SquareAt(FixedValue a_x, FixedValue a_y) const {
    const int32_t column = std::clamp(LeafGridX(a_x), 0, Width - 1);
    const int32_t row = std::clamp(LeafGridY(a_y), 0, Height - 1);
    const Ground ground = m_ground[Index(column, row)];
    const int32_t cells = 1 << ground.level;
    return {column & -cells, row & -cells, cells, ground.flags};
  }
  QuadPoint CornerOf(int32_t a_column, int32_t a_row) const {
    return {m_edges[static_cast<size_t>(a_column)].x, m_edges[static_cast<size_t>(a_row)].y};
  }

  // A cache of the last lines of sight, because units that stand and shoot check the same line again and again. An
  // entry is valid until the ground along the line changes.
  struct Line {
    QuadPoint from;
    QuadPoint to;
    NodePassageRules rules;
    bool isKnown = false;
    bool canBeFollowed = false;
    uint32_t ground = 0;  // value of Changes when the line was followed
    NodeStep end;
  };
  static constexpr size_t c_lines = 512;
  // Like GetBlockingNode, but uses m_lines as a cache.
  bool FollowLine(QuadPoint a_from, QuadPoint a_to, const NodePassageRules& a_rules, NodeStep& a_step) const;
  mutable std::vector<Line> m_lines;

  std::vector<QuadNode*> m_leafGrid;  // stored column by column
  bool m_areZonesCurrent = false;
  std::vector<Ground> m_ground;              // for the same cells
  static constexpr int32_t c_blockSize = 8;  // in cells; equals two tiles
  int32_t m_blocks = 0;                      // number of blocks along each side
  std::vector<uint32_t> m_lastChanges;       // value of Changes at the last change of each block, column by column
  std::vector<QuadPoint> m_edges;  // left x of each column and lower y of each row, plus the end of the last ones
  // For all raw values x >= 0, (x * m_inverseQuadSize) >> m_inverseShift equals x / QuadSize, rounded down.
  uint64_t m_inverseQuadSize = 0;
  int m_inverseShift = 0;
  QuadNode::List m_obstacleWorkspace;
  QuadNode::List m_floodWorkspace;
  int64_t m_lastFlood = -1;  // counts down, because path searches mark nodes with ids from 0 upwards
};

}  // namespace qorv
