// Keeps the navigation tree up to date: open ground, roads, obstacles and the border around obstacles.
#include <cmath>

#include "foundation/logging/Log.h"
#include "foundation/math/FixedMath.h"
#include "simulation/game/RandomManager.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/AttackPlaces.h"
#include "simulation/units/navigation/PathResult.h"
#include "simulation/units/navigation/QuadNavTree.h"
#include "simulation/units/navigation/QuadPath.h"

namespace qorv {

// --- Coordinates ---

IntVector2 GridData::WorldToPathGridCoordinates(FixedVector2 a_position) {
  return {FixedMath::Round(a_position.x / HALF_TILE_SIZE).ToInt(),
          FixedMath::Round(a_position.y / HALF_TILE_SIZE).ToInt()};
}

static int32_t FloorHalf(int32_t a_value) {
  return static_cast<int32_t>(std::floor(static_cast<float>(a_value) * 0.5f));
}
IntVector2 GridData::ConvertGraphPositionToTilePosition(IntVector2 a_node) {
  return {FloorHalf(a_node.X), FloorHalf(a_node.Y)};
}

IntVector2 GridData::WorldToLOSGridCoords(FixedVector2 a_position) {
  // Rounds halves to the nearest even number.
  const auto round = [](FixedValue a_value) {
    return static_cast<int32_t>(std::nearbyint((a_value / HALF_TILE_SIZE).ToFloat()));
  };
  return {round(a_position.x), round(a_position.y)};
}

FixedVector3 GridData::RandomWorldPointOnTile(IntVector2 a_tile, RandomManager& a_random) {
  const FixedValue x = FixedValue(a_tile.X) * TILE_SIZE + a_random.NextFixed(FixedValue::ZERO, TILE_SIZE);
  const FixedValue z = FixedValue(a_tile.Y) * TILE_SIZE + a_random.NextFixed(FixedValue::ZERO, TILE_SIZE);
  return {x, FixedValue::ZERO, z};
}

static float TileCenter(int32_t a_tile) {
  return static_cast<float>(a_tile + 1) * 11.0f - 5.5f;
}
float GridData::DistanceFromCenterOfTile(float a_z, int32_t a_tileZ) {
  return std::fabs(11.0f * static_cast<float>(a_tileZ) + 5.5f - a_z);
}
float GridData::DistanceFromCenterOfTile(float a_x, float a_z, int32_t a_tileX, int32_t a_tileZ) {
  const float x = TileCenter(a_tileX) - a_x;
  const float z = TileCenter(a_tileZ) - a_z;
  return std::sqrt(x * x + z * z);
}

// --- Navigation tree ---

std::unique_ptr<QuadNavTree> GridData::CreateQuadNavTree(const TownData& a_townData) {
  const FixedValue side = FixedValue(std::max(a_townData.Rows(), a_townData.Columns())) * TILE_SIZE;
  auto tree = std::make_unique<QuadNavTree>();
  tree->Initialize(QuadBounds::FromCenterSize(QuadPoint::ZERO, {side, side}), false,
                   TILE_SIZE / FixedValue(QUAD_TILE_SCALE), a_townData.Columns() * QUAD_TILE_SCALE,
                   a_townData.Rows() * QUAD_TILE_SCALE);
  return tree;
}
void GridData::CreateNavTree(const TownData& a_townData) {
  const uint32_t changes = m_quadNavTree ? m_quadNavTree->Changes + 1 : 0;
  m_quadNavTree = CreateQuadNavTree(a_townData);
  m_quadNavTree->Changes += changes;  // otherwise paths through the old tree would seem valid
  m_quadNavTree->NoteChange(*m_quadNavTree->Root);
  m_attackPlaces = std::make_unique<AttackPlaces>(*this);
}

void GridData::RebuildNavTree(const TownData& a_townData) {
  CreateNavTree(a_townData);
  for (const bool walls : {false, true}) {
    for (const Ref<BuildingTileOccupant>& building : GetBuildings(true)) {
      if ((As<WallTileOccupant>(building.Get()) != nullptr) == walls) AddPathNodeOccupant(*building, false);
    }
  }
  FinishNavTree();
}

void GridData::FinishNavTree() {
  if (!m_quadNavTree) return;
  for (int32_t x = 0; x < m_gridSize.X; ++x) {
    for (int32_t y = 0; y < m_gridSize.Y; ++y) {
      const IntVector2 tile = IntVector2(x, y) - m_origin;
      if (IsRoadTile(tile.X, tile.Y, false)) AddTileToQuadTree(tile.X, tile.Y, LeafType::Road);
    }
  }
  SimplifyStraightWallSections();
  m_quadNavTree->Root->EnsureMerged();
  m_quadNavTree->PostInitialize();
}

static QuadPoint QuadCenter(const QuadNavTree& a_tree, int32_t a_quadX, int32_t a_quadY) {
  return {FixedValue(a_quadX) * a_tree.QuadSize + a_tree.HalfQuadSize,
          FixedValue(a_quadY) * a_tree.QuadSize + a_tree.HalfQuadSize};
}

// Calls a_change with the centre of each of the 4 x 4 squares of a tile and its indices.
template <class Change>
static bool ForEachQuad(const QuadNavTree& a_tree, IntVector2 a_tile, Change a_change) {
  bool changed = false;
  for (int32_t i = 0; i < GridData::QUAD_TILE_SCALE; ++i) {
    for (int32_t j = 0; j < GridData::QUAD_TILE_SCALE; ++j) {
      const QuadPoint center =
          QuadCenter(a_tree, a_tile.X * GridData::QUAD_TILE_SCALE + i, a_tile.Y * GridData::QUAD_TILE_SCALE + j);
      if (a_change(center, i, j)) changed = true;
    }
  }
  return changed;
}

static bool IsInTree(const QuadNavTree& a_tree, int32_t a_x, int32_t a_y) {
  const int32_t half = a_tree.Width / GridData::QUAD_TILE_SCALE / 2;
  return a_x >= -half && a_y >= -half && a_x < half && a_y < half;
}

bool GridData::AddTileToQuadTree(int32_t a_tileX, int32_t a_tileY, LeafType a_type) {
  return IsInTree(*m_quadNavTree, a_tileX, a_tileY) &&
         m_quadNavTree->Root->InsertTownTile(QuadPoint(GridToWorldCoordinatesCentered(a_tileX, a_tileY)), a_type);
}
bool GridData::ReplaceTileInQuadTree(int32_t a_tileX, int32_t a_tileY, LeafType a_from, LeafType a_to) {
  return IsInTree(*m_quadNavTree, a_tileX, a_tileY) &&
         m_quadNavTree->Root->ReplaceTownTileWith(QuadPoint(GridToWorldCoordinatesCentered(a_tileX, a_tileY)), a_from,
                                                  a_to);
}

bool GridData::AddWallToNavTree(const WallTileOccupant& a_wall) {
  const bool isGate = a_wall.WallType() == WallType::Gate;
  return ForEachQuad(*m_quadNavTree, a_wall.GridPos, [&](QuadPoint a_center, int32_t i, int32_t j) {
    const LeafType type =
        a_wall.Covers(i, j) ? (isGate ? LeafType::Gate : LeafType::Wall) : (isGate ? LeafType::Road : LeafType::Empty);
    return m_quadNavTree->Root->InsertTile(a_center, type, false);
  });
}

// --- Buildings and walls ---

void GridData::MergeAround(const TileOccupant& a_occupant, bool a_changed) {
  const auto corner = [](int32_t a_x, int32_t a_y) {
    return QuadPoint(FixedValue(a_x) * TILE_SIZE, FixedValue(a_y) * TILE_SIZE);
  };
  const IntVector2 tile = a_occupant.GridPos;
  m_quadNavTree->BottomUpMergeTest(corner(tile.X - 1, tile.Y - 1),
                                   corner(tile.X + a_occupant.Width() + 1, tile.Y + a_occupant.Height() + 1));
  if (a_changed) m_quadNavTree->RebuildZones();
}

bool GridData::AddBuildingToNavTree(const BuildingTileOccupant& a_building) {
  const IntVector2 tile = a_building.GridPos;
  const int32_t width = a_building.Width();
  const int32_t height = a_building.Height();
  bool changed = false;
  if (!a_building.Template()->m_hasSkirt) {
    for (int32_t x = tile.X; x < tile.X + width; ++x) {
      for (int32_t y = tile.Y; y < tile.Y + height; ++y) changed |= AddTileToQuadTree(x, y, LeafType::Building);
    }
    return changed;
  }
  // The outermost squares of a skirt remain free.
  for (int32_t row = 1; row < QUAD_TILE_SCALE * height - 1; ++row) {
    for (int32_t column = 1; column < QUAD_TILE_SCALE * width - 1; ++column) {
      const QuadPoint center =
          QuadCenter(*m_quadNavTree, QUAD_TILE_SCALE * tile.X + column, QUAD_TILE_SCALE * tile.Y + row);
      changed |= m_quadNavTree->Root->InsertTile(center, LeafType::Building, false);
    }
  }
  return changed;
}

void GridData::AddPathNodeOccupant(const TileOccupant& a_occupant, bool a_rebuildPathMetadata) {
  if (!a_occupant.ShouldAddToPathGraph() || !m_quadNavTree) return;
  const IntVector2 tile = a_occupant.GridPos;
  const int32_t width = a_occupant.Width();
  const int32_t height = a_occupant.Height();
  bool changed = false;
  if (const auto* wall = dynamic_cast<const WallTileOccupant*>(&a_occupant)) {
    changed = AddWallToNavTree(*wall);
  } else if (const auto* building = dynamic_cast<const BuildingTileOccupant*>(&a_occupant)) {
    changed = AddBuildingToNavTree(*building);
  } else {
    return;
  }
  // Mark the free tiles around the obstacle as its border.
  for (int32_t x = tile.X - 1; x <= tile.X + width; ++x) {
    for (int32_t y = tile.Y - 1; y <= tile.Y + height; ++y) {
      const bool isInside = x >= tile.X && x < tile.X + width && y >= tile.Y && y < tile.Y + height;
      if (!isInside && ReplaceTileInQuadTree(x, y, LeafType::Empty, LeafType::ObstacleBorder)) changed = true;
    }
  }
  if (a_rebuildPathMetadata) MergeAround(a_occupant, changed);
}

// Returns the node at the centre of the tile that is at least as large as the tile.
static const QuadNode& NodeOfTile(const QuadNavTree& a_tree, int32_t a_x, int32_t a_y) {
  const QuadPoint center(GridData::GridToWorldCoordinatesCentered(a_x, a_y));
  QuadNode* node = a_tree.Root;
  while (!node->IsLeaf) node = node->GetNode(center);
  return *node->AtLeastTile();
}

static bool IsObstacleNear(const QuadNavTree& a_tree, int32_t a_x, int32_t a_y) {
  for (int32_t x = a_x - 1; x <= a_x + 1; ++x) {
    for (int32_t y = a_y - 1; y <= a_y + 1; ++y) {
      const QuadNode& node = NodeOfTile(a_tree, x, y);
      if (node.GetBlockedState(LeafFlags::Undefined, LeafFlags::DefaultBlocked) == BlockState::Fully) return true;
    }
  }
  return false;
}

void GridData::RemovePathNodeOccupant(const TileOccupant& a_occupant, bool a_rebuildPathMetadata) {
  if (!a_occupant.ShouldAddToPathGraph() || !m_quadNavTree) return;
  if (!dynamic_cast<const BuildingTileOccupant*>(&a_occupant)) return;
  const IntVector2 tile = a_occupant.GridPos;
  const int32_t width = a_occupant.Width();
  const int32_t height = a_occupant.Height();
  bool changed = false;
  for (int32_t x = tile.X; x < tile.X + width; ++x) {
    for (int32_t y = tile.Y; y < tile.Y + height; ++y) {
      if (AddTileToQuadTree(x, y, LeafType::ObstacleBorder)) changed = true;
    }
  }
  // Reset the border tiles that have no other obstacle nearby.
  for (int32_t x = tile.X - 1; x <= tile.X + width + 1; ++x) {
    for (int32_t y = tile.Y - 1; y <= tile.Y + height + 1; ++y) {
      const QuadNode& node = NodeOfTile(*m_quadNavTree, x, y);
      if (node.GetUniformChildType() != LeafType::ObstacleBorder || node.Size() != TILE_SIZE) continue;
      if (IsObstacleNear(*m_quadNavTree, x, y)) continue;
      if (AddTileToQuadTree(x, y, LeafType::Empty)) changed = true;
    }
  }
  if (!a_rebuildPathMetadata) return;

  if (dynamic_cast<const WallTileOccupant*>(&a_occupant)) {
    // SimplifyStraightWallSections may have marked the neighbours as solid. Restore their shapes.
    for (const IntVector2 offset : {IntVector2(-1, 0), {0, -1}, {0, 1}, {1, 0}}) {
      const auto* wall = As<WallTileOccupant>(GetOccupant(tile + offset));
      if (!wall || !wall->IsStraightWall() || !wall->BuildingInstance() || !wall->BuildingInstance()->IsAlive())
        continue;
      if (AddWallToNavTree(*wall)) changed = true;
    }
  }
  MergeAround(a_occupant, changed);
}

void GridData::RebuildPathData() {
  if (!m_quadNavTree) return;
  SimplifyStraightWallSections();
  m_quadNavTree->Root->EnsureMerged();
  m_quadNavTree->RebuildZones();
}

void GridData::GeneratePath(const NodePassageRules& a_rules, FixedVector3 a_start, FixedVector3 a_end,
                            bool a_preferRoads, bool a_large, PathResult& a_result, const PathWindow* a_window) {
  a_result.Clear();
  a_result.m_startPos = a_start.xz();
  a_result.m_endPos = a_end.xz();
  a_result.m_rules = a_rules;
  a_result.m_preferRoads = a_preferRoads;
  a_result.m_ground = m_quadNavTree->Changes;
  try {
    m_pathFinder->FindPath(*m_quadNavTree, QuadPoint(a_start), QuadPoint(a_end), a_preferRoads, a_rules,
                           a_result.m_path, a_large ? FixedValue::TWO : FixedValue::ZERO, this, a_window);
  } catch (const std::exception& error) {
    // Very rarely, the open list of the path search throws because two entries have the same rank. Continue the tick
    // without a path.
    a_result.m_path.clear();
    log::Final(SubSys.Warning() + "No path from " + a_start.ToString() + ": " + error.what());
  }
  a_result.m_searched = m_pathFinder->Searched();
}

}  // namespace qorv
