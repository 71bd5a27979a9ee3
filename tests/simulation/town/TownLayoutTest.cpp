#include <gmock/gmock.h>

#include <array>
#include <limits>
#include <map>

#include "serialization/json/QSJsonReader.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/RoadBuilder.h"
#include "simulation/town/grid/RoadTileOccupant.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/navigation/NodePassageRules.h"
#include "simulation/units/navigation/PathResult.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct RoadCount {
  std::map<RoadTileOccupant::Shape, int> shapes;
  std::map<std::pair<int32_t, int32_t>, int32_t> exits;  // by tile, without empty plots

  explicit RoadCount(const TestTown& a_town) {
    for (const Ref<RoadTileOccupant>& road : a_town.Grid().GetRoads()) {
      ++shapes[road->OccupantShape()];
      if (!road->IsEmptyPlot()) exits[{road->GridPos.X, road->GridPos.Y}] = road->ExitCodes();
    }
  }
};

TEST(TownLayout, GeneratesRoadsInEmptyTown) {
  TestTown town(32, 32, true);
  town.Load();
  using enum RoadTileOccupant::Shape;
  const RoadCount roads(town);
  EXPECT_THAT(roads.shapes, ElementsAre(std::pair(DeadEnd, 56), std::pair(Turn, 1), std::pair(Straight, 93),
                                        std::pair(Junction, 4), std::pair(Crossroad, 6), std::pair(Empty, 864)));
}

TEST(TownLayout, RoadsAvoidBuildings) {
  TestTown empty(32, 32, true);
  empty.Load();
  TestTown town(32, 32, true);
  town.Record(TestTown::House2, {8, -2});
  town.Load();
  auto expected = RoadCount(empty).exits;
  for (const IntVector2 under : {IntVector2(8, -2), {8, -1}, {9, -2}, {9, -1}}) expected.erase({under.X, under.Y});
  expected[{7, -3}] = 3;
  expected[{7, -2}] = expected[{7, -1}] = 5;
  expected[{7, 0}] = 6;
  expected[{8, -3}] = 12;
  expected[{8, 0}] = 9;
  EXPECT_EQ(RoadCount(town).exits, expected);
}

// Records the pieces of road that the simulation shows.
struct RoadView : TownViewPort {
  using Pieces = std::map<std::pair<float, float>, int32_t>;  // exit codes by position
  std::map<int32_t, std::pair<std::pair<float, float>, int32_t>> pieces;
  int32_t next = 0;
  Pieces shown;

  const Installation installed{*this};
  int32_t CreateRoadShape(int32_t a_shape, Vector3 a_position, float a_degrees) override {
    const int32_t exits =
        RoadTileOccupant::s_exitCodes[static_cast<size_t>(a_shape)][static_cast<size_t>(a_degrees / 90)];
    pieces[next] = {{a_position.x, a_position.z}, exits};
    return next++;
  }
  void RemoveShapeOrVariant(int32_t a_handle) override { pieces.erase(a_handle); }
  void CreateShapeMeshes() override {
    shown.clear();
    for (const auto& [handle, piece] : pieces) shown[piece.first] |= piece.second;
  }
};

TEST(TownLayout, ShowsCurrentRoads) {
  const RoadView view;
  TestTown town(32, 32, true);
  town.Load();
  for (const IntVector2 tile : {IntVector2(8, -2), {-9, -5}, {3, 2}, {-2, 3}}) {
    town.Place(TestTown::House2, tile);
    RoadBuilder(*town.town).Build();
    RoadView::Pieces expected;
    for (const auto& [road, exits] : RoadCount(town).exits) {
      const FixedVector3 center = TestTown::Center(road.first, road.second);
      expected[{center.x.ToFloat(), center.z.ToFloat()}] = exits;
    }
    EXPECT_EQ(view.shown, expected) << "with a house at " << tile.ToString();
  }
}

TEST(TownLayout, RoadThroughWallCreatesGate) {
  TestTown town(32, 32, true);
  town.Walls({{-10, -5}, {-9, -5}, {-8, -5}});
  town.Load();
  const auto* gate = town.At<GateTileOccupant>(-9, -5);
  ASSERT_TRUE(gate);
  EXPECT_EQ(gate->RotationIndex(), 1);
  ASSERT_TRUE(gate->RoadTile());
  EXPECT_EQ(gate->RoadTile()->ExitCodes(), 5);
  EXPECT_FALSE(town.At<GateTileOccupant>(-10, -5));
  EXPECT_TRUE(town.At<WallTileOccupant>(-8, -5));
}

TEST(TownLayout, ListsEachWallOnce) {
  TestTown town(32, 32, true);
  town.Walls({{-10, -5}, {-9, -5}, {-8, -5}});
  town.town->PostConstructInit();
  EXPECT_EQ(town.town->Walls().size(), 3u);
}

