// A square of a town's navigation tree (QuadNavTree): either a leaf with one type of ground, or the parent of four
// squares. All trees share one pool of nodes. Nodes return to the pool when areas are merged.
//
// A path search marks the nodes that it has seen with its id, so that nothing must be cleared between searches.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/math/FixedPlane.h"
#include "simulation/units/navigation/LeafType.h"

namespace qorv {

class LogSubSystem;
class QuadNavTree;
class QuadNode;
struct PathValue;

enum class BlockState : uint8_t { Open, Partial, Fully };

struct QuadBounds {
  QuadPoint min;
  QuadPoint center;
  QuadPoint max;

  QuadBounds() = default;
  QuadBounds(QuadPoint a_center, QuadPoint a_size);
  QuadBounds(QuadPoint a_min, QuadPoint a_center, QuadPoint a_max) : min(a_min), center(a_center), max(a_max) {}
  // Swaps minimum and maximum if they are in the wrong order.
  QuadBounds(FixedValue a_minX, FixedValue a_minY, FixedValue a_centerX, FixedValue a_centerY, FixedValue a_maxX,
             FixedValue a_maxY);
  static QuadBounds FromCenterSize(QuadPoint a_center, QuadPoint a_size) { return {a_center, a_size}; }
  static QuadBounds FromCenterExtent(QuadPoint a_center, QuadPoint a_extent);

  FixedValue Size() const;
  // Also returns true if the squares only touch.
  bool Intersects(const QuadBounds& a_other) const {
    return min.x <= a_other.max.x && max.x >= a_other.min.x && min.y <= a_other.max.y && max.y >= a_other.min.y;
  }
  // Returns true if a_other is inside and touches no edge.
  bool Surrounds(const QuadBounds& a_other) const {
    return min.x < a_other.min.x && max.x > a_other.max.x && min.y < a_other.min.y && max.y > a_other.max.y;
  }
  std::string ToString() const;
};

// Leaves whose zones have the same id are connected. Default zones are for units that stop at gates, Gate zones for
// units that pass them.
struct QuadZone {
  enum class EType : int32_t { Default, Gate };

  int32_t Id = 0;
  int32_t OriginalId = 0;
  EType Type = EType::Default;

  void ReassignTo(const QuadZone& a_zone) { Id = a_zone.Id; }
  std::string ToString() const;
};

class alignas(64) QuadNode {
 public:
  enum class Quadrant : uint8_t { Root, UR, UL, LL, LR };
  enum class WallDir : int8_t { Invalid = -1, Top, Right, Bottom, Left };
  enum class PathFindState : uint8_t { NotSeen, OpenList, Active, ClosedList };

  // An edge of a leaf, slightly moved inwards. Circles are pushed away from it.
  struct LineSegment {
    QuadPoint m_start;
    QuadPoint m_end;
    FixedValue m_magnitude;
    FixedValue m_invMagnitude;
    FixedVector2 m_dir;

    LineSegment() = default;
    LineSegment(FixedValue a_startX, FixedValue a_startY, FixedValue a_endX, FixedValue a_endY);

    // Throws if the segment has no length.
    bool ClosestPointOnSeg(QuadPoint a_center, QuadPoint& a_point) const;
    // Returns false if the circle does not touch the segment. a_push moves the circle just off the segment.
    bool SegmentCircle(QuadPoint a_center, FixedValue a_radius, QuadPoint& a_push) const;
    std::string ToString() const;
  };

  struct Neighbor {
    QuadNode* node;
    FixedValue distance;  // in tiles, between the centres
  };
  using List = std::vector<QuadNode*>;

  static constexpr int32_t NODE_POOL_SIZE = 8192;
  static constexpr FixedValue SCALE_FACTOR = FixedValue::ONE + FixedValue::POINTONE;
  static constexpr FixedValue WALL_TRIM{0.05f};
  static LogSubSystem& SubSys;

  static QuadNode* Create(QuadNavTree* a_tree, QuadNode* a_parent, const QuadBounds& a_bounds, Quadrant a_location,
                          LeafType a_type);
  static QuadNode* GetNodeFromPool(Quadrant a_quadrant, QuadNavTree* a_tree, QuadNode* a_parent, QuadPoint a_point1,
                                   QuadPoint a_point2, int32_t a_depth, LeafType a_type);
  static void ReturnNodeToPool(QuadNode* a_node);  // including all children

