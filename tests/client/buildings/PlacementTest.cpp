// Moving and placing buildings, walls and rows of walls in the town editor.
#include "client/buildings/PlacementManager.h"

#include <gmock/gmock.h>

#include "client/buildings/BuildingDataRenderController.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/camera/QorvSimCamera.h"
#include "client/combat/TintCurveBehaviour.h"
#include "client/town/TownRenderer.h"
#include "engine/screen/Input.h"
#include "engine/view/Camera.h"
#include "engine/view/RayBox.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/RandomManager.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/land/EnvironmentInstance.h"
#include "simulation/town/land/EnvironmentTemplate.h"
#include "simulation/units/TowerDataTemplate.h"
#include "tests/client/town/TestTownScene.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

constexpr int32_t c_house = 1;  // covers one tile

struct PlacementTest : testing::Test, TestTownScene {
  PlacementManager& placement = PlacementManager::Get();
  WallPlacementManager& walls = WallPlacementManager::Get();
  TownInstance& town;
  GridData& grid;

  PlacementTest() : town(LoadEmpty()), grid(*town.Data->Grid) { input().InMoveMode = true; }

  TownInstance& LoadEmpty() {
    Load();
    TownInstance& loaded = *Game().PlayerTown;
    for (const Ref<BuildingInstance>& building : loaded.GetBuildingTargets(true)) {
      loaded.RemoveBuilding(*building, true, false);
    }
    return loaded;
  }
  InputManager& input() { return InputManager::Get(); }
  BuildingTemplate& Wall(WallType a_shape = WallType::Straight) {
    return *BuildingManager::Get().GetWallTemplate(a_shape);
  }

  static Vector3 Middle(IntVector2 a_tile) { return GridData::GridToWorldCoordinatesCentered(a_tile).ToVector(); }
  BuildingInstance* At(int32_t a_x, int32_t a_y) {
    const auto* found = As<BuildingTileOccupant>(grid.GetOccupant(a_x, a_y));
    return found ? found->BuildingInstance() : nullptr;
  }
  WallType ShapeAt(int32_t a_x, int32_t a_y) {
    const auto* wall = As<WallTileOccupant>(grid.GetOccupant(a_x, a_y));
    return wall ? wall->WallType() : WallType::NotAWall;
  }
  BuildingRenderBehavior& ViewAt(int32_t a_x, int32_t a_y) { return *BuildingRenderBehavior::Of(At(a_x, a_y)); }

  // Places a building as if it was dragged from its card and confirmed.
  BuildingInstance& Add(BuildingTemplate& a_kind, IntVector2 a_tile) {
    const auto group = placement.CreateAllBuildingDataAndInstances(&a_kind);
    EXPECT_TRUE(placement.TryPositionBuildingGroup(group, Middle(a_tile), false, false));
    EXPECT_EQ(group.at(0)->Tile->GridPos, a_tile);
    return *group.at(0);
  }
  BuildingInstance& AddHouse(IntVector2 a_tile) { return Add(*BuildingManager::Get().FindBuilding(c_house), a_tile); }
  void Lift(int32_t a_x, int32_t a_y) {
    SceneObject* object = &ViewAt(a_x, a_y).Owner();
    input().OnBuildingSelected(object, false);
    input().OnBuildingMoving(object);
  }
  bool Drop(IntVector2 a_tile) {
    input().GetSelectedObjectBuildingClientData()->MoveBuilding(Middle(a_tile));
    input().BuildingDragStopped();
    return placement.ChangeBuildingLocation();
  }
  std::vector<std::string> GhostTiles() {
    std::vector<std::string> tiles;
    for (const auto* view : TownClientManager::BuildingContainer->GetAllInChildren<BuildingRenderBehavior>()) {
      if (!view->Instance() || !view->Instance()->Data->m_isGhostWall) continue;
      const Vector3 at = view->Owner().Position();
      tiles.push_back(GridData::WorldToGridCoordinatesFloorInt(at.x, at.z).ToString());
    }
    return tiles;
  }
  // Moves a finger over the ground.
  void Drag(Vector3 a_from, Vector3 a_to) {
    const auto pixel = [](Vector3 a_place) { return QorvSimCamera::MainCamera()->WorldToPixel(a_place).XY(); };
    const Vector2 from = pixel(a_from);
    const Vector2 to = pixel(a_to);
    Input::FingerDown(1, from);
    for (int i = 0; i <= 10; ++i) {
      Frames(1);
      Input::FingerMove(1, Lerp(from, to, static_cast<float>(i) / 10));
    }
    Frames(2);
    Input::FingerUp(1, to);
    Frames(3);
  }
  static std::string Tile(int32_t a_x, int32_t a_y) { return IntVector2(a_x, a_y).ToString(); }
  // Allows the player to add a_count more walls.
  void AffordWalls(int32_t a_count) {
    for (const WallType shape :
         {WallType::Straight, WallType::Corner, WallType::Tee, WallType::Cross, WallType::Gate}) {
      Wall(shape).m_placementCost = 1;
    }
    town.TakeTownSnapshot();  // updates the construction points
    TownDataManager::Get().FindTownData(town.TownLevel())->m_totalConstructionPts = town.ConstructPts() + a_count;
  }
};