TEST(TownLayout, WritesTheFormatThatItReads) {
  TestTown town;
  town.Record(TestTown::House3, {0, 0});
  town.Walls({{5, 5}, {6, 5}, {7, 5}, {7, 6}});
  town.Load();
  const GridData& grid = town.Grid();
  town.Grid().OnSerializing();

  std::string walls(256, '0');
  walls.replace(172, 2, "E0");
  walls.replace(180, 2, "80");
  EXPECT_EQ(grid.BitEncodedWalls, walls);
  ASSERT_TRUE(grid.EncodedRoads);
  EXPECT_EQ(grid.EncodedRoads->size(), 2048u);
  EXPECT_EQ(grid.EncodedRoads->substr(2 * (16 * 32 + 16), 2), "FF");

  TestTown again;
  again.Grid().Buildings = grid.Buildings;
  again.Grid().BitEncodedWalls = grid.BitEncodedWalls;
  again.Grid().EncodedRoads = grid.EncodedRoads;
  again.Load();
  const auto shapeAt = [&](int32_t a_x, int32_t a_y) {
    const auto* wall = again.At<WallTileOccupant>(a_x, a_y);
    return wall ? std::pair(wall->WallType(), wall->RotationIndex()) : std::pair(WallType::NotAWall, -1);
  };
  EXPECT_EQ(shapeAt(5, 5), std::pair(WallType::Straight, 1));
  EXPECT_EQ(shapeAt(6, 5), std::pair(WallType::Straight, 1));
  EXPECT_EQ(shapeAt(7, 5), std::pair(WallType::Corner, 3));
  EXPECT_EQ(shapeAt(7, 6), std::pair(WallType::Straight, 0));
  EXPECT_TRUE(again.At<BuildingTileOccupant>(2, 2));
  again.Grid().OnSerializing();
  EXPECT_EQ(again.Grid().EncodedRoads, grid.EncodedRoads);
}

TEST(TownLayout, WritesLinkedBuildingsOfTowers) {
  const TestTown town;
  GridData& grid = town.Grid();
  const auto pair = New<BuildingDataPairedDefenseTower>();
  pair->SupportBuildingID = 7;
  const auto copy = New<BuildingDataMultiDefenseTower>();
  copy->m_copyIds = {8, 9};
  grid.DefenseBuildings = {pair, copy};
  for (const Ref<BuildingDataLinkedDefenseTower>& tower :
       {Ref<BuildingDataLinkedDefenseTower>(New<BuildingDataArtilleryDefenseTower>()),
        Ref<BuildingDataLinkedDefenseTower>(New<BuildingDataSatelliteTower>()),
        Ref<BuildingDataLinkedDefenseTower>(New<BuildingDataShieldGenerator>())}) {
    tower->SetLinks({10, 11});
    grid.DefenseBuildings.push_back(tower);
  }
  const auto support = New<BuildingDataTowerSupport>();
  support->SupportedTowerID = 12;
  grid.Buildings = {support};

  Ref<GridData> read;
  QSJsonReader reader(SerializerBridge::ToJson(town.data->Grid));
  reader.ProcessObject([&](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "Obj") read = New<GridData>(a_reader);
  });
  ASSERT_EQ(read->DefenseBuildings.size(), 5u);
  EXPECT_THAT(read->DefenseBuildings[0]->LinkedBuildingIDs(), ElementsAre(7));
  EXPECT_THAT(read->DefenseBuildings[1]->LinkedBuildingIDs(), ElementsAre(8, 9));
  for (size_t i = 2; i < 5; ++i) {
    EXPECT_THAT(read->DefenseBuildings[i]->SupportAndTargetBuildingIDs(), ElementsAre(10, 11));
  }
  EXPECT_EQ(Cast<BuildingDataTowerSupport>(read->Buildings[0])->SupportedTowerID, 12);
}

TEST(TownLayout, AssignsUniqueIdsToRecordsWithoutId) {
  TestTown town;
  const Ref<BuildingData> first = town.Record(TestTown::House1, {0, 0});
  const Ref<BuildingData> second = town.Record(TestTown::House1, {2, 0});
  second->m_buildingId = 1;
  town.Record(77, {4, 0});  // this template does not exist
  town.Walls({{5, 5}});
  town.Load();
  EXPECT_GT(first->m_buildingId, 1);
  EXPECT_EQ(second->m_buildingId, 1);
  EXPECT_FALSE(town.At<BuildingTileOccupant>(4, 0));
  const int32_t wall = town.At<WallTileOccupant>(5, 5)->BuildingData()->m_buildingId;
  EXPECT_NE(wall, first->m_buildingId);
  EXPECT_NE(wall, 1);
}