  QuadNavTree* Tree = nullptr;
  QuadNode* Parent = nullptr;
  QuadNode* UpRt = nullptr;
  QuadNode* UpLf = nullptr;
  QuadNode* LoLf = nullptr;
  QuadNode* LoRt = nullptr;
  int32_t Depth = 0;
  // The lower left cell in the tree's leaf grid, and the width in cells.
  int32_t FirstColumn = 0;
  int32_t FirstRow = 0;
  int32_t CellCount = 1;

  // The fields from here to m_pv are read for every node that a search visits. They fit in one cache line.
  QuadBounds Bounds;
  QuadZone* DefaultZone = nullptr;
  QuadZone* GateZone = nullptr;
  Quadrant Location = Quadrant::Root;
  bool IsTile = false;  // has the smallest size, a quarter of a town tile
  bool IsLeaf = true;
  LeafType LeafNodeType = LeafType::Empty;

  QuadPoint Position() const { return Bounds.center; }
  FixedValue Size() const { return m_size; }
  bool HasChildren() const { return UpRt && UpLf && LoLf && LoRt; }
  LeafFlags LeafNodeFlags() const { return IsLeaf ? AsLeafFlag(LeafNodeType) : m_cachedChildLeafFlags; }
  // Returns the type of ground of the whole square, or Undefined if there are several types.
  LeafType GetUniformChildType() const { return IsLeaf ? LeafNodeType : m_cachedUniformChildType; }
  // A number that depends only on the node's place in the tree, so that equal towns have equal numbers in every run. It
  // increases with the depth, then from left to right, then from bottom to top.
  int32_t Index() const { return m_index; }

  void ClearChildren();

  // --- Changes of the ground; call them on the root with the centre of one of the smallest squares ---
  // Returns false if this node already is a leaf of that type.
  bool InsertTile(QuadPoint a_center, LeafType a_type, bool a_doMergeTest);
  // Returns true even if the small square has another type than a_fromType and stays unchanged.
  bool ReplaceTileWith(QuadPoint a_center, LeafType a_fromType, LeafType a_toType, bool a_doMergeTest);
  // Change a whole town tile at once, without merging. a_center is the centre of the tile.
  bool InsertTownTile(QuadPoint a_center, LeafType a_type);
  bool ReplaceTownTileWith(QuadPoint a_center, LeafType a_fromType, LeafType a_toType);
  void MergeTest(bool a_assignZones);
  void EnsureMerged();
  void BottomUpMerge();

  // --- Queries ---
  QuadNode* AtLeastTile();               // this node, or its first parent with at least the size of a town tile
  QuadNode* GetNode(QuadPoint a_point);  // the child that contains the point; a leaf returns itself
  BlockState GetBlockedState(LeafFlags a_openFlags, LeafFlags a_blockedFlags) const {
    const LeafFlags flags = LeafNodeFlags();
    if (flags == LeafFlags::Undefined) return BlockState::Open;
    return static_cast<BlockState>((HasAny(flags, a_blockedFlags) ? 1 : 0) + (HasAny(flags, a_openFlags) ? 0 : 1));
  }
  bool CanStep(QuadPoint a_point, LeafFlags a_openFlags, LeafFlags a_blockedFlags);

  // --- Neighbours: the leaves around the node, clockwise from the upper left; a_workspace is only a buffer ---
  const List& GetNeighbors(List& a_workspace);
  const std::vector<Neighbor>& GetNeighborsWithDistance(List& a_workspace);
  // Clears the lists of the neighbours, which contain this node. Called when the node is split or merged.
  void InvalidateNeighborLists(List& a_workspace);
  // Also clears the lists of all parents, which may contain the same neighbours.
  void ClearNeighborCache();

  // --- Zones ---
  void ClearZones();
  void AssignZones();
  QuadZone* GetZone(QuadZone::EType a_type) const;
  bool HasSameZoneNeighbor(const QuadNode* a_asNode, QuadZone::EType a_zoneType);

  void InitializeGridNodes();
  void SetGridNodes();