TEST_F(PlacementTest, MovesBuildingToFreeTilesOnly) {
  BuildingInstance& house = AddHouse({0, 0});
  AddHouse({3, 0});
  Lift(0, 0);
  EXPECT_FALSE(Drop({3, 0}));
  EXPECT_EQ(At(0, 0), &house);
  EXPECT_TRUE(input().IsMovingBuilding());
  EXPECT_TRUE(Drop({5, 5}));
  EXPECT_EQ(At(5, 5), &house);
  EXPECT_FALSE(At(0, 0));
  EXPECT_FALSE(input().SelectedObject());
  EXPECT_LT(Distance(ViewAt(5, 5).Owner().Position(), Middle({5, 5})), 0.01f);

  // A canceled move returns the building to its tile. A removed building becomes available again.
  Lift(5, 5);
  ViewAt(5, 5).MoveBuilding(Middle({8, 8}));
  placement.ReplaceBuilding();
  EXPECT_LT(Distance(ViewAt(5, 5).Owner().Position(), Middle({5, 5})), 0.01f);
  const BuildingTemplate& kind = *house.Template();
  placement.RemoveBuilding(&ViewAt(5, 5));
  EXPECT_FALSE(At(5, 5));
  EXPECT_EQ(town.GetBuildingQuantity(kind), 1);
}

TEST_F(PlacementTest, NewBuildingLeavesNoHole) {
  const auto countHoles = [] {
    const int32_t hole = TownClientManager::Get().Renderer()->Environment()->GetRandomPlotHoleTID(1);
    const GameObjectPool* pool = GameObjectPool::GetPool(hole);
    return pool ? pool->CountActive() : 0;
  };
  const auto group = placement.CreateAllBuildingDataAndInstances(BuildingManager::Get().FindBuilding(c_house).Get());
  ASSERT_TRUE(placement.TryPositionBuildingGroup(group, Middle({0, 0}), true, false));
  EXPECT_EQ(countHoles(), 0);
  EXPECT_TRUE(Drop({5, 5}));
  Lift(5, 5);
  EXPECT_EQ(countHoles(), 1);
}

// The first two buildings of the group would fit, but the third one is too large.
TEST_F(PlacementTest, PlacesWholeGroupOrNothing) {
  AddHouse({0, 0});
  PlacementManager::BuildingGroup group;
  for (int i = 0; i < 3; ++i) {
    const Ref<BuildingTemplate> kind = BuildingManager::Get().FindBuilding(c_house);
    group.push_back(placement.CreateAllBuildingDataAndInstances(kind.Get()).at(0));
  }
  const auto tooLarge = New<BuildingTemplate>();
  tooLarge->Dimension = {40, 40};
  group[2]->Data->SetTemplate(tooLarge);
  EXPECT_FALSE(placement.TryPositionBuildingGroup(group, Middle({3, 3}), false, false));
  EXPECT_EQ(town.Buildings().size(), 1u);
  EXPECT_EQ(grid.GetBuildings(true).size(), 1u);
}

