#include <gmock/gmock.h>

#include "net/server_actions/RewardActions.h"
#include "simulation/economy/missions/MissionRequirements.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/MissionProgressResults.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "tests/simulation/combat/TestServer.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct MissionsTest : testing::Test {
  MissionsTest() { economy.missions->m_missionManifest->MissionGroupTemplates.clear(); }

  template <class T = MissionTemplate, class... Arguments>
  Ref<T> Kind(Ref<ServerShared::Result> a_result, Arguments... a_arguments) {
    const auto kind = New<T>(a_arguments...);
    kind->m_results = New<ServerShared::ResultList>();
    if (a_result) kind->m_results->AddResult(a_result);
    return kind;
  }
  void Content(std::vector<Ref<MissionTemplate>> a_missions, std::vector<Ref<MissionGroupTemplate>> a_groups) {
    auto& manifest = *economy.missions->m_missionManifest;
    manifest.MissionTemplates = std::move(a_missions);
    manifest.MissionGroupTemplates = std::move(a_groups);
    manifest.OnPostLoad();
  }
  PlayerMissionData& Missions() { return *economy.player->Challenges->m_playerMissionData; }
  void Sync(const std::string& a_groups) {
    Missions().RequestSyncDailyMissions();
    TestServer::Answer("MissionsAPI/RequestSyncDailyMissionGroup", R"({"DailyMissionData":[)" + a_groups + "]}");
  }

  TestEconomy economy;
};

}  // namespace

TEST_F(MissionsTest, CollectingDailyMissionCompletesItsGroup) {
  const auto victory = New<ResIncrementMissionProgress>(1);
  victory->m_ResultRequirements->AddRequirement(New<ReqMissionCombatVictory>());
  Content({Kind(victory, 11, 1, "Daily", MissionRewardType::Gold, 50),
           Kind(nullptr, 12, 1, "", MissionRewardType::None, 0), Kind(nullptr, 13, 1, "", MissionRewardType::None, 0)},
          {Kind<MissionGroupTemplate>(New<ResUpdateGroupProgress>(), 10, 1, "Daily", 0, MissionRewardType::None, 0,
                                      std::vector<int32_t>{11, 12, 13})});
  Sync(R"({"MissionTemplateID":10,"ResetTime":1600000000000.0})");
  ASSERT_EQ(Missions().GetDailyMissionGroups().size(), 1u);
  const Ref<MissionGroupInstance> group = Missions().GetDailyMissionGroups()[0];
  const Ref<MissionInstance> mission(group->GetSubMission(0));

  ServerShared::EventParticipant lost, won;
  lost.AddData(New<MissionCombatEndedData>(1, 0, Location::LOCATIONTYPE::PVPTOWNS, "", 0, false, 0));
  won.AddData(New<MissionCombatEndedData>(3, 0, Location::LOCATIONTYPE::PVPTOWNS, "", 0, true, 0));
  Missions().HandleMissionEvent(lost);
  EXPECT_FALSE(mission->IsCompleted());
  Missions().HandleMissionEvent(won);
  EXPECT_TRUE(mission->IsCompleted());
  EXPECT_EQ(mission->GetCollectButtonText(), "Collect: 50Gold");

  std::vector<int32_t> granted;
  mission->RequestCollectReward(
      [&](LootTableRewards* a_rewards) { granted.push_back(a_rewards ? a_rewards->Count() : -1); });
  const Ref<CollectSubMissionAction> action = TestEconomy::Action<CollectSubMissionAction>();
  ASSERT_TRUE(action);
  EXPECT_EQ(action->m_missionTemplateID, 11);
  const auto rewards = New<LootTableRewards>();
  rewards->Rewards.push_back(New<ResourceReward>(Enums::RTYPE::GOLD, 50));
  action->OnActionProcessed(*action, Value(rewards));

  EXPECT_EQ(granted.size(), 1u);
  EXPECT_EQ(economy.Info().GetResourceBalance(Enums::RTYPE::GOLD), 50);
  EXPECT_EQ(TestEconomy::Booked().back(), "QV-QS-BASIC-1 50 Reward");
  EXPECT_EQ(Ledger::PendingEntries().back()->gameDetails, "Collecting rewards from MissionID: 11");
  EXPECT_EQ(group->Progress(), 1);
  EXPECT_TRUE(group->IsCompleted());
  EXPECT_EQ(Missions().GetNextUpdatedMission(), mission);
  EXPECT_EQ(Missions().GetNextUpdatedMission(), group);
}

