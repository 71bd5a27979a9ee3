// One square of the town's navigation tree (QuadNavTree): a leaf of one kind of ground, or four squares. Nodes go back
// to a common pool when areas merge and are used again by any tree.
//
// A path search marks the nodes that it has seen with its number, so that nothing is cleared between searches.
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
  // Swaps what is given the wrong way round.
  QuadBounds(FixedValue a_minX, FixedValue a_minY, FixedValue a_centerX, FixedValue a_centerY, FixedValue a_maxX,
             FixedValue a_maxY);
  static QuadBounds FromCenterSize(QuadPoint a_center, QuadPoint a_size) { return {a_center, a_size}; }
  static QuadBounds FromCenterExtent(QuadPoint a_center, QuadPoint a_extent);

  FixedValue Size() const;
  // Touching counts.
  bool Intersects(const QuadBounds& a_other) const {
    return min.x <= a_other.max.x && max.x >= a_other.min.x && min.y <= a_other.max.y && max.y >= a_other.min.y;
  }
  // With some space all around.
  bool Surrounds(const QuadBounds& a_other) const {
    return min.x < a_other.min.x && max.x > a_other.max.x && min.y < a_other.min.y && max.y > a_other.max.y;
  }
  std::string ToString() const;
};

// Leaves whose zones have the same id are connected, for those who stop at gates or for those who pass them.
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

  // A leaf's edge, a little inside of it; circles are pushed off it.
  struct LineSegment {
    QuadPoint m_start;
    QuadPoint m_end;
    FixedValue m_magnitude;
    FixedValue m_invMagnitude;
    FixedVector2 m_dir;

    LineSegment() = default;
    LineSegment(FixedValue a_startX, FixedValue a_startY, FixedValue a_endX, FixedValue a_endY);

    // Throws for a segment without length.
    bool ClosestPointOnSeg(QuadPoint a_center, QuadPoint& a_point) const;
    // a_push takes the circle just clear of the segment.
    bool SegmentCircle(QuadPoint a_center, FixedValue a_radius, QuadPoint& a_push) const;
    std::string ToString() const;
  };

  struct Neighbor {
    QuadNode* node;
    FixedValue distance;  // between the centres, in tiles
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
  static void ReturnNodeToPool(QuadNode* a_node);  // with all below it

  QuadNavTree* Tree = nullptr;
  QuadNode* Parent = nullptr;
  QuadNode* UpRt = nullptr;
  QuadNode* UpLf = nullptr;
  QuadNode* LoLf = nullptr;
  QuadNode* LoRt = nullptr;
  int32_t Depth = 0;
  // Its place in the leaf grid of the tree, from its lower left, and how many cells it is wide.
  int32_t FirstColumn = 0;
  int32_t FirstRow = 0;
  int32_t CellCount = 1;

  // From here to m_pv: what searches read of every node that they meet, in one line of the processor's cache.
  QuadBounds Bounds;
  QuadZone* DefaultZone = nullptr;
  QuadZone* GateZone = nullptr;
  Quadrant Location = Quadrant::Root;
  bool IsTile = false;  // of the smallest size, a quarter of a tile of the town
  bool IsLeaf = true;
  LeafType LeafNodeType = LeafType::Empty;

  QuadPoint Position() const { return Bounds.center; }
  FixedValue Size() const { return m_size; }
  bool HasChildren() const { return UpRt && UpLf && LoLf && LoRt; }
  LeafFlags LeafNodeFlags() const { return IsLeaf ? AsLeafFlag(LeafNodeType) : m_cachedChildLeafFlags; }
  // The kind of ground of the whole square; Undefined when there are several.
  LeafType GetUniformChildType() const { return IsLeaf ? LeafNodeType : m_cachedUniformChildType; }
  // Tells nodes apart by their place in the tree: equal towns give equal numbers in every run. Deeper nodes have larger
  // ones, then those further right, then those further up.
  int32_t Index() const { return m_index; }

  void ClearChildren();

  // --- Changing the ground; on the root, with the centre of one of the smallest squares ---
  // Whether anything changed.
  bool InsertTile(QuadPoint a_center, LeafType a_type, bool a_doMergeTest);
  // True also when the square is of another type and stays as it is.
  bool ReplaceTileWith(QuadPoint a_center, LeafType a_fromType, LeafType a_toType, bool a_doMergeTest);
  // The same for all of a tile of the town at once, without merging. The centre is that of the tile.
  bool InsertTownTile(QuadPoint a_center, LeafType a_type);
  bool ReplaceTownTileWith(QuadPoint a_center, LeafType a_fromType, LeafType a_toType);
  void MergeTest(bool a_assignZones);
  void EnsureMerged();
  void BottomUpMerge();

  // --- Questions ---
  QuadNode* AtLeastTile();               // itself, or the first one above it that is as large as a tile of the town
  QuadNode* GetNode(QuadPoint a_point);  // the child that holds it; a leaf gives itself
  BlockState GetBlockedState(LeafFlags a_openFlags, LeafFlags a_blockedFlags) const {
    const LeafFlags flags = LeafNodeFlags();
    if (flags == LeafFlags::Undefined) return BlockState::Open;
    return static_cast<BlockState>((HasAny(flags, a_blockedFlags) ? 1 : 0) + (HasAny(flags, a_openFlags) ? 0 : 1));
  }
  bool CanStep(QuadPoint a_point, LeafFlags a_openFlags, LeafFlags a_blockedFlags);

  // --- Neighbours: the leaves around the node, clockwise from the upper left. The list is only lent for work. ---
  const List& GetNeighbors(List& a_workspace);
  const std::vector<Neighbor>& GetNeighborsWithDistance(List& a_workspace);
  // Called when the node splits or merges.
  void InvalidateNeighborLists(List& a_workspace);
  // Also of the nodes above it, which may list the same neighbours.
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
  const std::array<LineSegment, 4>& Segment();  // few nodes ever need them
  static FixedPlane MakeWall(FixedValue a_x1, FixedValue a_y1, FixedValue a_x2, FixedValue a_y2);
  // Where a ray leaves the node, or any square.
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
  // Where a ray from outside first crosses the line of an edge that faces its origin.
  bool GetWallHitExterior(const FixedRay& a_ray, WallDir& a_wallDir, FixedValue& a_when) const;

  // --- Marks of the path search with that number ---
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
  // As with the planes of Wall(), whose normals are exactly 1 long: the distance to an edge over the speed toward it.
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
