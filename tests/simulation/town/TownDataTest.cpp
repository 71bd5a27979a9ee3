#include "simulation/town/TownData.h"

#include <gmock/gmock.h>

#include "serialization/json/QSJsonReader.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/effects/summons/SpawnResults.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/buildings/PlayerTownBuildingData.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {
namespace {

using testing::ElementsAre;

TEST(TownData, ReadsThePlayersRecord) {
  QSJsonReader reader(R"({"AllCitizens": null, "MaxTownWalls": 9, "MaxTownGates": 3, "m_towerSlots": null,
      "AllDefenseTowers": [{"TID": 5, "x": [1]}], "DefenseSlotCount": 3,
      "BuildingLibrary": [{"TID": 7, "MAX": 1, "APP": [1], "APP": [2, 3]}]})");
  const auto data = New<TownData>(reader);
  EXPECT_EQ(data->MaxTownWalls, 0);  // not read: it is determined by the town level
  EXPECT_EQ(data->MaxTownGates, 3);
  EXPECT_EQ(data->GetTowerDataByID(5)->Level, 0);
  EXPECT_EQ(DefenseTowerUnitData(5).Level, 1);
  PlayerTownBuildingData& building = data->GetOrCreatePlayerTownBuildingData(7);
  building.UnlockAppearance(3);
  building.IncreaseMaxInstanceCount(-3);
  building.IncreaseMaxInstanceCount(2);
  EXPECT_EQ(building.MaxInstances(), 3);
  EXPECT_THAT(building.GetUnlockedAppearances(), ElementsAre(2, 3));

  // TownInstance creates the missing parts.
  const TestTown town;
  EXPECT_FALSE(data->Grid || data->m_towerSlots);
  const auto live = New<TownInstance>(data, town.game.Get());
  EXPECT_TRUE(data->Grid);
  EXPECT_THAT(*data->m_towerSlots, ElementsAre(0, 0, 0));
}

TEST(TownData, WritesAllFieldsForTheServer) {
  const auto town = New<TownData>(20, 24, false);
  town->Environment = Enums::ENVITYPE::DESERT;
  town->MaxTownWalls = 9;
  town->MaxActiveCitizens = 4;
  town->m_towerSlots = {5, -1};
  town->TownName = "Home";
  town->BackgroundMusic = "not stored";
  const std::string text = SerializerBridge::ToJson(town);
  EXPECT_NE(text.find(R"("Environment":2)"), std::string::npos) << text;
  const auto read = SerializerBridge::FromJson(text).GetObject<TownData>();
  ASSERT_TRUE(read);
  EXPECT_EQ(read->Rows(), 20);
  EXPECT_EQ(read->Columns(), 24);
  EXPECT_EQ(read->Environment, Enums::ENVITYPE::DESERT);
  EXPECT_EQ(read->MaxTownWalls, 9);
  EXPECT_EQ(read->MaxActiveCitizens, 4);
  EXPECT_EQ(read->m_towerSlots, town->m_towerSlots);
  EXPECT_EQ(read->TownName, "Home");
  EXPECT_EQ(read->BackgroundMusic, "");
}

TEST(TownData, PrefersTemporaryCitizens) {
  TestBattle battle;
  battle.AddUnitKind(1).LevelData.push_back(New<UnitTemplate::UnitLevelData>());
  TownData& data = *battle.data;
  const auto level = [&] { return data.GetCitizenDataByID(1)->Level(); };
  data.CreateCitizen(1);
  data.AddTemporaryCitizen(1, 2, false);
  EXPECT_EQ(level(), 1);
  data.AddTemporaryCitizen(1, 9, true);
  EXPECT_EQ(level(), 2);  // the highest level
  data.RemoveTemporaryCitizens();
  EXPECT_EQ(level(), 1);
}

TEST(TownData, CreatesRecordsForExistingTowers) {
  TestBattle battle;
  battle.AddTowerKind(50);
  battle.RecordTower(50, {3, 3});
  battle.Load();
  EXPECT_TRUE(battle.data->AllDefenseTowers.empty());
  const auto active = battle.data->GetActiveTowers();
  ASSERT_EQ(active.size(), 1u);
  EXPECT_EQ(battle.data->GetActiveTowers(), active);
  EXPECT_EQ(battle.data->AllDefenseTowers, active);
}

}  // namespace
}  // namespace qorv
