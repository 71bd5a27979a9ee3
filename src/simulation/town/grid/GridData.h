// The grid of a town: square tiles with at most one occupant each, and the navigation tree for path finding. Owned by
// TownData. It is also the stored form of the layout.
//
// The tile coordinates start in the middle of the grid and can be negative. Tile (x, y) covers 11 units from (11 x, 11
// y) along the x and z axes of the world. Path nodes count half tiles: node (2 x + 1, 2 y + 1) is the centre of a tile.
//
// A new grid, or one read from JSON, is packed: it has the stored lists, but no occupants until LoadGrid is called.
// After that the occupants are authoritative, and the lists are updated whenever the grid is written.
//
// The implementation is split into GridData.cpp (cells and occupants), GridDataLayout.cpp (stored form),
// GridDataWalls.cpp (walls and roads), GridDataPlacement.cpp (placement of buildings), GridDataNavigation.cpp
// (navigation tree) and GridDataClearance.cpp (free positions and lines).
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/math/IntVector2.h"
#include "foundation/math/QuadPoint.h"
#include "simulation/town/grid/TileOccupant.h"
#include "simulation/town/grid/TileSize.h"
#include "simulation/units/TargetableInstance.h"
#include "simulation/units/navigation/LeafType.h"

namespace qorv {

class BuildingData;
class BuildingDataDefenseTower;
class BuildingInstance;
class BuildingTemplate;
class AttackPlaces;
class BuildingTileOccupant;
class BuildingView;
class GameInstance;
class LogSubSystem;
class PathResult;
class PathWindow;
class QSJsonReader;
class QuadNavTree;
class QuadPath;
class RandomManager;
class RoadTileOccupant;
class TownData;
class TownInstance;
class WallTileOccupant;
enum class WallType : int32_t;
struct BuildingPlacementEventData;
struct NodePassageRules;

class GridData : public Object {
  QORV_TYPE(GridData, Object)
 public:
  static constexpr int32_t QUAD_TILE_SCALE = 4;
  static LogSubSystem& SubSys;

  GridData();
  explicit GridData(QSJsonReader& a_reader);
  ~GridData() override;

  // --- Stored layout ---
  std::vector<Ref<BuildingData>> Buildings;  // without defence towers
  std::vector<Ref<BuildingDataDefenseTower>> DefenseBuildings;
  std::optional<std::string> EncodedRoads;  // two digits per tile; nullopt if the roads are generated
  std::string BitEncodedWalls;              // one bit per tile
  bool m_autoRouteRoads = false;
  int32_t m_roadGridX = 30;  // size of the encoded roads and walls
  int32_t m_roadGridY = 30;

  static Ref<GridData> CreatePOIGridData();
  void ClearDataPackFlag() { m_dataPackedForSerialization = false; }
  bool IsPacked() const { return m_dataPackedForSerialization; }
  void OnSerializing();
  void CopyGridContentsToLists();
  // Returns a packed copy without the buildings that have these ids. Its records are shared with this grid.
  Ref<GridData> PackWithout(const std::unordered_set<int32_t>& a_buildingIDs) const;
  void SetupLists(bool a_clear);
  void LoadGrid(TownInstance& a_town);
  void DecodeRoadsAndWalls(TownInstance& a_town);
  void DecodeWalls(TownData& a_townData, GameInstance* a_game);
  void DecodeRoads(TownInstance& a_town);
  int32_t GetWallCount() const;
  // The exits (see RoadTileOccupant) of each stored road tile, by x and y.
  using RoadArray = std::vector<std::vector<int32_t>>;
  RoadArray GetRoadArray() const;
  static RoadArray GetRoadArray(int32_t a_width, int32_t a_height, const std::string& a_text);
  void GenerateTestWalls();
  // Converts the record to the class that its template requires. Returns null if there is no template. In a supply run,
  // returns the record unchanged.
  static Ref<BuildingData> FixBuildingData(Ref<BuildingData> a_record, TownData& a_townData);
  // Returns false if a stored building overlaps another one or lies outside of the grid.
  static bool ValidateBuildingPositions(TownData& a_townData);

