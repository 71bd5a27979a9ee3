#include "simulation/player/ConvertDataUtility.h"

#include <gtest/gtest.h>

#include "foundation/types/TypeInfo.h"
#include "net/server_actions/MapActions.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/ports/PlayerSetUpPort.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POITemplate.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {
namespace {

struct ConvertDataUtilityTest : testing::Test, TestEconomy, PlayerSetUpPort {
  Ref<GameDataContainer> gameData = New<GameDataContainer>();
  int32_t timesSwitchedOff = 0;

  const PlayerSetUpPort::Installation installed{*this};
  GameDataContainer* GameData() const override { return gameData.Get(); }
  void SwitchPushNotificationsOff() override { ++timesSwitchedOff; }

  // Adds points of interest, each in its own region. a_points: template id and collected stars.
  void AddPoints(const std::vector<std::pair<int32_t, int32_t>>& a_points) {
    const auto layouts = New<POIInfoListTemplate>();
    const auto layout = New<POITemplate>();
    layout->POIInfo()->m_keyName = "Fort";
    POIInfoListTemplate::StaticType()
        .FindField("m_poiTemplates")
        ->Set(layouts.Get(), Value(std::vector<Ref<POITemplate>>{layout}));
    Content::Add("Points", gameData->m_poiInfoListTemplateTID = 44, layouts);
    map->m_poiManifest = New<WorldMapManager::MapPOIManifest>();
    for (const auto& [id, stars] : a_points) {
      const auto& point = map->m_poiManifest->POITemplates.emplace_back(New<MapPOITemplate>());
      point->m_templateID = id;
      point->m_poiLocation = "Fort";
      point->m_debugName = "Fort " + std::to_string(id);
      const auto& region = player->MapData->RegionsData.emplace_back(New<RegionData>());
      region->m_pois.push_back(New<MapPOIData>(*point, std::nullopt));
      region->m_pois.back()->SetHighestRewardCollected(stars);
    }
  }
};

TEST_F(ConvertDataUtilityTest, DailyMissionsContinueAfterLastCompletedPOI) {
  AddPoints({{3, 2}, {9, 3}, {7, 2}, {12, 1}});
  Runnable::Run(ConvertDataUtility::ConvertDailyMissionData());
  EXPECT_TRUE(player->Challenges->m_convertedDailyMissions);
  const auto* battle = Heard<MissionCombatEndedData>();
  ASSERT_TRUE(battle);
  EXPECT_EQ(battle->m_poiTID, 9);
  EXPECT_EQ(battle->m_starsEarned, 3);
  EXPECT_EQ(battle->m_locationName, "Fort 9");
  const auto action = Action<ConvertDailyMissionsAction>();
  ASSERT_TRUE(action);
  EXPECT_TRUE(action->ResetMissions);
  EXPECT_EQ(action->TemplateId, 9);
  EXPECT_EQ(TestServer::Count("MissionsAPI/RequestSyncDailyMissionGroup"), 0u);
  TestClock::Frames(1);
  EXPECT_EQ(TestServer::Count("MissionsAPI/RequestSyncDailyMissionGroup"), 1u);
}

TEST_F(ConvertDataUtilityTest, OnlyNotifiesServerWithoutCompletedPOI) {
  AddPoints({{3, 1}});
  Runnable::Run(ConvertDataUtility::ConvertDailyMissionData());
  TestClock::Frames(2);
  EXPECT_FALSE(Action<ConvertDailyMissionsAction>()->ResetMissions);
  EXPECT_FALSE(Heard<MissionCombatEndedData>());
  EXPECT_EQ(TestServer::Count("MissionsAPI/RequestSyncDailyMissionGroup"), 0u);
}

TEST_F(ConvertDataUtilityTest, SwitchesNotificationsOffOnDevice) {
  ConvertDataUtility::ConvertPNData();
  EXPECT_EQ(timesSwitchedOff, 0);
  Info().PNEnabled = true;
  ConvertDataUtility::ConvertPNData();
  EXPECT_EQ(timesSwitchedOff, 1);
}

}  // namespace
}  // namespace qorv
