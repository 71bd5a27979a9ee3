#include <gmock/gmock.h>

#include "net/server_actions/CSRActions.h"
#include "net/server_actions/TownActions.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/player/CitizenData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/RegionData.h"
#include "tests/simulation/world/TestWorldMap.h"

namespace qorv {
namespace {

using testing::ElementsAre;

TEST(ServerActions, AreSerializedWithClassAndFieldNames) {
  const auto action = New<ChangeAppearanceAction>();
  action->m_actionTime = QorvTime(DateTime(2026, 3, 5, DateTimeKind::Utc));
  action->m_buildingID = 7;
  action->OnActionProcessed = [](ServerAction&, const Value&) {};
  const auto batch = New<ActionBatch>();
  batch->m_batchNumber = 3;
  batch->m_actions = {action};
  const std::string space = "Assets.Scripts.QorvSim.Shared.ServerActions.";
  EXPECT_EQ(SerializerBridge::ToJson(batch),
            R"({"Obj":{"$type":")" + space + R"(ActionBatch, QVClient","m_batchNumber":3,"m_actions":[{"$type":")" +
                space + R"(ChangeAppearanceAction, QVClient","m_actionTime":)" + ToJson(action->m_actionTime).ToText() +
                R"(,"m_buildingID":7,"m_newAppearanceID":0}]}})");
}

// Point 3 belongs to the main line, 8 is a periodic one.
struct ConsoleActions : testing::Test {
  ConsoleActions() {
    world.AddPoint(3).m_isMainline = true;
    world.AddPoint(5);
    world.AddPoint(8, 2);
    const auto controller = New<PeriodicPOIControllerTemplate>();
    controller->m_templateID = 1;
    controller->m_poiGroups = {2};
    world.controllers->PeriodicPOIControllerTemplates = {controller};
    world.Load(R"({"RegionsData":[{"TID":1,"POI":[{"TID":3},{"TID":5},{"TID":8}]}]})");
  }
  std::vector<int> Completed() {
    std::vector<int> ids;
    for (const Ref<MapPOIData>& point : world.player->MapData->RegionsData[0]->m_pois) {
      const bool isSeen = point->WorldPeriodicPOIViewed() && point->RegionPeriodicPOIViewed();
      const bool isOpen = point->IsUnlocked() && point->IsAvailable;
      EXPECT_EQ(isOpen, isSeen);
      if (isOpen && point->HighestRewardCollected() == 3) ids.push_back(point->TemplateID());
    }
    return ids;
  }
  // Returns new stars, point and region of the battle that was reported to the missions.
  std::vector<int> Heard() {
    const auto* battle = world.Heard<MissionCombatEndedData>();
    if (!battle) return {};
    EXPECT_TRUE(battle->m_victory && battle->m_starsEarned == 3);
    return {battle->m_newStarsEarned, battle->m_poiTID, battle->m_regionID};
  }
  TestWorldMap world;
};

TEST_F(ConsoleActions, CompleteAllPoints) {
  CSRCompleteAllPOIsAction::Execute(*world.player);
  EXPECT_THAT(Completed(), ElementsAre(3, 5, 8));
  EXPECT_THAT(Heard(), ElementsAre(0, 8, -1));
  EXPECT_TRUE(world.player->MapData->RegionsData[0]->IsUnlocked());
}

TEST_F(ConsoleActions, CompleteARegion) {
  CSRCompleteAllPOIsInRegionAction::Execute(2, false, *world.player);
  EXPECT_TRUE(Completed().empty() && Heard().empty());
  CSRCompleteAllPOIsInRegionAction::Execute(1, true, *world.player);
  EXPECT_THAT(Completed(), ElementsAre(3));
  EXPECT_THAT(Heard(), ElementsAre(3, 3, 1));
  CSRCompleteAllPOIsInRegionAction::Execute(1, false, *world.player);
  EXPECT_THAT(Completed(), ElementsAre(3, 5, 8));
}

TEST_F(ConsoleActions, CompletingOnlyPeriodicPointsReportsNoBattle) {
  std::erase_if(world.player->MapData->RegionsData[0]->m_pois,
                [](const Ref<MapPOIData>& a_point) { return a_point->TemplateID() != 8; });
  CSRCompleteAllPOIsInRegionAction::Execute(1, false, *world.player);
  EXPECT_THAT(Completed(), ElementsAre(8));
  EXPECT_TRUE(Heard().empty());
}

TEST_F(ConsoleActions, ResetCitizensToTheFirstLevel) {
  world.data->AllCitizens = {New<CitizenData>(TestEconomy::c_unit, 9)};
  CSRResetCitizensAction::Execute(*world.player);
  EXPECT_EQ(world.data->AllCitizens[0]->Level(), 1);
}

}  // namespace
}  // namespace qorv
