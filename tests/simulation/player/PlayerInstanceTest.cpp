#include "simulation/player/PlayerInstance.h"

#include <gmock/gmock.h>

#include "platform/tasks/Runnable.h"
#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/town/buildings/PlayerTownBuildingData.h"
#include "simulation/town/grid/RoadTileOccupant.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventRequestManager.h"
#include "tests/simulation/economy/TestEconomy.h"
#include "tests/simulation/town/TestTownLevels.h"

namespace qorv {
namespace {

struct PlayerInstanceTest : testing::Test, TestEconomy {
  // Creates the player like the client does, with a square town of this size.
  Ref<PlayerInstance> LoadPlayer(int32_t a_size) {
    data = New<TownData>(a_size, a_size, false);
    data->AllCitizens = squad;
    data->Grid = New<GridData>();
    player->Town = data;
    game->Player = New<PlayerInstance>(player, game.Get(), "");
    game->CurrentTown = game->PlayerTown = town = game->Player->Town;
    return game->Player;
  }
};

TEST_F(PlayerInstanceTest, EnlargesSmallTown) {
  const auto levels = TestTownLevels(1, [](TownDataTemplate&) {});
  levels->GetPlayerDeploymentZoneTemplate()->m_zoneContainer->m_initialZones = {
      New<DeploymentZone>(IntVector2(-40, -40), IntVector2(40, 40), DeploymentType::Deployable, 0, 1)};
  const auto live = LoadPlayer(20);
  EXPECT_EQ(town->DeploymentGrid->GetDeploymentType(15, 15), DeploymentType::Invalid);
  live->RequestMissionEventSync();
  EXPECT_EQ(Runnable::TrackedCount(QorvEventRequestManager::c_delayedSyncRequest), 0);
  player->PlayerExhaustionData = nullptr;
  player->QorvEventData->m_hasAccess = true;
  ASSERT_TRUE(live->PostConstructInit());
  live->RequestMissionEventSync();
  EXPECT_EQ(Runnable::TrackedCount(QorvEventRequestManager::c_delayedSyncRequest), 1);
  EXPECT_TRUE(player->PlayerExhaustionData);
  EXPECT_TRUE(live->Map);
  EXPECT_EQ(data->Columns(), 32);
  EXPECT_EQ(town->DeploymentGrid->GetDeploymentType(15, 15), DeploymentType::Deployable);
  EXPECT_EQ(game->UnitGrid->Columns(), 32);
  std::vector<TargetableInstance*> targets;
  town->GetAllTargetsOnTile({15, 15}, targets);
  EXPECT_TRUE(targets.empty());
}

TEST_F(PlayerInstanceTest, RemovesBuildingsOutsideOfResizedTown) {
  const auto levels = TestTownLevels(1, [](TownDataTemplate&) {});
  const auto live = LoadPlayer(40);
  const Ref<BuildingData> stays = Record(House3, {0, 0});
  Record(House3, {-20, -20});
  Record(House2, {15, 3});  // crosses the new edge
  Walls({{18, 18}, {19, 18}});
  data->Grid->m_roadGridX = data->Grid->m_roadGridY = 40;
  ASSERT_TRUE(live->PostConstructInit());
  ASSERT_EQ(town->Buildings().size(), 1u);
  EXPECT_EQ(town->Buildings()[0]->Data, stays);
  EXPECT_TRUE(town->Walls().empty());
  EXPECT_EQ(town->AllTargets().size(), 1u);
  EXPECT_EQ(town->GetBuildingQuantity(*manager->FindBuilding(House3)), 1);
  for (int i = 0; i < 200; ++i) {
    const RoadTileOccupant* road = data->Grid->GetRandomRoadTile(*game->Random);
    ASSERT_EQ(data->Grid->GetOccupant(road->GridPos), road);
  }
}

TEST_F(PlayerInstanceTest, ReturnsFalseIfInitFails) {
  const auto levels = TestTownLevels(1, [](TownDataTemplate&) {});
  const auto live = LoadPlayer(32);
  player->MapData = nullptr;
  EXPECT_FALSE(live->PostConstructInit());
  EXPECT_FALSE(live->Map);
}

TEST_F(PlayerInstanceTest, UnlocksLiveEventsAtTheirLevel) {
  const auto levels = TestTownLevels(4, [](TownDataTemplate&) {});
  levels->m_towndataManifest->EventsUnlockLevel = 3;
  const auto live = LoadPlayer(32);
  ASSERT_TRUE(live->PostConstructInit());
  const auto syncs = [&] {
    live->RequestMissionEventSync();
    return Runnable::TrackedCount(QorvEventRequestManager::c_delayedSyncRequest);
  };
  live->UpdatePlayerDataForLevels(1, 2);
  EXPECT_FALSE(player->QorvEventData->m_hasAccess);
  EXPECT_EQ(syncs(), 0);
  live->UpdatePlayerDataForLevels(2, 4);
  EXPECT_TRUE(player->QorvEventData->m_hasAccess);
  EXPECT_EQ(syncs(), 1);
}

TEST_F(PlayerInstanceTest, GrantsRewardsOfEachLevel) {
  const auto levels = TestTownLevels(4, [](TownDataTemplate& a_level) {
    const int32_t level = a_level.m_townHallLevel;
    a_level.m_additionalDefenseSlots = 1;
    a_level.m_additionalWallPieces = level == 3 ? -7 : 10;
    a_level.m_additionalGatePieces = 2;
    a_level.m_maxActiveCitizens = level;
    if (level == 3) a_level.m_citizensAdded = {c_unit};
    a_level.m_buildingTemplateDatas = {New<TownDataTemplate::BuildingTemplateData>(House2, level)};
  });
  const auto live = LoadPlayer(32);
  ASSERT_TRUE(live->PostConstructInit());
  live->UpdatePlayerDataForLevels(2, 4);
  EXPECT_EQ(data->DefenseSlotCount, 2);
  EXPECT_EQ(live->GetMaxWallCount(WallType::Corner), 10);
  EXPECT_EQ(live->GetMaxWallCount(WallType::Gate), 4);
  EXPECT_EQ(live->GetMaxBuildingCount(House2), 7);
  EXPECT_FALSE(live->IsBuildingUnlocked(House3));
  EXPECT_EQ(data->MaxActiveCitizens, 4);
  EXPECT_TRUE(town->PlayerHasCitizen(c_unit));
  ASSERT_EQ(Ledger::PendingEntries().size(), 1u);
  EXPECT_EQ(Ledger::PendingEntries()[0]->gameDetails, "Level Town from:2 to:3");

  town->RemoveActiveCitizens();
  live->UpdatePlayerDataForLevels(3, 3);
  EXPECT_EQ(live->GetMaxBuildingCount(House2), 7);
  EXPECT_EQ(town->ActiveCitizens().size(), 2u);
}

}  // namespace
}  // namespace qorv
