/*
 * Builds towns from POI layouts and checks that nothing is lost or misplaced on the way. The
 * fixture places buildings, walls, roads and monster groups on a layout grid, Build passes them
 * through the encoded form, and MakeTownData turns the result into a town. The layout covers 32 by
 * 32 tiles from -16 to 15. The town is mirrored in y, so that row y becomes row -1 - y, and the
 * expected positions follow from this.
 */
#include <gtest/gtest.h>

#include "serialization/json/SerializerBridge.h"
#include "simulation/combat/deployment/DeploymentZone.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/RoadTileOccupant.h"
#include "simulation/world/POIData.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

namespace {

struct POITownTest : testing::Test {
  TestBattle battle;
  Ref<POIData> poi = New<POIData>("POIs/Region3/Fort.json");
  // The reference points into the object that poi owns, so it has to be declared after poi.
  POIGrid& layout = *poi->LayoutData->Grid;

  POITownTest() {
    poi->Level = 4;
    battle.AddTowerKind(50).m_healthAtLevel = {100, 200, 300, 400};
  }
  template <class T, class... Arguments>
  Ref<T> Add(IntVector2 a_place, Arguments&&... a_arguments) {
    const auto object = New<T>(std::forward<Arguments>(a_arguments)...);
    EXPECT_TRUE(layout.AddObject(object, a_place));
    return object;
  }
  void AddWall(IntVector2 a_place, bool a_isGate = false) {
    const Ref<POIWall> wall = a_isGate ? Ref<POIWall>(New<POIGate>()) : New<POIWall>();
    wall->Tier = 5;
    EXPECT_TRUE(layout.AddObject(wall, a_place));
  }
  Ref<TownData> Build() {
    layout.PreSave();
    layout.PostLoad();
    return POIData::MakeTownData(poi.Get(), battle.game.Get(), true);
  }
};

}  // namespace

TEST_F(POITownTest, TownIsMirroredLayout) {
  Add<POIBuilding>({2, 1}, TestTown::House3, IntVector2{3, 3}, 1, 7, true);
  const Ref<TownData> town = Build();
  EXPECT_TRUE(town->IsPOI());
  EXPECT_EQ(town->XP->Level(), 4);
  EXPECT_EQ(town->DamageLeaderboard, "SRDmg_Fort");
  const BuildingTileOccupant* house = town->Grid->FindBuilding(7);
  ASSERT_TRUE(house);
  // The house covers rows 1 to 3, which become -2 to -4. Its position is the lowest corner, hence
  // -4.
  EXPECT_EQ(house->GridPos, (IntVector2{2, -4}));
  EXPECT_TRUE(house->BuildingData()->StarBuilding());
  EXPECT_EQ(house->BuildingData()->StarValue(), 1);
}

TEST_F(POITownTest, TowersOfSameKindShareRecord) {
  battle.AddTowerKind(51);
  struct Tower {
    int32_t x, kind, tier;
  };
  for (const auto& [x, kind, tier] : {Tower{2, 50, 4}, Tower{4, 50, 2}, Tower{6, 51, 1}}) {
    const auto tower = Add<POIBuilding>({x, 1}, kind, IntVector2{1, 1}, 1, x, false);
    tower->IsDefenseTower = true;
    tower->Tier = tier;
  }
  const Ref<TownData> town = Build();
  EXPECT_EQ(town->DefenseSlotCount, 3);
  // The two towers of kind 50 share one record but take up two of the three slots. The slot list
  // names each kind once and is filled up with zeros.
  ASSERT_EQ(town->AllDefenseTowers.size(), 2u);
  EXPECT_EQ(town->AllDefenseTowers[0]->Level, 4);
  EXPECT_EQ(*town->m_towerSlots, (std::vector<int32_t>{50, 51, 0, 0, 0, 0, 0, 0}));
  // Building 4 has tier 2, but through the shared record it gets the health of level 4.
  EXPECT_EQ(town->Grid->FindBuilding(4)->BuildingInstance()->MaxHP(), 400);
}