  // --- Edges, in the order of WallDir ---
  std::array<FixedPlane, 4> Wall() const;
  const std::array<LineSegment, 4>& Segment();  // created on first use, because few nodes need it
  static FixedPlane MakeWall(FixedValue a_x1, FixedValue a_y1, FixedValue a_x2, FixedValue a_y2);
  // Finds the edge through which a ray leaves the node, or any square.
  bool GetWallHitInterior(const FixedRay& a_ray, WallDir& a_wallDir, FixedValue& a_when) const {
    return GetWallHitInterior(Bounds.min, Bounds.max, a_ray, a_wallDir, a_when);
  }
  static bool GetWallHitInterior(QuadPoint a_min, QuadPoint a_max, const FixedRay& a_ray, WallDir& a_wallDir,
                                 FixedValue& a_when) {
    a_wallDir = WallDir::Invalid;
    a_when = FixedValue::MaxValue;
    TestWall(WallDir::Top, a_max.y - a_ray.origin.y, a_ray.direction.y, a_wallDir, a_when);
    TestWall(WallDir::Right, a_max.x - a_ray.origin.x, a_ray.direction.x, a_wallDir, a_when);
    TestWall(WallDir::Bottom, a_ray.origin.y - a_min.y, -a_ray.direction.y, a_wallDir, a_when);
    TestWall(WallDir::Left, a_ray.origin.x - a_min.x, -a_ray.direction.x, a_wallDir, a_when);
    return a_wallDir != WallDir::Invalid;
  }
  // Finds where a ray from outside first crosses the line of an edge that faces its origin.
  bool GetWallHitExterior(const FixedRay& a_ray, WallDir& a_wallDir, FixedValue& a_when) const;

  // --- Marks of the path search with that id ---
  void AddToOpenList(int64_t a_pathFindID, PathValue* a_value) {
    m_pathFindID = a_pathFindID;
    m_pathFindState = PathFindState::OpenList;
    m_pv = a_value;
  }
  bool IsMarked(int64_t a_pathFindID) const { return m_pathFindID == a_pathFindID; }
  void RemoveFromOpenList() { m_pathFindState = PathFindState::Active; }
  void AddToClosedList() { m_pathFindState = PathFindState::ClosedList; }
  PathValue* GetOpenListPV(int64_t a_pathFindID) const {
    return m_pathFindID == a_pathFindID && m_pathFindState == PathFindState::OpenList ? m_pv : nullptr;
  }
  bool IsInClosedList(int64_t a_pathFindID) const {
    return m_pathFindID == a_pathFindID && m_pathFindState == PathFindState::ClosedList;
  }

  std::string ToString() const;

 private:
  // Has the same results as the planes of Wall(), whose normals have a length of exactly 1: the distance to an edge
  // divided by the speed towards it.
  static void TestWall(WallDir a_wall, FixedValue a_distance, FixedValue a_speed, WallDir& a_first,
                       FixedValue& a_when) {
    if (a_distance < FixedValue::ZERO || a_speed <= FixedValue::ZERO) return;
    const FixedValue when = a_distance / a_speed;
    if (when <= FixedValue::ZERO || when >= a_when) return;
    a_first = a_wall;
    a_when = when;
  }
  void Initialize(Quadrant a_quadrant, QuadNavTree* a_tree, QuadNode* a_parent, QuadPoint a_point1, QuadPoint a_point2,
                  int32_t a_depth, LeafType a_type);
  void SetType(LeafType a_type, bool a_assignZones);
  QuadNode& ChildToChange(QuadPoint a_point);
  void ChildChanged(bool a_doMergeTest);
  void BecomeLeaf(LeafType a_type);
  void ReplaceAll(LeafType a_fromType, LeafType a_toType);
  void Split();

  PathFindState m_pathFindState = PathFindState::NotSeen;
  bool m_hasNeighbors = false;
  LeafFlags m_cachedChildLeafFlags = LeafFlags::Undefined;
  LeafType m_cachedUniformChildType = LeafType::Undefined;
  int64_t m_pathFindID = -1;
  PathValue* m_pv = nullptr;

  int32_t m_index = 0;
  FixedValue m_size;
  List m_neighbors;
  std::vector<Neighbor> m_neighborsWithDistance;
  std::unique_ptr<std::array<LineSegment, 4>> m_segments;
};

}  // namespace qorv