  // --- Size and coordinates ---
  void CreateGrid(TownData& a_townData);
  void Resize(TownData& a_townData, int32_t a_width, int32_t a_height);
  IntVector2 GridSize() const { return m_gridSize; }
  FixedVector2 GridSizeFixed() const { return {m_gridSize.X, m_gridSize.Y}; }
  IntVector2 Origin() const { return m_origin; }  // cell of tile (0, 0)
  FixedVector2 OriginFixed() const { return {m_origin.X, m_origin.Y}; }
  int32_t ValidMinX() const { return m_validTileMinX; }
  int32_t ValidMinY() const { return m_validTileMinY; }
  int32_t ValidMaxX() const { return m_validTileMaxX; }
  int32_t ValidMaxY() const { return m_validTileMaxY; }
  void SetBounds(int32_t a_xMin, int32_t a_xMax, int32_t a_yMin, int32_t a_yMax);
  bool WithinGridBounds(IntVector2 a_tile) const;

  static IntVector2 WorldToGridCoordinates(FixedVector3 a_position) {
    return {(a_position.x / TILE_SIZE).ToInt(), (a_position.z / TILE_SIZE).ToInt()};
  }
  static IntVector2 WorldToGridCoordinatesFloorInt(float a_x, float a_z);
  static FixedVector3 GridToWorldCoordinatesCentered(int32_t a_x, int32_t a_y) {
    return {FixedValue(a_x) * TILE_SIZE + HALF_TILE_SIZE, FixedValue(), FixedValue(a_y) * TILE_SIZE + HALF_TILE_SIZE};
  }
  static FixedVector3 GridToWorldCoordinatesCentered(IntVector2 a_tile) {
    return GridToWorldCoordinatesCentered(a_tile.X, a_tile.Y);
  }
  static FixedVector2 GenerateGridToWorldCoordinates(int32_t a_x, int32_t a_y) {
    return {static_cast<float>(a_x) * 11.0f, static_cast<float>(a_y) * 11.0f};
  }
  static FixedVector2 GenerateGridToWorldCoordinates(IntVector2 a_tile) {
    return GenerateGridToWorldCoordinates(a_tile.X, a_tile.Y);
  }
  static void AlignToTileCenter(FixedVector2& a_position);
  static void AlignToTileCenter(FixedVector3& a_position);
  FixedVector3 ClampPointToGridBounds(FixedVector3 a_position) const;

  static IntVector2 WorldToPathGridCoordinates(FixedVector2 a_position);
  static void FindClosestNode(FixedVector2 a_position, IntVector2& a_node) {
    a_node = WorldToPathGridCoordinates(a_position);
  }
  static FixedVector2 PathGridToWorldCoordinates(int32_t a_x, int32_t a_y) {
    return {FixedValue(a_x) * HALF_TILE_SIZE, FixedValue(a_y) * HALF_TILE_SIZE};
  }
  static FixedVector2 PathGridToWorldCoordinates(IntVector2 a_node) {
    return PathGridToWorldCoordinates(a_node.X, a_node.Y);
  }
  static IntVector2 ConvertGraphPositionToTilePosition(IntVector2 a_node);
  static IntVector2 ConvertTilePositionToGraphPosition(IntVector2 a_tile) {
    return {2 * a_tile.X + 1, 2 * a_tile.Y + 1};
  }
  static IntVector2 WorldToLOSGridCoords(FixedVector2 a_position);
  static FixedVector3 RandomWorldPointOnTile(IntVector2 a_tile, RandomManager& a_random);
  static float DistanceFromCenterOfTile(float a_z, int32_t a_tileZ);
  static float DistanceFromCenterOfTile(float a_x, float a_z, int32_t a_tileX, int32_t a_tileZ);

  // --- Occupants ---
  // Raised after each change.
  Event<> OccupantAdded;
  Event<> OccupantRemoved;

  bool HasCells() const { return !m_grid.empty(); }
  // a_column and a_row are indices of the array. Returns null outside of it.
  TileOccupant* Cell(int32_t a_column, int32_t a_row) const {
    return IsCell(a_column, a_row) ? m_grid[Index(a_column, a_row)].Get() : nullptr;
  }
  TileOccupant* GetOccupant(int32_t a_x, int32_t a_y) const { return Cell(a_x + m_origin.X, a_y + m_origin.Y); }
  TileOccupant* GetOccupant(IntVector2 a_tile) const { return GetOccupant(a_tile.X, a_tile.Y); }
  TileOccupant* GetOccupantAtPosition(FixedVector3 a_position) const {
    return GetOccupant(WorldToGridCoordinates(a_position));
  }

