#include <gmock/gmock.h>

#include "foundation/json/JsonRecords.h"
#include "net/QVServiceClient.h"
#include "net/server_actions/MapActions.h"
#include "tests/simulation/world/TestWorldMap.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct WorldMapTest : testing::Test {
  TestWorldMap world;
};

// A group of four points, of which the first is active.
struct PeriodicPOITest : WorldMapTest {
  static constexpr int32_t c_group = 10;
  Ref<PeriodicPOIControllerTemplate> kind = New<PeriodicPOIControllerTemplate>();

  PeriodicPOITest() {
    kind->m_templateID = 1;
    kind->m_maxAttackCount = 3;
    kind->m_replenishTime = 8;
    kind->m_poiGroups = {c_group};
    kind->m_fullHistoryAction = PeriodicPOIControllerTemplate::FullHistoryAction::FIFO;
    world.controllers->PeriodicPOIControllerTemplates = {kind};
    for (const int32_t id : {1, 2, 3, 4}) world.AddPoint(id, c_group);
  }
  void Load() {
    world.Load(R"({"RegionsData":[{"TID":1}]})");
    QSJsonReader reader(R"({"PCS":{"1":{"GD":{"10":{}},"POI":{"1":{}},"AG":[10]},"-1":{}}})");
    world.player->Challenges->m_limitedTimePOIData = New<LimitedTimePOIData>(reader);
    world.Map().AddPeriodicPOIs(1, State().GetActivePOIsForController(1));
  }
  LimitedTimePOIData& State() const { return *world.player->Challenges->m_limitedTimePOIData; }
  PeriodicPOIControllerData& Controller() const { return *State().PeriodicControllerState().at(1); }
  PeriodicPOIGroupData& Group() const { return *Controller().m_groupData[0].second; }
  std::vector<int32_t> Active() const { return *world.Map().GetRegion(1)->GetActivePeriodicPOIsForController(1); }
  void Lose(int32_t a_poi) { world.game->Player->HandlePOICompletion(0, 0, a_poi, 0, false); }
};

}  // namespace

TEST_F(WorldMapTest, PointsUnlockByLevelAndCompletedPoints) {
  for (const int32_t id : {0, 1, 2}) world.AddPoint(id);
  world.points->m_templates[2]->m_unlockPOIComplete = {0, 1};
  world.points->m_templates[2]->m_unlockPlayerLevel = 5;
  world.Load(R"({"RegionsData":[{"TID":1,"POI":[{"TID":1,"RWD":3}]}]})");
  for (const int32_t id : {0, 2}) {
    ASSERT_TRUE(world.Map().GetPOI(id));
    EXPECT_EQ(world.Map().GetPOI(id)->HighestRewardCollected(), -1);
  }
  MapPOIData& last = *world.Map().GetPOI(2);
  world.SetTownLevel(4);
  EXPECT_FALSE(last.MeetsUnlockRequirements());
  world.SetTownLevel(5);
  EXPECT_TRUE(last.MeetsUnlockRequirements());
  EXPECT_TRUE(world.Map().GetRegion(1)->GetNewPOIsAvailable(2));
  for (int i = 0; i < 2; ++i) last.SetRegionPeriodicPOIViewed(true);
  EXPECT_FALSE(world.Map().GetRegion(1)->GetNewPOIsAvailable(2));
  EXPECT_EQ(TestEconomy::ActionCount<MarkPeriodicPOIViewedRegionAction>(), 1);
  world.Map().GetPOI(1)->SetHighestRewardCollected(1);
  EXPECT_FALSE(last.MeetsUnlockRequirements());
}

TEST_F(WorldMapTest, RegionsUnlockByLevelPointAndFaction) {
  RegionTemplate& kind = *world.regions->RegionTemplates[0];
  kind.m_unlockPlayerLevel = 3;
  kind.m_unlockPOICompleted = 1;
  world.AddPoint(1);
  world.Load(R"({"RegionsData":[{"TID":1,"POI":[{"TID":1,"RWD":2}]},{"TID":77,"POI":[{"TID":78}]}]})");
  RegionData& region = *world.Map().GetRegion(1);
  world.SetTownLevel(2);
  EXPECT_FALSE(region.CheckUnlocked(*world.game));
  world.SetTownLevel(3);
  EXPECT_TRUE(region.CheckUnlocked(*world.game));
  kind.m_mustMatchWeeklyFaction = true;
  EXPECT_FALSE(region.CheckUnlocked(*world.game));  // the weekly faction is not known yet
  for (int i = 0; i < 2; ++i) region.SetRegionUnlockViewed(true);
  EXPECT_EQ(TestEconomy::ActionCount<MarkRegionUnlockViewedAction>(), 2);

  // A region that the content lacks.
  RegionData& unknown = *world.Map().GetRegion(77);
  EXPECT_FALSE(unknown.CheckUnlocked(*world.game));
  EXPECT_FALSE(unknown.POIReqComplete(*world.game) || unknown.CheckWeeklyFactionReq(*world.game));
  EXPECT_EQ(unknown.UnlockLevel(), 0);
  EXPECT_FALSE(unknown.GetNewPOIsAvailable(-1));
  EXPECT_EQ(unknown.NumNonExhaustionMainlinePOIs(), 0);
  EXPECT_FALSE(world.Map().GetPOI(78));
  unknown.SetIsUnlocked(true);
  EXPECT_TRUE(unknown.CheckUnlocked(*world.game));
}