TEST_F(PlacementTest, WallLineEndsAtFirstObstacle) {
  Add(Wall(), {0, 0});
  AffordWalls(5);
  Lift(0, 0);
  ViewAt(0, 0).MoveBuilding(Middle({0, 0}) + Vector3{5, 0, 0});  // too short to reach the next tile
  ViewAt(0, 0).SnapBuilding();
  EXPECT_THAT(GhostTiles(), UnorderedElementsAre(Tile(1, 0), Tile(0, 1), Tile(-1, 0), Tile(0, -1)));
  walls.UpdateWallDrag(Middle({3, -3}));
  Frames(1);
  EXPECT_THAT(GhostTiles(), ElementsAre(Tile(1, 0), Tile(2, 0), Tile(3, 0)));
  walls.UpdateWallDrag(Middle({-9, -9}));
  EXPECT_THAT(GhostTiles(), ElementsAre(Tile(-1, 0), Tile(-2, 0), Tile(-3, 0), Tile(-4, 0), Tile(-5, 0)));
  walls.UpdateWallDrag(Middle({3, -3}));
  walls.EndWallDrag();
  for (int32_t x = 0; x <= 3; ++x) EXPECT_NE(ShapeAt(x, 0), WallType::NotAWall) << x;
  EXPECT_EQ(ShapeAt(4, 0), WallType::NotAWall);
  EXPECT_EQ(input().SelectedObject(), &ViewAt(3, 0).Owner());
  EXPECT_TRUE(input().IsMovingBuilding());

  AddHouse({3, 2});
  walls.UpdateWallDrag(Middle({3, 4}));
  EXPECT_THAT(GhostTiles(), ElementsAre(Tile(3, 1)));
}

// On the display, these ghost walls cover the box of the moved wall.
TEST_F(PlacementTest, DrawsWallsTowardsCamera) {
  Add(Wall(), {0, 0});
  AffordWalls(10);
  Lift(0, 0);
  Frames(30);
  Drag(Middle({-1, 0}), Middle({-3, 0}) - Vector3{5, 0, 0});  // the drag begins after a small movement
  for (int32_t x = -3; x <= 0; ++x) EXPECT_NE(ShapeAt(x, 0), WallType::NotAWall) << x;
  Drag(Middle({-3, 1}), Middle({-3, 3}) + Vector3{0, 0, 5});
  for (int32_t y = 0; y <= 3; ++y) EXPECT_NE(ShapeAt(-3, y), WallType::NotAWall) << y;
}

// The box of a ghost wall reaches into the next tile.
TEST_F(PlacementTest, DragsOnOtherBuildingsDrawNoWalls) {
  Add(Wall(), {0, 0});
  Add(Wall(), {2, 0});
  AffordWalls(10);
  Lift(0, 0);
  Frames(30);
  const Vector3 top = Middle({2, 0}) + Vector3{0, 8, 0};
  Drag(top - Vector3{6, 0, 0}, top + Vector3{17, 0, 0});
  EXPECT_EQ(town.Walls().size(), 2u);
}

// The boxes of houses are disabled while a wall is moved.
TEST_F(PlacementTest, TouchesOnHousesAddNoWalls) {
  Add(Wall(), {0, 0});
  AffordWalls(10);
  for (const IntVector2 house : {IntVector2(-2, 0), {0, 2}, {2, 0}, {-1, 1}}) AddHouse(house);
  Lift(0, 0);
  Frames(30);
  input().SetCanDragCamera(false);  // keeps the houses on the display
  const Vector3 roof(0, 10, 0);
  const Vector3 front(-5, 0, 5);  // on the ground before the house
  for (const auto& [house, offset] : {std::pair(IntVector2(-2, 0), roof),
                                      {{-2, 0}, front},
                                      {{0, 2}, roof},
                                      {{0, 2}, front},
                                      {{2, 0}, roof},
                                      {{-1, 1}, roof}}) {
    const Vector3 touched = Middle(house) + offset;
    Drag(touched, touched);
    Drag(touched, touched + Vector3{0, 0, 20});
    EXPECT_EQ(town.Walls().size(), 1u) << house.ToString() << (offset == roof ? " roof" : " front");
  }
  Drag(Middle({-1, 0}), Middle({-1, 0}));
  EXPECT_EQ(town.Walls().size(), 2u);
}