TEST_F(MissionsTest, NewDayRestartsFirstAndLastMission) {
  std::vector<Ref<MissionTemplate>> kinds;
  for (int32_t id = 21; id < 25; ++id) kinds.push_back(Kind(nullptr, id, 9, "", MissionRewardType::Gold, 1));
  Content(kinds, {Kind<MissionGroupTemplate>(nullptr, 20, 4, "Daily", 0, MissionRewardType::None, 0,
                                             std::vector<int32_t>{21, 22, 23, 24}),
                  Kind<MissionGroupTemplate>(nullptr, 30, 1, "Daily", 0, MissionRewardType::None, 0,
                                             std::vector<int32_t>{21})});
  Sync(R"({"MissionTemplateID":20,"ResetTime":1600000000000.0},{"MissionTemplateID":30})");
  ASSERT_EQ(Missions().GetDailyMissionGroups().size(), 2u);
  const Ref<MissionGroupInstance> group = Missions().GetDailyMissionGroups()[0];
  for (const Ref<MissionInstance>& mission : group->SubMissions()) {
    mission->SetProgress(3);
    mission->SetHasBeenCollected(true);
  }
  Sync(R"({"MissionTemplateID":20,"ResetTime":1700000000000.0,"Progress":2,
           "SubMissionData":[{"TemplateID":24,"Progress":5}]},null,{"MissionTemplateID":20})");
  EXPECT_EQ(Missions().GetDailyMissionGroups().size(), 1u);
  EXPECT_EQ(Missions().GetDailyMissionGroups()[0], group);
  std::vector<std::pair<int32_t, bool>> missions;
  for (const Ref<MissionInstance>& mission : group->SubMissions()) {
    missions.emplace_back(mission->Progress(), mission->HasBeenCollected());
  }
  EXPECT_THAT(missions, ElementsAre(std::pair(0, false), std::pair(3, true), std::pair(3, true), std::pair(5, false)));
  EXPECT_EQ(group->Progress(), 2);
}

TEST_F(MissionsTest, IgnoresNullEntries) {
  const auto missions = QVServiceClient::ServiceResponse(0, R"({"m_missionGroups":[null,{"TID":1,"SUB":[null,{"TID":2}],
      "EXP":-1e300}],"m_dailyMissionGroups":[null]})")
                            .Get<Ref<PlayerMissionData>>();
  ASSERT_TRUE(missions);
  ASSERT_EQ(missions->GetNonDailyMissionGroups().size(), 1u);
  EXPECT_EQ(missions->GetNonDailyMissionGroups()[0]->MissionCount(), 1);
  EXPECT_TRUE(missions->GetDailyMissionGroups().empty());
  QSJsonReader reader(R"({"TID":1,"EXP":-1e300})");
  EXPECT_TRUE(MissionGroupInstance(reader).IsExpired());
}

TEST_F(MissionsTest, ProgressCanFollowTownLevel) {
  Content({}, {Kind<MissionGroupTemplate>(New<ResMissionProgressToPlayerLevel>(), 40, 9, "Daily", 0,
                                          MissionRewardType::None, 0, std::vector<int32_t>{})});
  Sync(R"({"MissionTemplateID":40})");
  Experience::SetDefaultRanges({0, 100, 300});
  Experience town(2);
  town.Changed.Add(nullptr, [&](Experience&, const Experience::ChangedEventArgs& a_args) {
    ServerShared::EventParticipant event;
    event.AddData(New<MissionPlayerExperienceChangedData>(New<Experience>(a_args.OldXP), New<Experience>(a_args.XP)));
    Missions().HandleMissionEvent(event);
  });
  town.AddTownXpPoints(199, 1);
  EXPECT_FALSE(town.LevelUp());
  town.AddTownXpPoints(1, 1);
  EXPECT_TRUE(town.LevelUp());
  EXPECT_EQ(Missions().GetDailyMissionGroups()[0]->Progress(), 3);
}

