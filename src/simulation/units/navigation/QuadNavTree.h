// The ground of a town as units find their way through it: a tree of squares, each of one kind of ground (LeafType).
// Open land far from buildings is a few big squares; around walls they are a quarter of a tile wide.
//
// GridData owns it and sets every square. While a town is loaded, squares are only set; then EnsureMerged on the root
// and PostInitialize finish the tree. From then on it stays right through every change, but for the zones: RebuildZones
// has to follow each edit. They only serve to turn down hopeless searches early.
//
// Whatever decides between equally good paths, the order of neighbours above all, is part of every recorded battle.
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

  // How far a straight walk came.
  struct NodeStep {
    bool AtEnd = false;    // in the leaf of the end point
    bool Blocked = false;  // the last leaf reached is fully blocked
    QuadPoint Point;       // the last point reached
  };

  QuadNavTree();
  ~QuadNavTree();
  QuadNavTree(const QuadNavTree&) = delete;
  QuadNavTree& operator=(const QuadNavTree&) = delete;

  QuadBounds Bounds;
  FixedValue QuadSize;  // of the smallest squares
  FixedValue HalfQuadSize;
  int32_t Width = 0;  // in smallest squares; always equal, and a power of two
  int32_t Height = 0;
  int32_t LastZoneIdAssigned = 0;
  QuadNode* Root = nullptr;
  int32_t MaxDepth = 0;
  uint32_t Changes = 0;  // another number whenever the ground has changed
  bool Finalized = false;
  bool AllowDiagonalPathing = false;
  std::deque<QuadZone> Zones;
  QuadNode::List NeighborListWorkspace;
  FixedValue QuadNudgeAmount;  // takes a walk across an edge

  // One leaf of empty ground.
  void Initialize(const QuadBounds& a_bounds, bool a_allowDiagonalPathing, FixedValue a_quadSize, int32_t a_width,
                  int32_t a_height);
  void PostInitialize();
  static int32_t NextPowerOf2(int32_t a_value);

  int32_t LeafGridX(FixedValue a_x) const { return CellOf(a_x - Bounds.min.x); }
  int32_t LeafGridY(FixedValue a_y) const { return CellOf(a_y - Bounds.min.y); }
  // The leaf of the nearest square for points outside; none before PostInitialize.
  QuadNode* GetLeafNode(QuadPoint a_point) const { return GetLeafNode(a_point.x, a_point.y); }
  QuadNode* GetLeafNode(FixedValue a_x, FixedValue a_y) const {
    const int32_t column = std::clamp(LeafGridX(a_x), 0, Width - 1);
    return m_leafGrid[Index(column, std::clamp(LeafGridY(a_y), 0, Height - 1))];
  }
  // Of all cells that it covers, once more when its ground has changed.
  void SetLeafNodes(QuadNode& a_node);
  // By column and row; none outside.
  QuadNode* LeafGrid(int32_t a_column, int32_t a_row) const {
    const bool isInside = a_column >= 0 && a_row >= 0 && a_column < Width && a_row < Height;
    return isInside ? m_leafGrid[Index(a_column, a_row)] : nullptr;
  }

  void GetNeighbors(QuadNode::List& a_list, const QuadNode& a_node) const;

  // After a change within that rectangle.
  void BottomUpMergeTest(QuadPoint a_startPoint, QuadPoint a_endPoint);
  // When somebody next asks for them: walls fall in quick succession.
  void RebuildZones() { m_areZonesCurrent = false; }
  void NoteChange(const QuadNode& a_node);  // of its ground, or of how it is divided
  // Whether the ground there may be another one than when Changes had that value.
  bool HasChangedSince(uint32_t a_changes, const GroundArea& a_area) const;
  void ReassignZones(const QuadZone& a_changeToZone, int32_t a_zoneIdToChange);
  int32_t GetNewZoneId() { return ++LastZoneIdAssigned; }
  QuadZone* CreateZone(QuadZone::EType a_type);
  bool AreZonesCurrent() const { return m_areZonesCurrent; }
  bool CanNavigateBetween(QuadPoint a_position1, QuadPoint a_position2, QuadZone::EType a_zoneType);

  // Whether open ground joins both places without leaving the window. Else no path between them stays in it.
  // Adds to a_searched the leaves whose neighbours it has looked at.
  bool IsJoinedWithin(const PathWindow& a_window, QuadPoint a_position1, QuadPoint a_position2,
                      const NodePassageRules& a_rules, GroundArea& a_searched);

  // --- Straight lines ---
  // Whether somebody with these rules could walk straight; a_blockedPosition is where it would be stopped.
  bool IsLineOfSight(QuadPoint a_position1, QuadPoint a_position2, const NodePassageRules& a_rules,
                     QuadPoint& a_blockedPosition) const;
  bool IsLineOfSight(QuadPoint a_position1, QuadPoint a_position2, const NodePassageRules& a_rules) const;
  // False when the line cannot be followed.
  bool GetBlockingNode(QuadPoint a_position1, QuadPoint a_position2, const NodePassageRules& a_rules,
                       NodeStep& a_step) const;

  // True only when nothing blocks the circle.
  bool IsFree(FixedValue a_radius, QuadPoint a_point, LeafFlags a_openFlags, LeafFlags a_blockedFlags) const;
  // Moves a circle out of what blocks it; a_push is zero when nothing does.
  bool CalculateObstaclePushVector(FixedValue a_radius, QuadPoint a_point, LeafFlags a_openFlags,
                                   LeafFlags a_blockedFlags, QuadPoint& a_push);

 private:
  // (a_offset / QuadSize).ToInt(), without a division.
  int32_t CellOf(FixedValue a_offset) const {
    if (a_offset < FixedValue::ZERO) return (a_offset / QuadSize).ToInt();
    return static_cast<int32_t>(static_cast<uint64_t>(a_offset.m_rawValue) * m_inverseQuadSize >> m_inverseShift);
  }
  size_t Index(int32_t a_column, int32_t a_row) const {
    return static_cast<size_t>(a_column) * static_cast<size_t>(Height) + static_cast<size_t>(a_row);
  }

  // What straight walks and pushes need to know of a cell. They read nothing else: it stays in the processor's cache.
  struct Ground {
    LeafFlags flags = LeafFlags::Undefined;
    uint8_t level = 0;  // its leaf is 1 << level cells wide
  };
  // A leaf as they see it.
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

  // Who stands and shoots looks along the same line again and again: the last lines are kept, each until the ground
  // along it changes.
  struct Line {
    QuadPoint from;
    QuadPoint to;
    NodePassageRules rules;
    bool isKnown = false;
    bool canBeFollowed = false;
    uint32_t ground = 0;  // Changes when it was followed
    NodeStep end;
  };
  static constexpr size_t c_lines = 512;
  // As GetBlockingNode.
  bool FollowLine(QuadPoint a_from, QuadPoint a_to, const NodePassageRules& a_rules, NodeStep& a_step) const;
  mutable std::vector<Line> m_lines;

  std::vector<QuadNode*> m_leafGrid;  // column by column
  bool m_areZonesCurrent = false;
  std::vector<Ground> m_ground;              // of the same cells
  static constexpr int32_t c_blockSize = 8;  // in cells: two tiles
  int32_t m_blocks = 0;                      // along each side
  std::vector<uint32_t> m_lastChanges;       // of each block, column by column
  std::vector<QuadPoint> m_edges;            // x before each column and y below each row, and those behind the last
  // (x * m_inverseQuadSize) >> m_inverseShift is x / QuadSize, rounded down, for all raw values x from 0 on.
  uint64_t m_inverseQuadSize = 0;
  int m_inverseShift = 0;
  QuadNode::List m_obstacleWorkspace;
  QuadNode::List m_floodWorkspace;
  int64_t m_lastFlood = -1;  // counts down: path searches mark the nodes with numbers from 0 on
};

}  // namespace qorv