// Otherwise a replay, which starts in the town itself, would run differently.
TEST_F(POITownTest, TowersIgnoreDisplayedTown) {
  const int32_t support = TestTown::House1;
  battle.Record(support, {4, 4});
  TowerDataTemplate& generator = battle.AddTowerKind(51, "ShieldGenerator");
  generator.SupportBuildingTemplateID = support;
  generator.m_numCopies = 1;
  Add<POIBuilding>({2, 1}, 51, IntVector2{1, 1}, 1, 7, false)->IsDefenseTower = true;
  const Ref<TownData> town = Build();
  const auto* record = As<BuildingDataDefenseTower>(town->Grid->FindBuilding(7)->BuildingData());
  // The generator's supporting house stands only in the battle's town. The list stays empty
  // because the new town has no such house.
  EXPECT_TRUE(record->SupportAndTargetBuildingIDs().empty());
}

TEST_F(POITownTest, SavedLayoutGivesSameTown) {
  for (const int32_t x : {-1, 1}) Add<POIRoad>({x, 0});
  AddWall({0, 0}, true);
  Add<POIBuilding>({2, 1}, TestTown::House3, IntVector2{3, 3}, 1, 7, true)->m_starValue = 0;
  layout.PreSave();
  // Tile (0, 0) lies 16 rows and 16 columns from the corner: 16 * 32 + 16 = 528. Walls take two
  // characters for each tile, so the same tile starts at 1056 there. The second character is the
  // tier.
  EXPECT_EQ(layout.EncodedMap.find('G'), 528u);
  EXPECT_EQ(layout.EncodedWalls.substr(1056, 2), "85");
  poi->m_cinematicActors = {{3, "Guest"}};
  const Ref<POIData> stored = SerializerBridge::FromJson(SerializerBridge::ToJson(poi)).GetObject<POIData>();
  ASSERT_TRUE(stored);
  EXPECT_EQ(stored->m_cinematicActors, poi->m_cinematicActors);
  for (POIData* source : {poi.Get(), stored.Get()}) {
    source->LayoutData->PostLoad();
    const Ref<TownData> town = POIData::MakeTownData(source, battle.game.Get(), true);
    const BuildingTileOccupant* house = town->Grid->FindBuilding(7);
    ASSERT_TRUE(house);
    EXPECT_EQ(house->GridPos, (IntVector2{2, -4}));
    EXPECT_EQ(house->BuildingData()->StarValue(), 1);
    const auto* gate = As<GateTileOccupant>(town->Grid->GetOccupant(0, -1));
    ASSERT_TRUE(gate && gate->RoadTile());
    // The gate has a road of its own that joins the two beside it. Only y is mirrored, so east and
    // west stay as they are.
    EXPECT_EQ(gate->RoadTile()->ExitCodes(), RoadTileOccupant::c_east | RoadTileOccupant::c_west);
    EXPECT_EQ(As<RoadTileOccupant>(town->Grid->GetOccupant(-1, -1))->ExitCodes(), RoadTileOccupant::c_east);
    EXPECT_EQ(As<RoadTileOccupant>(town->Grid->GetOccupant(1, -1))->ExitCodes(), RoadTileOccupant::c_west);
  }
}

TEST_F(POITownTest, ReadsDamagedLayout) {
  layout.PreSave();
  layout.EncodedMap = "WWWW" + std::string(5000, 'R');
  // Two characters belong to one tile: C3 is a gate of tier 3, 00 is no wall, and the single x is
  // ignored. The map is longer than the 1024 tiles, and the rest is ignored too.
  layout.EncodedWalls = "C300x";
  layout.PostLoad();
  const auto* gate = As<POIGate>(layout.Cell(0, 0));  // the digits in EncodedWalls decide
  ASSERT_TRUE(gate);
  EXPECT_EQ(gate->Tier, 3);
  for (const int32_t y : {1, 2, 3}) EXPECT_FALSE(layout.Cell(0, y));
  EXPECT_TRUE(As<POIRoad>(layout.Cell(31, 31)));
}