  // Removes the occupants that lie completely within the new footprint. If another one overlaps it, throws and changes
  // nothing.
  void AddOccupant(Ref<TileOccupant> a_occupant, bool a_rebuildPathData, bool a_addToPathGrid);
  void RemoveOccupant(Ref<TileOccupant> a_occupant, bool a_rebuildPathData, bool a_destroy, bool a_replaceWithEmpty,
                      bool a_activeTown, bool a_removeFromPathGrid);
  void AddEmptyTiles();
  // Sets the cell without checks and events. Ignores cells outside of the grid.
  void SetCell(int32_t a_column, int32_t a_row, Ref<TileOccupant> a_occupant);

  bool HasBuildings() const;
  std::vector<Ref<BuildingData>> AllBuildings() const;  // from the stored lists
  // Sorted by rows.
  std::vector<Ref<BuildingTileOccupant>> GetBuildings(bool a_includeWalls) const;
  std::vector<Ref<RoadTileOccupant>> GetRoads() const;  // including empty plots
  std::vector<Ref<WallTileOccupant>> GetWalls() const;  // including gates

  // FindBuilding and FindTowerCopies do not find walls.
  BuildingTileOccupant* FindBuilding(int32_t a_buildingId) const;
  BuildingTileOccupant* FindBuilding(const BuildingInstance* a_instance) const;
  BuildingTileOccupant* FindBuilding(const std::string& a_identifier) const;
  std::vector<Ref<BuildingTileOccupant>> FindTowerCopies(int32_t a_templateId) const;
  WallTileOccupant* FindWall(const BuildingInstance* a_instance) const;
  int32_t AllocBuildingId();
  void ReuseBuildingIds() { m_nextBuildingId = m_freeBuildingIdsEnd = 0; }  // starts again with the lowest free id

  // --- Views ---
  void CreateMeshes();
  void CommitRoadShapes();
  void DestroyMeshes();
  void ChangeBuilding(InterfaceRef<BuildingView> a_newObject, const BuildingInstance* a_instance);
  void ReplaceBuildingLocation(BuildingView* a_object) const;

  // --- Walls and roads ---
  // Indexed by the neighbours that are walls, as bit flags: 1 at y - 1, 2 at x + 1, 4 at y + 1, 8 at x - 1.
  static const std::array<WallType, 16> c_walls;
  static const std::array<uint8_t, 16> c_wallRot;
  int32_t GetWallNeighbors(IntVector2 a_tile) const;
  // Returns null and sets a_rotation to 1 if the wall has no neighbours and a_generateDefault is false.
  BuildingTemplate* FindWallTemplateAndRotation(IntVector2 a_tile, int32_t& a_rotation, bool a_generateDefault) const;
  int32_t GetGateRotation(IntVector2 a_tile) const;  // determined by the adjacent walls, otherwise by the road
  // Determined by the adjacent roads and empty plots; -1 if there are none.
  void GetGateRotation(IntVector2 a_tile, int32_t& a_rotation) const;
  void UpdateAdjacentWalls(IntVector2 a_tile, const BuildingView* a_object);
  void SimplifyStraightWallSections();
  bool IsWall(IntVector2 a_tile) const;  // also true for gates
  bool IsRoadTile(int32_t a_x, int32_t a_y, bool a_includeGates) const;
  void RebuildRoadTileList(bool a_force);
  void MarkRoadsModified() { m_needToCheckRoads = true; }
  RoadTileOccupant* GetRandomRoadTile(RandomManager& a_random) const;  // returns an empty plot if the town has no roads