TEST_F(MissionsTest, CalculatesProgressFromEventData) {
  struct Counter : IProgressContainer {
    int32_t Progress() const override { return progress; }
    void SetProgress(int32_t a_progress) override { progress = a_progress; }
    int32_t progress = 100;
  };
  for (const int32_t id : {11, 12, 13, 14}) economy.AddUnitKind(id).Faction = Enums::FACTION::ALIEN;
  const auto battle = New<CombatActivityData>();
  battle->m_starsEarned = 3;
  battle->m_unitsUsed = {11, 12, 13, 14, 98, 99};
  const auto town = New<MissionTownData>();
  town->TownData = New<TownData>();
  town->TownData->AllCitizens = {New<CitizenData>(11, 1), New<CitizenData>(12, 1)};
  Experience::SetDefaultRanges({0, 10, 20, 30, 40});
  const auto levels = New<MissionPlayerExperienceChangedData>(New<Experience>(2), New<Experience>(5));
  const auto loot = New<MissionLootData>(MissionLootData::LootType::SAFE, 2, CrateStorageLocation::Guild);

  const struct {
    Ref<ServerShared::Result> result;
    Ref<ServerShared::EventData> data;
    int32_t progress;
  } cases[] = {
      {New<ResIncrementProgressByCitizenLevelChange>(), New<MissionCitizenLevelUpgradeData>(7, 5, 3), 100},
      {New<ResIncrementProgressByCitizenLevelChange>(), New<MissionCitizenLevelUpgradeData>(7, 3, 5), 102},
      {New<ResIncrementProgressByResourceGain>(), New<MissionPlayerResourceChangedData>(Enums::RTYPE::GOLD, -300), 400},
      {New<ResIncrementProgressByLootGain>(MissionLootData::LootType::NONE), loot, 102},
      {New<ResIncrementProgressByLootGain>(MissionLootData::LootType::CRATE), loot, 100},
      {New<ResUseFactionUnitsPVP>(9, true, Enums::FACTION::ALIEN), battle, 112},
      {New<ResUseFactionUnitsPVP>(9, false, Enums::FACTION::ALIEN), battle, 104},
      {New<ResUpdateCombatMission>(9, true), battle, 109},
      {New<ResDestroyFactionTowers>(9, true, Enums::FACTION::ALIEN), loot, 100},
      {New<ResMissionProgressToPlayerLevel>(), levels, 5},
      {New<ResIncrementProgressByPlayerLevelChange>(), levels, 103},
      {New<ResMatchProgressToLibraryCount>(), town, 2},
      {New<ResIncrementProgressByPvEStars>(), New<MissionCombatEndedData>(3, -2, Location()), 100},
  };
  for (const auto& [result, data, progress] : cases) {
    Counter counter;
    ServerShared::ResultList list;
    list.AddResult(result);
    ServerShared::EventParticipant event;
    event.AddData(data);
    list.RunResults(event);
    EXPECT_EQ(counter.progress, 100);
    event.AddData(New<MissionEventData>(&counter));
    list.RunResults(event);
    EXPECT_EQ(counter.progress, progress) << result->Type().Name();
  }
}

TEST_F(MissionsTest, RetriesRequestsAfterFailedSignIn) {
  const auto ask = [&] {
    Missions().RequestSyncDailyMissions();
    Missions().RequestVerifyCompletedMissions();
  };
  ServerActionManager::AuthenticationPending = true;
  ask();
  TestClock::Frames(5);
  ServerActionManager::AuthenticationPending = false;
  ask();
  EXPECT_EQ(TestServer::Count("MissionsAPI/RequestSyncDailyMissionGroup"), 1U);
  EXPECT_EQ(TestServer::Count("MissionsAPI/RequestVerifyCompletedMissionProgress"), 1U);
}

}  // namespace qorv