TEST_F(PeriodicPOITest, DisappearAfterTooManyAttacks) {
  Load();
  for (int i = 0; i < 2; ++i) Lose(1);
  EXPECT_THAT(Active(), ElementsAre(1));
  EXPECT_FALSE(Controller().m_replenishTime);
  Lose(1);
  EXPECT_THAT(Active(), IsEmpty());
  EXPECT_THAT(Controller().m_groupsToReplenish, ElementsAre(c_group));
  EXPECT_EQ(State().GetTimerDataForController(1)->m_replenishTimeRemaining, TimeSpan::FromHours(8));
  EXPECT_EQ(TestEconomy::ActionCount<UpdatePeriodicPOICompletionStateAction>(), 3);
  Lose(1);  // the point is no longer active
  EXPECT_EQ(TestEconomy::ActionCount<UpdatePeriodicPOICompletionStateAction>(), 3);
  for (const int32_t id : {2, 3, 4}) {
    Controller().SetPOIActive(id, *kind, world.player->MapData.Get());
    EXPECT_THAT(Active(), ElementsAre(id));
    for (int i = 0; i < 3; ++i) Lose(id);
  }
  EXPECT_THAT(Group().InactiveHistory(), ElementsAre(2, 3, 4));
}

TEST_F(PeriodicPOITest, ReadsCompleteStateFromReply) {
  const std::string state = R"({"1":{"GD":{"20":{"IH":[4],"RFT":1500.0},"10":{"IH":[],"RFT":null}},"RPT":2500.0,)"
                            R"("POI":{"3":{"AC":1,"VC":0}},"GTR":[20],"AG":[10,20]}})";
  const std::string tag = R"({"$type":"Dictionary`2[[Int32, S],[PeriodicPOIControllerData, S]], S",)";
  QVServiceClient::ServiceResponse reply;
  reply.Data = "[" + tag + state.substr(1) + "]";
  const auto results = reply.Get<std::vector<Value>>();
  ASSERT_EQ(results.size(), 1u);
  EXPECT_EQ(ToJson(results[0].To<LimitedTimePOIData::ControllerStates>()).ToText(), state);

  reply.Data = R"({"PCS":{"1":{"GD":{"20":null},"POI":{"3":null}},"2":null}})";
  const auto withGaps = reply.Get<Ref<LimitedTimePOIData>>();
  ASSERT_EQ(withGaps->PeriodicControllerState().size(), 1u);
  EXPECT_TRUE(withGaps->GetTimerDataForController(1)->m_refreshTimeRemaining.empty());
  EXPECT_TRUE(withGaps->GetActivePOIsForController(1)->empty());
}

TEST_F(PeriodicPOITest, ForcedResetIgnoresUnknownPoints) {
  Load();
  for (int i = 0; i < 3; ++i) Lose(1);
  world.Map().GetPOI(2)->SetHighestRewardCollected(3);
  State().HandleForceResetPeriodicPOIControllerResponse(1, {999, 2}, world.player->MapData.Get());
  EXPECT_THAT(Active(), ElementsAre(2));
  EXPECT_EQ(world.Map().GetPOI(2)->HighestRewardCollected(), 0);
  EXPECT_FALSE(Controller().m_replenishTime);
  EXPECT_TRUE(world.Map().HasUnviewedWorldMapMeteor());
}

TEST_F(PeriodicPOITest, RecordsNeighbourInsteadOfTutorialPoint) {
  kind->m_requiredTutorialID = 5;
  kind->m_tutorialPOIID = 0;
  world.AddPoint(0, c_group).m_poiNode = 3;
  Load();
  Controller().SetPOIActive(0, *kind, nullptr);
  Lose(0);  // one attack is enough
  EXPECT_THAT(Active(), IsEmpty());
  EXPECT_THAT(Group().InactiveHistory(), ElementsAre(1, 3));
}

}  // namespace qorv