// The box of the town hall is much higher than its roof at the back.
TEST_F(PlacementTest, WallsBehindTownHallCanBeTouchedWhereVisible) {
  constexpr int32_t c_townHall = 1201;
  Add(*BuildingManager::Get().FindBuilding(c_townHall), {0, 1});
  input().SetCanDragCamera(false);
  const Vector3 top(0, 5, 0);
  for (const bool isNew : {true, false}) {
    const auto wall = placement.CreateAllBuildingDataAndInstances(&Wall());
    ASSERT_TRUE(placement.TryPositionBuildingGroup(wall, Middle({3, 0}), isNew, false));
    AffordWalls(10);
    if (!isNew) Lift(3, 0);
    Frames(30);
    Drag(Middle({3, 1}), Middle({3, 2}));  // on the roof, before a ghost wall
    Drag(Middle({3, 0}) + top, Middle({3, 0}) + top);
    EXPECT_EQ(input().SelectedObject(), &ViewAt(3, 0).Owner()) << isNew;
    EXPECT_EQ(town.Walls().size(), 1u) << isNew;
    Drag(Middle({2, 0}) + top, Middle({2, 0}) + top);
    EXPECT_EQ(town.Walls().size(), 2u) << isNew;
    placement.ReplaceBuilding();
    while (!town.Walls().empty()) town.RemoveBuilding(*town.Walls().front(), true, false);
  }
}

TEST_F(PlacementTest, OnlyTapsPlaceGhostWalls) {
  Add(Wall(), {0, 0});
  AffordWalls(10);
  Lift(0, 0);
  Frames(30);
  input().SetCanDragCamera(false);
  Drag(Middle({-4, 0}), Middle({-1, 0}));
  EXPECT_EQ(town.Walls().size(), 1u);
  const Vector3 edge = Middle({0, 0}) + Vector3{-3, 2, 3};  // of the moved wall
  Drag(edge, edge);
  EXPECT_EQ(town.Walls().size(), 1u);
  Drag(Middle({-1, 0}), Middle({-1, 0}));
  EXPECT_EQ(town.Walls().size(), 2u);
}

TEST_F(PlacementTest, SnapsMovedBuildingToNearestTile) {
  AddHouse({0, 0});
  Lift(0, 0);
  BuildingRenderBehavior& house = ViewAt(0, 0);
  for (const auto& [moved, tile] : {std::pair(5.0f, 0), {-5.0f, 0}, {6.0f, 1}, {-6.0f, -1}}) {
    house.MoveBuilding(Middle({0, 0}) + Vector3(moved, 0, 0));
    house.SnapBuilding();
    EXPECT_LT(Distance(house.Owner().Position(), Middle({tile, 0})), 0.01f) << moved;
  }
}

TEST_F(PlacementTest, WallShapeDependsOnNeighbors) {
  Add(Wall(), {1, 0});
  Add(Wall(), {0, 1});
  BuildingInstance& wall = Add(Wall(), {6, 6});
  AddHouse({4, 4});
  Lift(6, 6);
  EXPECT_FALSE(ViewAt(4, 4).BuildingCollider()->Enabled());
  EXPECT_TRUE(Drop({0, 0}));
  EXPECT_EQ(At(0, 0), &wall);
  EXPECT_EQ(ShapeAt(0, 0), WallType::Corner);
  EXPECT_FALSE(input().SelectedObject());
  EXPECT_TRUE(ViewAt(4, 4).BuildingCollider()->Enabled());
  EXPECT_EQ(ViewAt(0, 0).ParentPos(), IntVector2(0, 0));
  EXPECT_EQ(town.Walls().size(), 3u);
}

TEST_F(PlacementTest, GateBecomesWallWithoutRoad) {
  const auto find = [&](bool a_road) {
    for (const Ref<RoadTileOccupant>& tile : grid.GetRoads()) {
      const bool isStraight = tile->OccupantShape() == RoadTileOccupant::Shape::Straight;
      const bool fits = a_road ? isStraight : tile->IsEmptyPlot();
      if (fits && grid.IsWithinGridPlacementBounds(tile->GridPos, 1, 1)) return tile->GridPos;
    }
    return IntVector2();
  };
  const IntVector2 plot = find(false);
  Add(Wall(WallType::Gate), plot);
  const IntVector2 road = find(true);
  Lift(plot.X, plot.Y);
  EXPECT_TRUE(Drop(road));
  EXPECT_TRUE(As<GateTileOccupant>(grid.GetOccupant(road)));
  const IntVector2 other = find(false);
  Lift(road.X, road.Y);
  EXPECT_TRUE(Drop(other));
  EXPECT_EQ(ShapeAt(other.X, other.Y), WallType::Straight);
}