  // --- Placement of buildings: at least 4 tiles from the edge and without overlap ---
  bool CheckGridPlacementBounds(int32_t a_column, int32_t a_row, int32_t a_width, int32_t a_height) const;
  bool IsWithinGridPlacementBounds(IntVector2 a_tile, int32_t a_width, int32_t a_height) const;
  bool IsBuildingEntirelyOnGrid(const BuildingInstance& a_instance, IntVector2 a_tile) const;
  // Ignores the current position of a_instance.
  bool CanPlaceBuilding(const BuildingInstance& a_instance, IntVector2 a_tile) const;
  bool CanPlaceBuilding(const BuildingTemplate& a_template, int32_t a_buildingId, IntVector2 a_tile) const;
  bool IsValidBuildingPlacement(const BuildingInstance* a_instance, IntVector2 a_tile) const;
  bool CanPlaceWallGroup(IntVector2 a_tile, int32_t a_width, int32_t a_height) const;
  bool IsAreaEmpty(const BuildingTemplate& a_template, IntVector2 a_tile) const;
  // Returns the nearest free tile for a new building, or a_tile if there is none within 15 tiles.
  IntVector2 FindEmptyArea(IntVector2 a_tile, const BuildingTemplate& a_template) const;
  // Returns the first tile that passes a_test, searching in growing squares around a_tile. Returns a_tile if there is
  // none.
  static IntVector2 FindInSquares(IntVector2 a_tile, const std::function<bool(IntVector2)>& a_test);
  IntVector2 GenerateWorldToGridCoordinates(FixedValue a_worldX, FixedValue a_worldZ,
                                            BuildingPlacementEventData* a_eventData) const;
  Vector2 EvaluateNewBuildingPosition(BuildingPlacementEventData& a_eventData) const;
  void GetBuildingsInSquare(FixedVector3 a_position, FixedValue a_radius, TargetableInstance::TargetingFlags a_flags,
                            std::vector<Ref<BuildingInstance>>& a_output) const;

  // --- Navigation tree ---
  QuadNavTree* NavTree() const { return m_quadNavTree.get(); }  // null before CreateGrid
  AttackPlaces& PlacesToAttack() const { return *m_attackPlaces; }
  static std::unique_ptr<QuadNavTree> CreateQuadNavTree(const TownData& a_townData);
  void CreateNavTree(const TownData& a_townData);
  // Builds the tree again from the current occupants. Only RebuildNavTree and LoadGrid add roads to it.
  void RebuildNavTree(const TownData& a_townData);
  // These return true if the tree may have changed. Call RebuildPathData afterwards.
  bool AddTileToQuadTree(int32_t a_tileX, int32_t a_tileY, LeafType a_type);
  bool ReplaceTileInQuadTree(int32_t a_tileX, int32_t a_tileY, LeafType a_from, LeafType a_to);
  bool AddWallToNavTree(const WallTileOccupant& a_wall);
  void AddPathNodeOccupant(const TileOccupant& a_occupant, bool a_rebuildPathMetadata);
  void RemovePathNodeOccupant(const TileOccupant& a_occupant, bool a_rebuildPathMetadata);
  void RebuildPathData();

  // Fills a_result. It has no points if there is no path. a_large keeps a distance from obstacles. For a_window see
  // QuadPath.
  void GeneratePath(const NodePassageRules& a_rules, FixedVector3 a_start, FixedVector3 a_end, bool a_preferRoads,
                    bool a_large, PathResult& a_result, const PathWindow* a_window = nullptr);

  // --- Free positions and lines ---
  bool IsNodeClear(FixedVector3 a_position, const NodePassageRules& a_rules) const;
  bool IsValidPosition(FixedVector3 a_position, const NodePassageRules& a_rules) const {
    return IsNodeClear(a_position, a_rules);
  }
  // Returns true if a unit can stand at a_position. If a building is there, moves a_position and a_pathNode to its
  // border first.
  bool FindReachablePosition(const NodePassageRules& a_rules, FixedVector2& a_position, IntVector2& a_pathNode) const;
  bool IsLineClearSimple(const NodePassageRules& a_rules, IntVector2 a_node0, IntVector2 a_node1) const;
  TileOccupant* GetPathBlocker(IntVector2 a_blockedNode) const;
  // Gates block attacks, whatever a_rules says.
  bool IsAttackPathClear(const NodePassageRules& a_rules, FixedVector3 a_start, FixedVector3 a_end,
                         TileOccupant*& a_blocker) const;
  bool IsAttackPathClearSimple(const NodePassageRules& a_rules, FixedVector3 a_start, FixedVector3 a_end) const;
  bool IsWalkingPathClear(const NodePassageRules& a_rules, FixedVector3 a_start, FixedVector3 a_end,
                          TileOccupant*& a_blocker) const;
  bool IsWalkingPathClear(const NodePassageRules& a_rules, FixedVector3 a_start, FixedVector3 a_end) const;
  // a_blocker is set to the adjacent building that is nearest to a_otherPosition, or null.
  bool IsPositionClear(const NodePassageRules& a_rules, FixedVector3 a_position, FixedVector3 a_otherPosition,
                       TileOccupant*& a_blocker, bool a_checkLOS) const;
  static FixedVector3 GetAdjacentPosition(FixedVector3 a_position, IntVector2 a_tile);
  static FixedVector3 GetAdjacentPosition(FixedVector3 a_position, FixedVector3 a_worldPosition);
  FixedVector3 GetNearestOpenNodePosition(FixedVector3 a_position) const;
  // Calls a_test with the tiles of each ring around a_center, sorted by distance to a_sortPoint, until it returns true.
  using TileTest = std::function<bool(const std::vector<IntVector2>&)>;
  void RadialTileSearch(IntVector2 a_center, int32_t a_startWidth, int32_t a_startHeight, FixedVector2 a_sortPoint,
                        const TileTest& a_test) const;
  FixedVector3 FindValidSpawnPosition(const NodePassageRules& a_rules, FixedVector3 a_position,
                                      bool a_exhaustiveSearch) const;
  // Calculates how a circle that moves in a_direction must be pushed to leave an obstacle. Returns false if it does not
  // need to move or cannot.
  bool CalculateObstaclePushVector(FixedValue a_radius, FixedVector3 a_position, const NodePassageRules& a_rules,
                                   FixedVector2 a_direction, FixedVector2& a_push) const;

