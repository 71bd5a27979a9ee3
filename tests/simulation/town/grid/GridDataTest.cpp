/*
 * Checks the town grid: conversion of coordinates, placing and removing of occupants, building
 * ids, placement rules, searches and the push out of buildings. A tile measures 11 units and each
 * occupant is shared by all tiles it covers. Most tests load an empty town and then place
 * buildings, which replace roads and walls below them but not other buildings.
 */
#include "simulation/town/grid/GridData.h"

#include <gmock/gmock.h>

#include "simulation/town/buildings/BuildingPlacementEventData.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/units/navigation/NodePassageRules.h"
#include "tests/simulation/town/TestTown.h"

namespace qorv {
namespace {

FixedVector2 At(float a_x, float a_y) {
  return {a_x, a_y};
}

TEST(GridData, ConvertsAndRoundsCoordinates) {
  // Division by 11 rounds down, so -11.5 belongs to tile -2.
  EXPECT_EQ(GridData::WorldToGridCoordinates({10.9f, 0.0f, -11.5f}), IntVector2(0, -2));
  // Path nodes are 5.5 apart and halves round up: 8.25 is 1.5 nodes and gives 2, -2.75 is -0.5 and
  // gives 0. The line of sight grid rounds halves to the even number instead: 2.5 gives 2 and 3.5
  // gives 4.
  EXPECT_EQ(GridData::WorldToPathGridCoordinates(At(8.25f, 8.24f)), IntVector2(2, 1));
  EXPECT_EQ(GridData::WorldToPathGridCoordinates(At(-2.75f, 13.75f)), IntVector2(0, 3));
  EXPECT_EQ(GridData::WorldToLOSGridCoords(At(13.75f, 19.25f)), IntVector2(2, 4));
  // A tile has two graph nodes per axis. Node -1 must round down to tile -1, and tile 1 gives its
  // upper node, 2 * 1 + 1 = 3.
  EXPECT_EQ(GridData::ConvertGraphPositionToTilePosition({-1, 1}), IntVector2(-1, 0));
  EXPECT_EQ(GridData::ConvertTilePositionToGraphPosition({-1, 1}), IntVector2(-1, 3));

  // A position on the border of two tiles goes to the tile nearer to zero, so 11 becomes 5.5 and
  // -11 becomes -5.5. Zero itself is not moved.
  const std::pair<float, float> aligned[] = {{11, 5.5f}, {6, 5.5f}, {16, 16.5f}, {0, 0}, {-11, -5.5f}};
  for (const auto& [from, to] : aligned) {
    FixedVector2 position = At(from, 0);
    GridData::AlignToTileCenter(position);
    EXPECT_NEAR(position.x.ToFloat(), to, 0.001f) << from;
  }
}

TEST(GridData, BuildingsReplaceOnlyOccupantsWithinThem) {
  TestTown town;
  town.Load();
  const Ref<BuildingInstance> house = town.Place(TestTown::House2, {0, 0});
  town.Place(TestTown::FirstWall + 1, {3, 0});
  // This building would cover the tiles 1 to 3 and cut into the house at x = 1. From x = 2 on it
  // covers just roads and the wall, which may be replaced.
  EXPECT_THROW(town.Place(TestTown::House3, {1, 0}), std::runtime_error);
  EXPECT_TRUE(town.At<WallTileOccupant>(3, 0));  // a rejected building changes nothing
  EXPECT_TRUE(town.At<RoadTileOccupant>(2, 1));
  town.Place(TestTown::House3, {2, 0});
  EXPECT_FALSE(town.At<WallTileOccupant>(3, 0));
  EXPECT_EQ(town.Grid().FindBuilding(house.Get()), town.Grid().GetOccupant(1, 1));
  EXPECT_EQ(town.Grid().FindBuilding(house->InstanceID()), house->Tile);
  EXPECT_EQ(town.Grid().GetBuildings(true).size(), 2u);
}

TEST(GridData, AllocatesOnlyFreeIds) {
  TestTown town;
  town.Load();
  const int32_t last = town.Grid().AllocBuildingId();
  const Ref<BuildingInstance> house = town.manager->FindBuilding(TestTown::House2)->CreateInstance(town.game.Get());
  // This id is ahead of the counter. The counter must step over it later, or two buildings would
  // share an id.
  house->Data->m_buildingId = last + 3;
  town.Grid().AddOccupant(New<BuildingTileOccupant>(house, IntVector2(0, 0)), false, true);
  EXPECT_EQ(town.Grid().AllocBuildingId(), last + 2);  // the house took the id last + 1
  EXPECT_EQ(town.Grid().AllocBuildingId(), last + 4);
}

TEST(GridData, RemovingGateRestoresRoad) {
  TestTown town;
  town.Grid().EncodedRoads = std::string(2048, '0');
  town.Load();
  const auto road = New<RoadTileOccupant>(IntVector2(0, 0), RoadTileOccupant::Shape::Straight, 0, 2, false);
  town.Grid().AddOccupant(road, false, false);
  const Ref<BuildingInstance> gate = town.manager->GetWallTemplate(WallType::Gate)->CreateInstance(town.game.Get());
  // The gate keeps the road it stands on, and its removal puts that same object back.
  const auto occupant = New<GateTileOccupant>(gate, IntVector2(0, 0), 1, road);
  town.Grid().AddOccupant(occupant, true, true);
  EXPECT_TRUE(town.Grid().IsRoadTile(0, 0, true));
  EXPECT_FALSE(town.Grid().IsRoadTile(0, 0, false));
  town.Grid().RemoveOccupant(occupant, true, true, true, true, true);
  EXPECT_EQ(town.At<RoadTileOccupant>(0, 0), road.Get());
  EXPECT_FALSE(occupant->RoadTile());
}

TEST(GridData, PlacementKeepsFourTilesFromTheEdge) {
  TestTown town;
  town.Load();
  const BuildingTemplate& kind = *town.manager->FindBuilding(TestTown::House3);
  const Ref<BuildingInstance> house = town.Place(TestTown::House3, {0, 0});
  for (const auto& [tile, fits] :
       {std::pair(IntVector2(-12, -12), true), {{9, 9}, true}, {{-13, 0}, false}, {{10, 0}, false}}) {
    EXPECT_EQ(town.Grid().IsAreaEmpty(kind, tile), fits) << tile.ToString();
    EXPECT_EQ(town.Grid().CanPlaceBuilding(*house, tile), fits) << tile.ToString();
  }
  EXPECT_TRUE(town.Grid().CanPlaceBuilding(*house, {1, 1}));  // overlaps only itself
  EXPECT_FALSE(town.Grid().IsAreaEmpty(kind, {1, 1}));
  EXPECT_TRUE(town.Grid().CanPlaceBuilding(kind, house->InstanceID(), {1, 1}));
  EXPECT_FALSE(town.Grid().CanPlaceWallGroup({2, 2}, 2, 1));
  EXPECT_EQ(town.Grid().FindEmptyArea({0, 0}, kind), IntVector2(0, 3));

  // SetCell takes indices from 0, so the origin of 16 is added to tile 5. A road makes the area
  // not empty, but a building may still be placed on it.
  town.Grid().SetCell(16 + 5, 16 + 5,
                      New<RoadTileOccupant>(IntVector2(5, 5), RoadTileOccupant::Shape::Turn, 0, 0, false));
  EXPECT_FALSE(town.Grid().IsAreaEmpty(kind, {4, 4}));
  EXPECT_TRUE(town.Grid().CanPlaceBuilding(*house, {4, 4}));

  BuildingPlacementEventData event;
  event.Instance = house;
  event.GridDetectionPosition = {104, 0, 5};
  // The position 104 lies in tile 9, whose corner is at 99. The later 150 is in tile 13, which is
  // on the grid but too near to its edge.
  EXPECT_EQ(town.Grid().EvaluateNewBuildingPosition(event), Vector2(99, 0));
  EXPECT_TRUE(event.IsHoveringAboveGrid);
  EXPECT_TRUE(event.IsValidPosition);
  event.GridDetectionPosition.x = 150;
  town.Grid().EvaluateNewBuildingPosition(event);
  EXPECT_TRUE(event.IsHoveringAboveGrid);
  EXPECT_FALSE(event.IsValidPosition);

  std::vector<Ref<BuildingInstance>> near;
  // The middle of the house is 33 units from the center of the search, but its side is just 16.5
  // away, so it is found. It covers nine tiles and must still be listed once.
  town.Grid().GetBuildingsInSquare(TestTown::Center(4, 1), FixedValue(20), TargetableInstance::TargetingFlags::All,
                                   near);
  EXPECT_THAT(near, testing::ElementsAre(house));
}

// All clients must visit the tiles in the same order, because they replay the same battles.
TEST(GridData, RadialSearchSortsTilesByDistance) {
  TestTown town;
  town.Load();
  std::vector<IntVector2> first;
  int rings = 0;
  // The search calls back once per ring and stops as soon as the result is true.
  town.Grid().RadialTileSearch({0, 0}, 1, 1, At(0, 0), [&](const std::vector<IntVector2>& a_tiles) {
    if (rings++ == 0) first = a_tiles;
    return rings == 3;
  });
  EXPECT_EQ(rings, 3);
  // The four side tiles are 11 units away and come before the corners at about 15.6. Equal
  // distances keep a fixed order.
  EXPECT_THAT(first, testing::ElementsAre(IntVector2(1, 0), IntVector2(0, 1), IntVector2(0, -1), IntVector2(-1, 0),
                                          IntVector2(1, 1), IntVector2(1, -1), IntVector2(-1, 1), IntVector2(-1, -1)));
  // Tiles whose distances differ by less than one unit keep their order.
  town.Grid().RadialTileSearch({0, 0}, 1, 1, At(5, 6), [&](const std::vector<IntVector2>& a_tiles) {
    first = a_tiles;
    return true;
  });
  // The tile (0, 1) is nearer, 7.07 against 7.81, but the difference is below one unit, so (1, 1)
  // stays in front.
  EXPECT_EQ(first.front(), IntVector2(1, 1));
}

TEST(GridData, PushesUnitsOutOfBuildings) {
  TestTown town;
  town.Record(TestTown::House3, {0, 0});
  town.Load();
  FixedVector2 push;
  const FixedVector3 inside(FixedValue(1), FixedValue(), FixedValue(16));
  const NodePassageRules rules{false, 0, true};
  EXPECT_TRUE(town.Grid().CalculateObstaclePushVector(FixedValue::TWO, inside, rules, At(0, 0), push));
  // The point is 1 unit inside the left side of the building, so the shortest way out is toward
  // negative x.
  EXPECT_LT(push.x, FixedValue(-2));
  EXPECT_FALSE(town.Grid().CalculateObstaclePushVector(FixedValue::TWO, TestTown::Center(8, 8), rules, At(0, 0), push));
  // The vector still held the first push, so this also checks that a failed call clears it.
  EXPECT_EQ(push, FixedVector2());
}

}  // namespace
}  // namespace qorv