struct WallRowTest : PlacementTest {
  // The row ends at the edge of the area where walls can be placed.
  WallRowTest() {
    for (int32_t y = -4; y <= 4; ++y) Add(Wall(), {-12, y});
  }
  std::vector<std::string> SeenTiles() {
    std::vector<std::string> tiles;
    for (const Ref<BuildingInstance>& wall : town.Walls()) {
      const Vector3 at = BuildingRenderBehavior::Of(*wall)->Owner().Position();
      tiles.push_back(GridData::WorldToGridCoordinatesFloorInt(at.x, at.z).ToString());
    }
    return tiles;
  }
};

TEST_F(WallRowTest, RowIsRotatedAndReturned) {
  std::vector<int32_t> rotations;
  for (const Ref<BuildingInstance>& wall : town.Walls()) rotations.push_back(wall->Data->m_buildingRotation);
  const std::vector<std::string> before = SeenTiles();
  walls.SelectWalls(&ViewAt(-12, 0));
  walls.BeginMoveWallGroup();
  walls.RotateWallGroup();
  std::vector<std::string> turned;
  for (int32_t x = -15; x <= -7; ++x) turned.push_back(Tile(x, 0));
  EXPECT_THAT(SeenTiles(), testing::UnorderedElementsAreArray(turned));
  EXPECT_FALSE(walls.WallGroupPositionValid());
  EXPECT_FALSE(walls.PlaceWallGroup());
  EXPECT_NE(ShapeAt(-12, 4), WallType::NotAWall);

  placement.ReplaceBuilding();
  EXPECT_EQ(SeenTiles(), before);
  for (size_t i = 0; i < rotations.size(); ++i) EXPECT_EQ(town.Walls()[i]->Data->m_buildingRotation, rotations[i]);
  EXPECT_FALSE(walls.MovingWallGroup());
  EXPECT_FALSE(input().SelectedObject());
}

TEST_F(WallRowTest, RowIsMovedAndConnectsToOtherWalls) {
  Add(Wall(), {-9, 0});
  walls.SelectWalls(&ViewAt(-12, -4));
  walls.BeginMoveWallGroup();
  walls.WallGroupDragged({22, 0, 11});
  walls.ResetWallGroupDrag();
  EXPECT_TRUE(walls.PlaceWallGroup());
  for (int32_t y = -3; y <= 5; ++y) EXPECT_NE(ShapeAt(-10, y), WallType::NotAWall) << y;
  for (int32_t y = -4; y <= 4; ++y) EXPECT_EQ(ShapeAt(-12, y), WallType::NotAWall) << y;
  EXPECT_EQ(ShapeAt(-10, 0), WallType::Tee);
  EXPECT_EQ(town.Walls().size(), 10u);

  // Return the row to the cards. The wall next to it becomes a straight wall again.
  walls.SelectWalls(&ViewAt(-10, 5));
  walls.BeginMoveWallGroup();
  walls.RemoveWallGroupFromTown();
  EXPECT_EQ(town.Walls().size(), 1u);
}

TEST_F(PlacementTest, SuggestsNextWallInSameDirection) {
  EXPECT_FALSE(walls.GetNextWallPos());
  Add(Wall(), {0, 0});
  Add(Wall(), {1, 0});
  walls.WallPlaced({0, 0});
  walls.WallPlaced({1, 0});
  EXPECT_EQ(walls.GetNextWallPos(), Vector3(22, 0, 0));
  walls.WallPlaced({1, 0});
  AddHouse({2, 0});
  EXPECT_EQ(walls.GetNextWallPos(), Vector3(11, 0, 11));
  walls.ClearWallQueue();
  EXPECT_FALSE(walls.GetNextWallPos());
}

}  // namespace
}  // namespace qorv