TEST(TownLayout, CentresSmallerLayoutAndCutsLargerOne) {
  TestTown town(34, 34);
  town.Grid().m_roadGridX = town.Grid().m_roadGridY = 2;
  town.Grid().BitEncodedWalls = "08";  // the upper right one of 2 x 2 tiles
  town.Load();
  EXPECT_TRUE(town.At<WallTileOccupant>(0, 0));
  EXPECT_EQ(town.Grid().GetWalls().size(), 1u);

  TestTown cut(4, 4);
  cut.Grid().m_roadGridX = cut.Grid().m_roadGridY = 8;
  cut.Grid().BitEncodedWalls = std::string(16, 'F');
  cut.Load();
  EXPECT_EQ(cut.Grid().GetWalls().size(), 16u);
}

TEST(TownLayout, BuildingsReplaceWallsAndRoads) {
  TestTown town;
  town.Record(TestTown::House3, {0, 0});
  town.Walls({{1, 1}, {4, 1}});
  town.Grid().EncodedRoads = std::string(2048, '0');
  town.Load();
  EXPECT_TRUE(town.At<BuildingTileOccupant>(1, 1));
  EXPECT_FALSE(town.At<WallTileOccupant>(1, 1));
  EXPECT_TRUE(town.At<WallTileOccupant>(4, 1));
  EXPECT_TRUE(town.At<RoadTileOccupant>(5, 5)->IsEmptyPlot());
}

// An update may have enlarged a building, or the record is damaged.
TEST(TownLayout, SkipsBuildingsWithoutPlaceButKeepsTheirRecords) {
  constexpr int32_t c_unknownKind = 77;
  struct Case {
    int32_t kind;
    IntVector2 tile;
    const char* walls;
  };
  for (const Case& stored :
       {Case{TestTown::House3, {1, 1}, ""}, Case{TestTown::House3, {40, 0}, "FF"},
        Case{TestTown::House3, {std::numeric_limits<int32_t>::max(), 0}, ""}, Case{c_unknownKind, {8, 8}, "zz"}}) {
    TestTown town;
    town.Record(TestTown::House3, {0, 0});
    const Ref<BuildingData> lost = town.Record(stored.kind, stored.tile);
    lost->m_buildingId = 9;
    town.Grid().BitEncodedWalls = stored.walls;
    town.Load();
    EXPECT_EQ(town.Grid().GetBuildings(false).size(), 1u);
    PathResult path;
    town.Grid().GeneratePath({}, TestTown::Center(-3, 1), TestTown::Center(5, 1), false, false, path);
    EXPECT_FALSE(path.m_path.empty()) << stored.tile.ToString();

    for (int32_t i = 0; i < 10; ++i) EXPECT_NE(town.Grid().AllocBuildingId(), 9);
    town.Grid().CopyGridContentsToLists();
    ASSERT_EQ(town.Grid().Buildings.size(), 2u);
    EXPECT_EQ(town.Grid().Buildings[1], lost);
    EXPECT_EQ(lost->GridPos(), stored.tile);
  }
}

TEST(TownLayout, IgnoresNullEntries) {
  const auto grid = FromJson<Ref<GridData>>(std::string(R"({"BLD":[null,{"TID":3,"POS":"0,0"}],"DEF":[null]})"));
  ASSERT_TRUE(grid);
  EXPECT_EQ(grid->AllBuildings().size(), 1u);
}

// The tower with the id 12 does not refer to the support building.
TEST(TownLayout, SupportBuildingWorksWithoutItsTower) {
  constexpr int32_t c_tower = 60, c_support = 61;
  TestBattle town;
  town.AddTowerKind(c_tower, "PairedDefenseTower");
  town.AddKind(c_support, 1, "Support").Function = "TowerSupport";
  town.RecordTower<BuildingDataPairedDefenseTower>(c_tower, {5, 5})->m_buildingId = 12;
  const auto support = New<BuildingDataTowerSupport>();
  support->m_templateId = c_support;
  support->m_buildingId = 13;
  support->SupportedTowerID = 12;
  town.Grid().Buildings.push_back(support);
  town.Load();
  const Ref<BuildingData> placed = town.BuildingAt({0, 0})->Data;
  As<BuildingDataPairedDefenseTower>(town.BuildingAt({5, 5})->Data)->SupportBuildingID = 0;
  town.town->RemoveBuilding(*town.BuildingAt({5, 5}), true, false);
  town.Grid().DefenseBuildings.clear();  // releases the last reference to the tower's record
  EXPECT_EQ(As<BuildingDataTowerSupport>(placed)->GetLevel(), 1);
  EXPECT_NE(SerializerBridge::ToJson(town.data), "");
}

TEST(TownLayout, DetectsOverlapsBeforeLoading) {
  TestTown town;
  town.Record(TestTown::House3, {0, 0});
  const Ref<BuildingData> other = town.Record(TestTown::House3, {3, 0});
  EXPECT_TRUE(GridData::ValidateBuildingPositions(*town.data));
  other->SetGridPos({2, 0});
  EXPECT_FALSE(GridData::ValidateBuildingPositions(*town.data));
  other->SetGridPos({15, 0});
  EXPECT_FALSE(GridData::ValidateBuildingPositions(*town.data));
}

}  // namespace
}  // namespace qorv