 private:
  bool IsCell(int32_t a_column, int32_t a_row) const {
    return a_column >= 0 && a_row >= 0 && a_column < m_gridSize.X && a_row < m_gridSize.Y;
  }
  size_t Index(int32_t a_column, int32_t a_row) const {
    return static_cast<size_t>(a_column) * static_cast<size_t>(m_gridSize.Y) + static_cast<size_t>(a_row);
  }
  template <class T, class Visit>
  void ForEach(Visit a_visit) const;
  template <class T>
  std::vector<Ref<T>> All() const;
  template <class Test>
  BuildingTileOccupant* FindFirstBuilding(Test a_test) const;
  template <class Blocks>
  bool IsFree(IntVector2 a_tile, IntVector2 a_size, Blocks a_blocks) const;

  // Returns the occupants that a_occupant would replace. Throws if it cannot be placed.
  std::vector<Ref<TileOccupant>> FindReplaced(const TileOccupant& a_occupant) const;
  Ref<TileOccupant> EmptyPlot(IntVector2 a_tile, bool a_createMesh) const;
  void CutRoadsAtEdges();

  void CopyContentsTo(GridData& a_stored, const std::unordered_set<int32_t>& a_without) const;
  void OnDeserialized();
  void LoadBuildings(TownInstance& a_town);
  void StoreUnplaced(Ref<BuildingData> a_record, const std::string& a_why);
  IntVector2 StoredToCell(IntVector2 a_stored) const;

  void FinishNavTree();
  bool AddBuildingToNavTree(const BuildingTileOccupant& a_building);
  void MergeAround(const TileOccupant& a_occupant, bool a_changed);
  bool IsLineClear(const NodePassageRules& a_rules, FixedVector3 a_start, FixedVector3 a_end,
                   TileOccupant*& a_blocker) const;

  GameInstance* m_game = nullptr;  // set by LoadGrid
  int32_t m_validTileMinX = 0;
  int32_t m_validTileMinY = 0;
  int32_t m_validTileMaxX = 0;
  int32_t m_validTileMaxY = 0;
  IntVector2 m_gridSize;
  std::vector<Ref<TileOccupant>> m_grid;  // column by column
  IntVector2 m_origin;
  std::unique_ptr<QuadNavTree> m_quadNavTree;
  std::unique_ptr<QuadPath> m_pathFinder;
  std::unique_ptr<AttackPlaces> m_attackPlaces;  // depends on m_quadNavTree
  bool m_needToCheckRoads = false;
  bool m_dataPackedForSerialization = false;
  std::vector<Ref<BuildingData>> m_unplaced;  // stored buildings without a valid place; they are saved again
  int32_t m_nextBuildingId = 0;               // last assigned id
  int32_t m_freeBuildingIdsEnd = 0;           // all ids between m_nextBuildingId and this one are free
  std::vector<Ref<RoadTileOccupant>> m_allRoadTiles;
};

}  // namespace qorv
