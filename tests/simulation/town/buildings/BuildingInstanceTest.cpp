/*
 * Checks the life of a single building: damage and healing, destruction, combat processes, choice
 * of a tile and wall shapes. The fixture loads a town with one house at (0, 0) but starts no
 * battle, so a test that needs damage must call StartFight first. The house shares the combat
 * manager and the random numbers with its town, and several tests read the effects there.
 */
#include "simulation/town/buildings/BuildingInstance.h"

#include <gmock/gmock.h>

#include "simulation/combat/recording/BuildingDestroyedRecord.h"
#include "simulation/units/navigation/NodePassageRules.h"
#include "tests/simulation/town/TestTown.h"

namespace qorv {
namespace {

struct BuildingInstanceTest : testing::Test {
  TestTown town;
  Ref<BuildingInstance> house;
  CombatManager& combat = *town.game->Combat;

  BuildingInstanceTest() {
    town.Load();
    house = town.Place(TestTown::House3, {0, 0});
  }

  void StartFight() { combat.CurrentStage = CombatManager::Stage::CombatUnderWay; }
};

TEST_F(BuildingInstanceTest, TakesDamageOnlyInBattle) {
  EXPECT_EQ(house->HP, 100);
  house->ApplyDamage(nullptr, 30, nullptr);
  EXPECT_EQ(house->HP, 100);
  StartFight();
  house->ApplyDamage(nullptr, 30, nullptr);
  EXPECT_EQ(house->HP, 70);
  // Healing stops at the full 100, although 70 + 50 would be 120.
  house->ApplyHeal(nullptr, 50);
  EXPECT_EQ(house->HP, 100);
  house->ApplyDamage(nullptr, 51, nullptr);
  EXPECT_TRUE(house->IsDamaged());
  CombatManager::s_damageEnabled = false;
  house->ApplyDamage(nullptr, 51, nullptr);
  EXPECT_EQ(house->HP, 49);
  // The flag is static and would otherwise stay off for the tests that run later. The checks
  // before it use EXPECT, so this line is reached even if one fails.
  CombatManager::s_damageEnabled = true;
}

TEST_F(BuildingInstanceTest, IsDestroyedOnceAndCountsUnlessWall) {
  StartFight();
  combat.SurvivingBuildings = 5;
  // A wall does not count as a surviving building, so the number stays at 5. The house lowers it
  // to 4 once, however often it is destroyed.
  town.Place(TestTown::FirstWall + 1, {10, 10})->Destroy(false, nullptr);
  EXPECT_EQ(combat.SurvivingBuildings, 5);
  house->Destroy(false, nullptr);
  house->Destroy(false, nullptr);
  EXPECT_EQ(combat.SurvivingBuildings, 4);
  EXPECT_TRUE(house->IsDestroyed());
  // Healing cannot bring a destroyed building back; Reset does.
  house->ApplyHeal(nullptr, 50);
  EXPECT_EQ(house->HP, 0);
  house->Reset();
  EXPECT_EQ(house->HP, 100);
}

TEST_F(BuildingInstanceTest, ExitCombatModeRemovesItsProcess) {
  house->EnterCombatMode();
  town.game->Logic->UpdateFixed();
  house->ExitCombatMode();
  // The house is counted after one more update, when the process must have let go of its
  // reference.
  town.game->Logic->UpdateFixed();
  EXPECT_EQ(house->RefCount(), 2u);  // this variable and its tile
}

TEST_F(BuildingInstanceTest, ProvidesItsIdentifiers) {
  EXPECT_EQ(house->GetTemplateIdentifier(), "BDefender3");
  EXPECT_EQ(house->DebugName(), "House " + std::to_string(house->InstanceID()));
  EXPECT_EQ(house->CreateInstanceRecordData()->GetInstance(*town.game), house);
  const auto wall = town.Place(TestTown::FirstWall + 1, {10, 10});
  EXPECT_TRUE(wall->IsWall());
  EXPECT_FALSE(house->IsWall());
}

TEST_F(BuildingInstanceTest, ChoosesNearestFreeTile) {
  const Ref<BuildingInstance> moved = town.manager->FindBuilding(TestTown::House1)->CreateInstance(town.game.Get());
  EXPECT_EQ(moved->ChooseGridTilePosition({5, 5}), IntVector2(5, 5));
  // The house covers the tiles 0 to 2 on both axes. Both (3, 2) and (2, 3) are one step away, and
  // the second one wins. A tile outside of the grid comes back unchanged.
  EXPECT_EQ(moved->ChooseGridTilePosition({2, 2}), IntVector2(2, 3));
  EXPECT_EQ(moved->ChooseGridTilePosition({100, 100}), IntVector2(100, 100));
  EXPECT_EQ(house->GetWorldGridPos(), house->Position());
}

// Changing the shape draws one random number, rotating draws none.
TEST_F(BuildingInstanceTest, WallsAdaptTheirShapeToNeighbours) {
  const auto look = New<BuildingAppearanceTemplate>();
  look->m_templateID = 999;
  look->m_buildingTemplateID = TestTown::FirstWall + static_cast<int32_t>(WallType::Corner);
  town.manager->m_appearanceManifest->AppearanceTemplates.push_back(look);
  town.manager->m_appearanceManifest->OnPostLoad();
  const Ref<BuildingInstance> wall = town.Place(TestTown::FirstWall + 1, {10, 10});
  town.Place(TestTown::FirstWall + 1, {11, 10});
  town.Place(TestTown::FirstWall + 1, {10, 11});

  // A new generator gives the same numbers as one reset to sequence 1. Its one draw below stands
  // for the change of shape, so equal next numbers prove that the rotation drew nothing. An extra
  // draw would shift all later random numbers of a battle.
  RandomManager twin;
  town.game->Random->ResetSequence(1);
  // Updates the neighbours of (11, 10), so the wall at (10, 10) sees walls to its right and above
  // it and becomes a corner.
  town.Grid().UpdateAdjacentWalls({11, 10}, nullptr);
  EXPECT_EQ(wall->Template()->m_WallType, WallType::Corner);
  EXPECT_EQ(wall->QuarterTurns(), 0);
  twin.NextInt(0, 2);
  wall->ChangeWall(WallType::Corner, 2);
  EXPECT_EQ(wall->QuarterTurns(), 2);
  EXPECT_EQ(town.game->Random->NextInt(0, 1000000), twin.NextInt(0, 1000000));

  const NodePassageRules walker{false, 0, true};
  EXPECT_FALSE(town.Grid().IsNodeClear(TestTown::Center(10, 10), walker));
  EXPECT_TRUE(town.Grid().IsNodeClear(TestTown::Center(9, 9), walker));
}

}  // namespace
}  // namespace qorv
