// Tests for the level data of unit and tower templates, and for reading the data of placed towers.
#include <gtest/gtest.h>

#include "serialization/json/QSJsonReader.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

TEST(UnitTemplate, ClampsToAuthoredLevels) {
  TestBattle battle;
  UnitTemplate& kind = battle.AddUnitKind(1);
  const auto second = New<UnitTemplate::UnitLevelData>();
  second->Health = 200;
  kind.LevelData.push_back(second);
  EXPECT_EQ(kind.GetMaxHealth(0), 120);
  EXPECT_EQ(kind.GetMaxHealth(1), 120);
  EXPECT_EQ(kind.GetMaxHealth(9), 200);
  EXPECT_EQ(kind.GetBaseAttackDamage(0), -1);
  EXPECT_EQ(kind.GetBaseAttackDamage(1), 10);
  kind.AttackEffectData.clear();
  EXPECT_EQ(kind.GetBaseAttackDamage(1), -1);
  kind.LevelData.clear();
  EXPECT_EQ(kind.GetMaxHealth(1), 0);
}

TEST(UnitTemplate, DerivesTargetsFromCategories) {
  const auto kind = New<UnitTemplate>();
  EXPECT_EQ(kind->FirstTargetCategory(), UnitTemplate::TargetCategory::None);
  EXPECT_FALSE(kind->TargetsWalls());
  const auto sapper = New<UnitTemplate>();
  sapper->TargetCategories = {UnitTemplate::TargetCategory::EnemyUnit, UnitTemplate::TargetCategory::WallBuilding};
  EXPECT_TRUE(sapper->TargetsWalls());
  EXPECT_FALSE(sapper->TargetsFriendlies());
}

TEST(TowerDataTemplate, ClampsToAuthoredLevels) {
  TestBattle battle;
  TowerDataTemplate& kind = battle.AddTowerKind(50);
  kind.m_healthAtLevel = {1000, 1500};
  EXPECT_EQ(kind.GetHealthForLevel(0), 1000);
  EXPECT_EQ(kind.GetHealthForLevel(5), 1500);
  kind.m_cooldown = FixedValue(0.5f);
  EXPECT_EQ(kind.GetDPSForLevel(1), 20);
  kind.m_cooldown = FixedValue();
  EXPECT_EQ(kind.GetDPSForLevel(1), 0);
}

TEST(TowerRecords, TypeTagDeterminesClass) {
  const auto read = [](const char* a_text) {
    QSJsonReader reader(a_text);
    return BuildingDataDefenseTower::ReadTower(reader);
  };
  const auto copies = As<BuildingDataMultiDefenseTower>(
      read(R"({"$type":"QorvSim.Common.BuildingDataMultiDefenseTower, QorvSim","BID":5,"m_copyIds":[6,7]})"));
  ASSERT_TRUE(copies);
  EXPECT_EQ(copies->m_buildingId, 5);
  EXPECT_EQ(copies->LinkedBuildingIDs(), (std::vector<int32_t>{6, 7}));
  const auto plain = read(R"({"BID":8,"TID":50})");
  ASSERT_TRUE(plain);
  EXPECT_EQ(plain->m_templateId, 50);
  EXPECT_FALSE(read("{}"));
}

}  // namespace qorv
