#include "simulation/units/navigation/QuadNode.h"

#include <fmt/format.h>

#include <algorithm>
#include <deque>
#include <stdexcept>
#include <utility>

#include "foundation/logging/Log.h"
#include "foundation/math/FixedMath.h"
#include "simulation/town/grid/TileSize.h"
#include "simulation/units/navigation/QuadNavTree.h"
#include "simulation/units/navigation/QuadPath.h"

namespace qorv {

LogSubSystem& QuadNode::SubSys = LogSubSystem::Create("QuadNode");

namespace {

struct NodePool {
  std::deque<QuadNode> all;
  std::vector<QuadNode*> spare;

  NodePool() {
    spare.reserve(QuadNode::NODE_POOL_SIZE);
    for (int32_t i = 0; i < QuadNode::NODE_POOL_SIZE; ++i) spare.push_back(&all.emplace_back());
  }
  // Never destroyed, because towns may be destroyed after static objects.
  static NodePool& Get() {
    static NodePool& pool = *new NodePool();
    return pool;
  }
};

}  // namespace

QuadBounds::QuadBounds(QuadPoint a_center, QuadPoint a_size)
    : min(a_center - a_size * FixedValue::POINTFIVE),
      center(a_center),
      max(a_center + a_size * FixedValue::POINTFIVE) {}

QuadBounds::QuadBounds(FixedValue a_minX, FixedValue a_minY, FixedValue a_centerX, FixedValue a_centerY,
                       FixedValue a_maxX, FixedValue a_maxY)
    : min(a_minX, a_minY), center(a_centerX, a_centerY), max(a_maxX, a_maxY) {
  if (min.x > max.x) std::swap(min.x, max.x);
  if (min.y > max.y) std::swap(min.y, max.y);
}

QuadBounds QuadBounds::FromCenterExtent(QuadPoint a_center, QuadPoint a_extent) {
  const QuadPoint min = a_center - a_extent;
  const QuadPoint max = a_center + a_extent;
  return {min.x, min.y, a_center.x, a_center.y, max.x, max.y};
}

FixedValue QuadBounds::Size() const {
  return FixedMath::Max(FixedMath::Abs(max.x - min.x), FixedMath::Abs(max.y - min.y));
}

std::string QuadBounds::ToString() const {
  return fmt::format("({}) ({})", min.ToString(), max.ToString());
}
std::string QuadZone::ToString() const {
  return fmt::format("zone={} type={}", Id, Type == EType::Gate ? "Gate" : "Default");
}

// --- Creation and pool ---

QuadNode* QuadNode::Create(QuadNavTree* a_tree, QuadNode* a_parent, const QuadBounds& a_bounds, Quadrant a_location,
                           LeafType a_type) {
  const int32_t depth = a_parent ? a_parent->Depth : -1;
  return GetNodeFromPool(a_location, a_tree, a_parent, a_bounds.min, a_bounds.max, depth, a_type);
}

QuadNode* QuadNode::GetNodeFromPool(Quadrant a_quadrant, QuadNavTree* a_tree, QuadNode* a_parent, QuadPoint a_point1,
                                    QuadPoint a_point2, int32_t a_depth, LeafType a_type) {
  NodePool& pool = NodePool::Get();
  if (pool.spare.empty()) pool.spare.push_back(&pool.all.emplace_back());
  QuadNode* node = pool.spare.back();
  pool.spare.pop_back();
  node->Initialize(a_quadrant, a_tree, a_parent, a_point1, a_point2, a_depth, a_type);
  return node;
}

void QuadNode::Initialize(Quadrant a_quadrant, QuadNavTree* a_tree, QuadNode* a_parent, QuadPoint a_point1,
                          QuadPoint a_point2, int32_t a_depth, LeafType a_type) {
  Location = a_quadrant;
  Tree = a_tree;
  Parent = a_parent;
  const QuadPoint center = (a_point1 + a_point2) / FixedValue::TWO;
  Bounds = {{std::min(a_point1.x, a_point2.x), std::min(a_point1.y, a_point2.y)},
            center,
            {std::max(a_point1.x, a_point2.x), std::max(a_point1.y, a_point2.y)}};
  m_size = Bounds.Size();
  IsLeaf = true;
  LeafNodeType = a_type;
  Depth = a_depth + 1;
  if (Tree) {
    IsTile = Bounds.max.x - Bounds.min.x <= Tree->QuadSize * SCALE_FACTOR;
    CellCount = std::max(Tree->Width >> Depth, 1);
    const bool isRight = Location == Quadrant::UR || Location == Quadrant::LR;
    const bool isUpper = Location == Quadrant::UR || Location == Quadrant::UL;
    FirstColumn = (Parent ? Parent->FirstColumn : 0) + (isRight ? CellCount : 0);
    FirstRow = (Parent ? Parent->FirstRow : 0) + (isUpper ? CellCount : 0);
    const int32_t shallower = ((1 << (2 * Depth)) - 1) / 3;  // maximum number of nodes at smaller depths
    m_index = shallower + (FirstColumn / CellCount << Depth) + FirstRow / CellCount;
    SetGridNodes();
    Tree->MaxDepth = std::max(Tree->MaxDepth, Depth);
  }
}

void QuadNode::ReturnNodeToPool(QuadNode* a_node) {
  if (!a_node) return;
  if (!a_node->IsLeaf) a_node->ClearChildren();
  a_node->DefaultZone = a_node->GateZone = nullptr;
  a_node->Tree = nullptr;
  a_node->Parent = nullptr;
  a_node->m_hasNeighbors = false;
  a_node->m_cachedChildLeafFlags = LeafFlags::Undefined;
  a_node->m_cachedUniformChildType = LeafType::Undefined;
  a_node->m_segments = nullptr;
  a_node->m_pathFindID = -1;
  a_node->m_pathFindState = PathFindState::NotSeen;
  NodePool::Get().spare.push_back(a_node);
}

void QuadNode::ClearChildren() {
  for (QuadNode** child : {&UpRt, &UpLf, &LoLf, &LoRt}) {
    ReturnNodeToPool(*child);
    *child = nullptr;
  }
}

// --- Changes of the ground ---

void QuadNode::Split() {
  const auto child = [this](Quadrant a_quadrant, QuadPoint a_corner) {
    return GetNodeFromPool(a_quadrant, Tree, this, Bounds.center, a_corner, Depth, LeafNodeType);
  };
  UpRt = child(Quadrant::UR, Bounds.max);
  UpLf = child(Quadrant::UL, {Bounds.min.x, Bounds.max.y});
  LoLf = child(Quadrant::LL, Bounds.min);
  LoRt = child(Quadrant::LR, {Bounds.max.x, Bounds.min.y});
  InvalidateNeighborLists(Tree->NeighborListWorkspace);
  IsLeaf = false;
  LeafNodeType = LeafType::Undefined;
  Tree->NoteChange(*this);
}

void QuadNode::SetType(LeafType a_type, bool a_assignZones) {
  LeafNodeType = a_type;
  SetGridNodes();
  Tree->NoteChange(*this);
  if (a_assignZones) AssignZones();
}

QuadNode& QuadNode::ChildToChange(QuadPoint a_point) {
  if (!HasChildren()) Split();
  m_hasNeighbors = false;
  return *GetNode(a_point);
}

void QuadNode::ChildChanged(bool a_doMergeTest) {
  m_cachedChildLeafFlags =
      UpLf->LeafNodeFlags() | UpRt->LeafNodeFlags() | LoLf->LeafNodeFlags() | LoRt->LeafNodeFlags();
  const LeafType type = UpLf->GetUniformChildType();
  const bool isUniform =
      UpRt->GetUniformChildType() == type && LoLf->GetUniformChildType() == type && LoRt->GetUniformChildType() == type;
  m_cachedUniformChildType = isUniform ? type : LeafType::Undefined;
  if (a_doMergeTest) MergeTest(true);
}

bool QuadNode::InsertTile(QuadPoint a_center, LeafType a_type, bool a_doMergeTest) {
  if (a_type == LeafType::Undefined || a_type == LeafNodeType) return false;
  if (IsTile) {
    SetType(a_type, a_doMergeTest);
  } else {
    ChildToChange(a_center).InsertTile(a_center, a_type, a_doMergeTest);
    ChildChanged(a_doMergeTest);
  }
  return true;
}

bool QuadNode::ReplaceTileWith(QuadPoint a_center, LeafType a_fromType, LeafType a_toType, bool a_doMergeTest) {
  if (a_toType == LeafType::Undefined) return false;
  if (IsTile) {
    if (LeafNodeType != a_fromType) return false;
    SetType(a_toType, a_doMergeTest);
  } else {
    ChildToChange(a_center).ReplaceTileWith(a_center, a_fromType, a_toType, a_doMergeTest);
    ChildChanged(a_doMergeTest);
  }
  return true;
}

void QuadNode::BecomeLeaf(LeafType a_type) {
  LeafNodeType = a_type;
  Tree->NoteChange(*this);
  if (IsLeaf) return SetGridNodes();
  ClearChildren();
  IsLeaf = true;
  SetGridNodes();
  m_hasNeighbors = false;
  InvalidateNeighborLists(Tree->NeighborListWorkspace);
}

bool QuadNode::InsertTownTile(QuadPoint a_center, LeafType a_type) {
  if (a_type == LeafType::Undefined || a_type == LeafNodeType) return false;
  if (m_size <= TILE_SIZE) {
    BecomeLeaf(a_type);
  } else {
    ChildToChange(a_center).InsertTownTile(a_center, a_type);
    ChildChanged(false);
  }
  return true;
}

bool QuadNode::ReplaceTownTileWith(QuadPoint a_center, LeafType a_fromType, LeafType a_toType) {
  if (a_toType == LeafType::Undefined) return false;
  if (m_size <= TILE_SIZE) {
    ReplaceAll(a_fromType, a_toType);
  } else {
    ChildToChange(a_center).ReplaceTownTileWith(a_center, a_fromType, a_toType);
    ChildChanged(false);
  }
  return true;
}
void QuadNode::ReplaceAll(LeafType a_fromType, LeafType a_toType) {
  if (IsLeaf) {
    if (LeafNodeType == a_fromType) LeafNodeType = a_toType;
    Tree->NoteChange(*this);
    return SetGridNodes();
  }
  for (QuadNode* child : {UpRt, UpLf, LoLf, LoRt}) child->ReplaceAll(a_fromType, a_toType);
  ChildChanged(false);
}

void QuadNode::MergeTest(bool a_assignZones) {
  const LeafType type = GetUniformChildType();
  if (IsLeaf || type == LeafType::Undefined) return;
  const bool staysSmall = type == LeafType::Road || type == LeafType::ObstacleBorder;
  if (staysSmall && Size() > TILE_SIZE) return;

  BecomeLeaf(type);
  if (a_assignZones) AssignZones();
}

void QuadNode::EnsureMerged() {
  if (IsLeaf) return;
  for (QuadNode* child : {UpLf, UpRt, LoLf, LoRt}) child->EnsureMerged();
  MergeTest(true);
}

void QuadNode::BottomUpMerge() {
  for (QuadNode* node = this; node; node = node->Parent) {
    node->MergeTest(false);
    if (node->GetUniformChildType() == LeafType::Undefined) return;
  }
}

// --- Queries ---

QuadNode* QuadNode::AtLeastTile() {
  QuadNode* node = this;
  while (node->Size() < TILE_SIZE && node->Parent) node = node->Parent;
  return node;
}

QuadNode* QuadNode::GetNode(QuadPoint a_point) {
  if (IsLeaf) return this;
  const bool isRight = a_point.x > Bounds.center.x;
  const bool isLower = a_point.y < Bounds.center.y;
  if (isRight) return isLower ? LoRt : UpRt;
  return isLower ? LoLf : UpLf;
}

bool QuadNode::CanStep(QuadPoint a_point, LeafFlags a_openFlags, LeafFlags a_blockedFlags) {
  QuadNode* node = this;
  BlockState state = node->GetBlockedState(a_openFlags, a_blockedFlags);
  while (state == BlockState::Partial && !node->IsLeaf) {
    node = node->GetNode(a_point);
    state = node->GetBlockedState(a_openFlags, a_blockedFlags);
  }
  return state == BlockState::Open;
}

// --- Neighbours ---

const QuadNode::List& QuadNode::GetNeighbors(List& a_workspace) {
  if (!m_hasNeighbors) {
    Tree->GetNeighbors(a_workspace, *this);
    m_neighbors.assign(a_workspace.begin(), a_workspace.end());
    m_neighborsWithDistance.clear();
    for (QuadNode* node : m_neighbors) {
      m_neighborsWithDistance.push_back({node, QuadPath::DistanceApart(Position(), node->Position())});
    }
    m_hasNeighbors = true;
  }
  return m_neighbors;
}

const std::vector<QuadNode::Neighbor>& QuadNode::GetNeighborsWithDistance(List& a_workspace) {
  GetNeighbors(a_workspace);
  return m_neighborsWithDistance;
}

void QuadNode::InvalidateNeighborLists(List& a_workspace) {
  if (!Tree->Finalized) return;
  Tree->GetNeighbors(a_workspace, *this);
  for (QuadNode* node : a_workspace) node->ClearNeighborCache();
}

void QuadNode::ClearNeighborCache() {
  for (QuadNode* node = this; node; node = node->Parent) node->m_hasNeighbors = false;
}

// --- Zones ---

void QuadNode::ClearZones() {
  DefaultZone = GateZone = nullptr;
  if (IsLeaf) return;
  for (QuadNode* child : {UpRt, UpLf, LoLf, LoRt}) child->ClearZones();
}

void QuadNode::AssignZones() {
  if (!Tree->Finalized) return;
  if (!IsLeaf) {
    for (QuadNode* child : {UpRt, UpLf, LoLf, LoRt}) child->AssignZones();
    return;
  }
  if (LeafNodeType == LeafType::Building || LeafNodeType == LeafType::Wall) {
    DefaultZone = GateZone = nullptr;
    return;
  }

  // Use the zone of the first neighbour that has one, and merge the zones of the other neighbours into it.
  const auto join = [this](QuadZone*& a_zone, QuadZone* a_other) {
    if (!a_zone) {
      a_zone = a_other;
    } else if (a_other && a_other != a_zone && a_other->Id != a_zone->Id) {
      Tree->ReassignZones(*a_zone, a_other->Id);
    }
  };
  const List& neighbors = GetNeighbors(Tree->NeighborListWorkspace);
  QuadZone* zone = nullptr;
  QuadZone* gateZone = nullptr;
  for (const QuadNode* neighbor : neighbors) {
    const LeafFlags ground = neighbor->LeafNodeFlags();
    if (HasAny(ground, LeafFlags::GateBlocked)) continue;
    join(gateZone, neighbor->GateZone);
    if (!HasAny(ground, LeafFlags::Gate)) join(zone, neighbor->DefaultZone);
  }
  const bool isAlone = neighbors.empty();
  DefaultZone = zone || isAlone ? zone : Tree->CreateZone(QuadZone::EType::Default);
  GateZone = gateZone || isAlone ? gateZone : Tree->CreateZone(QuadZone::EType::Gate);
}

QuadZone* QuadNode::GetZone(QuadZone::EType a_type) const {
  return a_type == QuadZone::EType::Gate ? GateZone : DefaultZone;
}

bool QuadNode::HasSameZoneNeighbor(const QuadNode* a_asNode, QuadZone::EType a_zoneType) {
  const QuadZone* asked = a_asNode ? a_asNode->GetZone(a_zoneType) : nullptr;
  if (!asked) return false;
  const auto isSame = [&](const QuadNode& a_node) {
    const QuadZone* zone = a_node.GetZone(a_zoneType);
    return zone && zone->Id == asked->Id;
  };
  if (isSame(*this)) return true;
  const List& neighbors = GetNeighbors(Tree->NeighborListWorkspace);
  return std::any_of(neighbors.begin(), neighbors.end(), [&](const QuadNode* node) { return isSame(*node); });
}

void QuadNode::InitializeGridNodes() {
  if (IsLeaf) return SetGridNodes();
  for (QuadNode* child : {UpRt, UpLf, LoLf, LoRt}) child->InitializeGridNodes();
}
void QuadNode::SetGridNodes() {
  if (Tree->Finalized) Tree->SetLeafNodes(*this);
}

// --- Edges ---

FixedPlane QuadNode::MakeWall(FixedValue a_x1, FixedValue a_y1, FixedValue a_x2, FixedValue a_y2) {
  return FixedPlane({a_x1, FixedValue::ONE, a_y1}, {a_x1, FixedValue::ZERO, a_y1}, {a_x2, FixedValue::ZERO, a_y2});
}

std::array<FixedPlane, 4> QuadNode::Wall() const {
  const auto& [min, center, max] = Bounds;
  return {MakeWall(min.x, max.y, max.x, max.y), MakeWall(max.x, max.y, max.x, min.y),
          MakeWall(max.x, min.y, min.x, min.y), MakeWall(min.x, min.y, min.x, max.y)};
}

const std::array<QuadNode::LineSegment, 4>& QuadNode::Segment() {
  if (!m_segments) {
    const auto& [min, center, max] = Bounds;
    m_segments = std::make_unique<std::array<LineSegment, 4>>(
        std::array{LineSegment(min.x, max.y - WALL_TRIM, max.x, max.y - WALL_TRIM),
                   LineSegment(max.x - WALL_TRIM, max.y, max.x - WALL_TRIM, min.y),
                   LineSegment(max.x, min.y + WALL_TRIM, min.x, min.y + WALL_TRIM),
                   LineSegment(min.x + WALL_TRIM, min.y, min.x + WALL_TRIM, max.y)});
  }
  return *m_segments;
}

bool QuadNode::GetWallHitExterior(const FixedRay& a_ray, WallDir& a_wallDir, FixedValue& a_when) const {
  a_wallDir = WallDir::Invalid;
  a_when = FixedValue::MaxValue;
  TestWall(WallDir::Top, a_ray.origin.y - Bounds.max.y, -a_ray.direction.y, a_wallDir, a_when);
  TestWall(WallDir::Right, a_ray.origin.x - Bounds.max.x, -a_ray.direction.x, a_wallDir, a_when);
  TestWall(WallDir::Bottom, Bounds.min.y - a_ray.origin.y, a_ray.direction.y, a_wallDir, a_when);
  TestWall(WallDir::Left, Bounds.min.x - a_ray.origin.x, a_ray.direction.x, a_wallDir, a_when);
  return a_wallDir != WallDir::Invalid;
}

QuadNode::LineSegment::LineSegment(FixedValue a_startX, FixedValue a_startY, FixedValue a_endX, FixedValue a_endY)
    : m_start(a_startX, a_startY), m_end(a_endX, a_endY) {
  const QuadPoint along = m_end - m_start;
  m_magnitude = along.Magnitude();
  m_invMagnitude = FixedValue::ONE / m_magnitude;
  m_dir = static_cast<FixedVector2>(along * m_invMagnitude);
}

bool QuadNode::LineSegment::ClosestPointOnSeg(QuadPoint a_center, QuadPoint& a_point) const {
  if (m_magnitude <= FixedValue::Epsilon) throw std::logic_error("Invalid segment length");
  const FixedValue along = FixedVector2::Dot(static_cast<FixedVector2>(a_center - m_start), m_dir);
  if (along < FixedValue::ZERO) {
    a_point = m_start;
  } else if (along > m_magnitude) {
    a_point = m_end;
  } else {
    a_point = m_start + QuadPoint(m_dir) * along;
  }
  return true;
}

bool QuadNode::LineSegment::SegmentCircle(QuadPoint a_center, FixedValue a_radius, QuadPoint& a_push) const {
  QuadPoint closest;
  ClosestPointOnSeg(a_center, closest);
  const QuadPoint away = a_center - closest;
  const FixedValue distance = away.Magnitude();
  if (distance > a_radius) return false;
  a_push =
      distance <= FixedValue::Epsilon ? QuadPoint::ZERO : away * (FixedValue::ONE / distance) * (a_radius - distance);
  return true;
}

std::string QuadNode::LineSegment::ToString() const {
  return fmt::format("{} --> {}", m_start.ToString(), m_end.ToString());
}

std::string QuadNode::ToString() const {
  const auto zone = [](const QuadZone* a_zone) { return a_zone ? a_zone->ToString() : std::string(); };
  return fmt::format("bnd={} dep={}{} loc={} flg={} dfz=[{}] gtz=[{}]", Bounds.ToString(), Depth, IsLeaf ? "*" : "",
                     static_cast<int>(Location), static_cast<int>(LeafNodeFlags()), zone(DefaultZone), zone(GateZone));
}

}  // namespace qorv