TEST_F(POITownTest, ConnectsWallsAndRoads) {
  for (const int32_t y : {3, 5}) AddWall({0, y});
  AddWall({0, 4}, true);
  for (const int32_t x : {-2, -1, 1, 2}) Add<POIRoad>({x, 4});
  Add<POIRoad>({8, 8});
  const Ref<TownData> town = Build();
  const auto* gate = As<GateTileOccupant>(town->Grid->GetOccupant(0, -5));
  ASSERT_TRUE(gate);
  EXPECT_TRUE(POIData::IsNonEmptyRoad(gate));
  const auto* road = As<RoadTileOccupant>(town->Grid->GetOccupant(1, -5));
  EXPECT_EQ(road->ExitCodes(), RoadTileOccupant::c_east | RoadTileOccupant::c_west);
  EXPECT_TRUE(As<RoadTileOccupant>(town->Grid->GetOccupant(8, -9))->IsEmptyPlot());  // not connected to another road
  std::vector<int32_t> ids;
  for (const auto& wall : town->Grid->GetWalls()) ids.push_back(wall->BuildingData()->m_buildingId);
  EXPECT_EQ(ids, (std::vector<int32_t>{1, 2, 3}));
}

// The direction of a gate depends on the roads around it, including empty plots. If there are none, it depends on the
// walls.
TEST_F(POITownTest, GatesTurnTowardsRoads) {
  for (const IntVector2 tile : {IntVector2(0, 3), {1, 4}}) AddWall(tile);
  AddWall({0, 4}, true);
  for (const IntVector2 tile : {IntVector2(8, 7), {8, 9}, {7, 8}, {9, 8}}) AddWall(tile);
  AddWall({8, 8}, true);
  // Neither gate has a road next to it, so the walls decide. The second has walls on all four
  // sides and keeps direction 0.
  const Ref<TownData> town = Build();
  EXPECT_EQ(As<GateTileOccupant>(town->Grid->GetOccupant(0, -5))->RotationIndex(), 1);
  EXPECT_EQ(As<GateTileOccupant>(town->Grid->GetOccupant(8, -9))->RotationIndex(), 0);
}

TEST_F(POITownTest, LargeMonsterGroupReplacesRoad) {
  Add<POIRoad>({5, 5});
  const auto group = New<POIMonsterGroup>();
  group->Size = {2, 2};
  EXPECT_TRUE(layout.AddObject(group, {5, 5}));
  EXPECT_FALSE(group->OnRoad);
  // The group is removed through the opposite corner of its 2 by 2 tiles. The road it replaced
  // does not come back.
  EXPECT_EQ(layout.RemoveObject({6, 6}), group);
  EXPECT_FALSE(layout.GetObject({5, 5}, true) || layout.GetObject({6, 6}, true));
}

TEST_F(POITownTest, MonstersDefendTown) {
  battle.AddUnitKind(2);
  Add<POIBuilding>({2, 1}, TestTown::House1, IntVector2{1, 1}, 1, 7, true);
  Add<POIRoad>({5, 5});
  const auto group = Add<POIMonsterGroup>({5, 5}, battle.units->FindUnit(2).Get());
  group->SetCount(3);
  const Ref<TownData> town = Build();
  TownInstance::LoadNewTown(*battle.game, town);
  EXPECT_EQ(battle.game->CurrentTown->Defenders().size(), 3u);
  // Unlike the 2 by 2 group above, this one leaves the road in place.
  EXPECT_TRUE(As<RoadTileOccupant>(town->Grid->GetOccupant(5, -6)));
  battle.game->CurrentTown->RemoveBattleUnits();
  battle.game->CurrentTown = battle.town;
}

TEST_F(POITownTest, ReadsNamesAndDeploymentZones) {
  EXPECT_EQ(POIData::DebugNameFromFileName("POIs/Region3/Fort.json"), "Fort");
  EXPECT_EQ(POIData::POITimeLeaderboardName("Region3/Fort"), "SRTime_Fort");
  EXPECT_FALSE(poi->LockedCitizenIDs());
  using enum POIDeploymentZone::Directions;
  const auto zones = POIData::ParseDeploymentZones({{North, {3, 1}}, {East, {}}, {West, {2, 0}}}, layout);
  ASSERT_EQ(zones.size(), 2u);
  EXPECT_EQ(zones[0]->DebugName, "North");
  // The numbers are length and offset along the edge: 3 tiles, starting 1 after -16, give -15 to
  // -13. The zone is 4 deep and starts just outside the layout at 16. East has length 0 and yields
  // no zone.
  EXPECT_EQ(zones[0]->Rectangle(), Rectangle(IntRange(-15, -13), IntRange(16, 19)));
  EXPECT_EQ(zones[1]->Rectangle(), Rectangle(IntRange(-20, -17), IntRange(-16, -15)));
}

}  // namespace qorv
