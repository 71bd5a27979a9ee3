#include "ui/missions/MissionsUI.h"

#include <gmock/gmock.h>

#include "engine/screen/Button.h"
#include "net/TimeUtility.h"
#include "net/VTSServerTime.h"
#include "net/server_actions/MapActions.h"
#include "net/server_actions/RewardActions.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionTemplate.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionData.h"
#include "tests/ui/hud/TestHomeScreen.h"
#include "tests/ui/missions/TestMissions.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/missions/AchievementEntry.h"
#include "ui/missions/AchievementsPanel.h"
#include "ui/missions/DailyMissionRecord.h"
#include "ui/missions/DailyMissionsAlertableItem.h"
#include "ui/missions/DailyMissionsPanel.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using T = TestMissions;

struct MissionsUITest : testing::Test {
  TestScreen OpenMissions(bool a_isDaily = true) {
    TestScreen screen = game.Open("MissionsUI");
    screen.Get<MissionsUI>()->Init(a_isDaily);
    TestClock::Frames(20, 0.05f);
    return screen;
  }
  static Ref<LootTableRewards> Gold(int32_t a_amount) {
    return T::Rewards({New<ResourceReward>(Enums::RTYPE::GOLD, a_amount)});
  }
  static Ref<LootTableRewards> GoldAndGems() {
    return T::Rewards({New<ResourceReward>(Enums::RTYPE::GOLD, 100), New<ResourceReward>(Enums::RTYPE::TP, 5)});
  }

  TestGame game{"Trained"};
};

std::string SixOf(const char* a_group, const char* a_missions) {
  std::vector<std::string> missions;
  for (const int id : {1007, 1008, 1009, 1010, 1011, 1013}) missions.push_back(T::Mission(id, a_missions));
  for (std::string& mission : missions) mission.insert(1, "\"PRG\":9,");
  return T::Group(1, a_group, missions);
}

TEST_F(MissionsUITest, DailyCrateAdvancesToNextRegion) {
  T::Set(game, "", SixOf(R"("FLG":1,"PRG":2)", T::c_collected));
  ChallengeData& challenges = *game.Player().Challenges;
  challenges.m_currentDailyRegionIndex = 2;
  game.Player().MapData->RegionsData.clear();  // otherwise the region's mission would count its points of interest
  const TestScreen missions = OpenMissions();
  const auto shown = [&](const char* a_row) { return missions.Find(a_row)->Get<DailyMissionRecord>()->index(); };
  EXPECT_EQ(shown("PvP"), 1007);
  EXPECT_EQ(shown("Region"), 1009);
  EXPECT_TRUE(missions.IsShown("Crate/Text"));

  missions.Press("Crate/Collect");
  EXPECT_EQ(challenges.m_currentDailyRegionIndex, 2);
  EXPECT_TRUE(SafeOpenUI::IsOpen());
  T::AnswerGroup(GoldAndGems());
  EXPECT_EQ(challenges.m_currentDailyRegionIndex, 3);
  EXPECT_EQ(T::Sent<AdvanceDailyMissionRegionAction>().size(), 1u);
  DailyMissionsPanel::Instance()->ClosedCrateRewardsCallback();
  game.Settle();
  EXPECT_FALSE(missions.IsOpen());

  const TestScreen later = OpenMissions();
  EXPECT_TRUE(later.IsShown("Next/Clock"));
  EXPECT_FALSE(later.IsShown("PvP"));
  EXPECT_FALSE(later.IsShown("Region"));
  EXPECT_FALSE(later.IsShown("Crate/Text")) << "it asks to collect the missions";
}

// Collecting it hides the other missions.
TEST_F(MissionsUITest, DailyCrateRequiresCollectedMissions) {
  T::Set(game, "", SixOf(R"("FLG":1,"PRG":2)", T::c_done));
  game.Player().Challenges->m_currentDailyRegionIndex = 2;
  game.Player().MapData->RegionsData.clear();  // otherwise the region's mission would count its points of interest
  const TestScreen missions = OpenMissions();
  EXPECT_TRUE(missions.Find("PvP/Collect")->Get<Button>()->Usable());
  EXPECT_FALSE(missions.Find("Crate/Collect")->Get<Button>()->Usable());
}

TEST_F(MissionsUITest, UpdatesCountdownAfterPause) {
  T::Set(game, "", SixOf(R"("FLG":3,"PRG":2)", T::c_collected));
  const auto& groups = game.Player().Challenges->m_playerMissionData->GetDailyMissionGroups();
  const DateTime end = TimeUtility::Server() + TimeSpan::FromMinutes(200.5);
  groups.front()->ResetTimer(New<SyncedExpirationDate>(end));
  const TestScreen missions = OpenMissions();
  const std::string before = missions.Text("Next/Clock/Time");
  FrameLoop::SetPaused(true);
  game.clock.Pass(240);
  FrameLoop::SetPaused(false);
  TestClock::Frames(2);
  EXPECT_NE(missions.Text("Next/Clock/Time"), before);
}

TEST_F(MissionsUITest, ShowsContentOfDailyCrate) {
  T::Set(game, "", SixOf("", ""));
  const auto& groups = game.Player().Challenges->m_playerMissionData->GetDailyMissionGroups();
  const Ref<SafeTemplate> crate = SafeManager::Find(groups.front()->Template()->Reward());
  const int32_t tokens = CrateData(*crate, 1).AmountsTemplate()->m_totalTokens;
  EXPECT_EQ(OpenMissions().Text("Crate/Holds/Tokens/Text"), std::to_string(tokens));
}

TEST_F(MissionsUITest, AnnouncesRegionAfterAllPointsAreWon) {
  T::Set(game, "", SixOf("", T::c_done));
  game.Player().Challenges->m_currentDailyRegionIndex = 1;
  const auto announced = [] {
    std::vector<Ref<AchievementData>> missions;
    DailyMissionsPanel::GetCompletedMissions(missions);
    std::vector<int32_t> ids;
    for (const Ref<AchievementData>& mission : missions) ids.push_back(mission->GetSeenTemplateId());
    return ids;
  };
  EXPECT_THAT(announced(), ElementsAre(1007));
  for (const Ref<MapPOIData>& point : game.Player().MapData->RegionsData.at(0)->m_pois) {
    point->SetHighestRewardCollected(3);
  }
  EXPECT_THAT(announced(), ElementsAre(1007, 1008));
}

TEST_F(MissionsUITest, CrateRequiresMissionsOfToday) {
  const auto isCalledWith = [&](const char* a_duels, const char* a_meteors) {
    T::Set(game, "",
           T::Group(1, R"("FLG":1,"PRG":2)",
                    {T::Mission(1007, a_duels), T::Mission(1008, T::c_collected), T::Mission(1013, a_meteors)}));
    game.Player().Challenges->m_currentDailyRegionIndex = 2;
    return DailyMissionsPanel::HasActions();
  };
  EXPECT_FALSE(isCalledWith(T::c_collected, ""));
  EXPECT_FALSE(isCalledWith("", T::c_collected));
  EXPECT_TRUE(isCalledWith(T::c_collected, T::c_collected));
}

TEST_F(MissionsUITest, IgnoresMissionsThatAreNotListed) {
  const auto isCalledWith = [&](const char* a_duels, const char* a_meteors) {
    T::Set(game, "",
           T::Group(1, "", {T::Mission(1007, a_duels), T::Mission(1008, T::c_collected), T::Mission(1013, a_meteors)}));
    game.Player().Challenges->m_currentDailyRegionIndex = 1;
    return DailyMissionsPanel::HasActions();
  };
  EXPECT_FALSE(isCalledWith("", R"("FLG":1,"PRG":1)"));
  EXPECT_TRUE(isCalledWith(R"("FLG":1,"PRG":3)", ""));
}

TEST_F(MissionsUITest, CollectsMissionOnceDespiteRepeatedTaps) {
  T::Set(game, "", T::Group(1, "", {T::Mission(1007, T::c_done).insert(1, "\"PRG\":3,"), T::Mission(1008, "")}));
  const int32_t gold = game.Player().Info->GetResourceBalance(Enums::RTYPE::GOLD);
  TestScreen missions = OpenMissions();
  auto* panel = missions.Get<DailyMissionsPanel>();
  auto* row = missions.Find("PvP")->Get<DailyMissionRecord>();
  for (int i = 0; i < 10; ++i) panel->OnRecordButtonClicked(row, false);
  // The screen is closed and reopened before the response arrives.
  DestroyNow(missions.Top());
  SafeOpenUI::CloseSafeOpen();
  missions = OpenMissions();
  panel = missions.Get<DailyMissionsPanel>();
  row = missions.Find("PvP")->Get<DailyMissionRecord>();
  panel->OnRecordButtonClicked(row, false);
  EXPECT_EQ(T::Sent<CollectSubMissionAction>().size(), 1u);
  T::AnswerMission(0, Gold(70));
  panel->OnRecordButtonClicked(row, false);
  EXPECT_EQ(T::Sent<CollectSubMissionAction>().size(), 1u);
  EXPECT_EQ(game.Player().Info->GetResourceBalance(Enums::RTYPE::GOLD), gold + 70);
}

TEST_F(MissionsUITest, ShowsBadgeOnInactiveTab) {
  T::Set(game, "", T::Group(1, "", {T::Mission(1007, T::c_done).insert(1, "\"PRG\":3,"), T::Mission(1008, "")}));
  const TestScreen missions = OpenMissions(false);
  EXPECT_TRUE(missions.IsShown("Tabs/Daily/Other/New"));
  missions.Press("Tabs/Daily/Other");
  game.Settle();
  missions.Press("PvP/Collect");
  T::AnswerMission(0, Gold(70));
  TestClock::Frames(1);  // the closed safe is destroyed at the end of the frame
  missions.Press("Tabs/Achievements/Other");
  game.Settle();
  EXPECT_FALSE(missions.IsShown("Tabs/Daily/Other/New"));
}

TEST_F(MissionsUITest, FailedRequestCanBeRepeated) {
  T::Set(game, "", T::Group(1, "", {T::Mission(1007, T::c_done).insert(1, "\"PRG\":3,")}));
  const TestScreen missions = OpenMissions();
  EXPECT_FALSE(missions.IsShown("Region"));
  missions.Press("PvP/Collect");
  T::AnswerMission(0, nullptr);
  game.Settle();
  missions.Press("PvP/Collect");
  EXPECT_EQ(T::Sent<CollectSubMissionAction>().size(), 2u);
}

// After a lost connection, the game closes the screen.
TEST_F(MissionsUITest, ShowsCrateInTownAfterLostResponse) {
  T::Set(game, "", SixOf(R"("FLG":1,"PRG":2)", T::c_collected));
  game.Player().Challenges->m_currentDailyRegionIndex = 2;
  game.Player().MapData->RegionsData.clear();
  const TestScreen town = game.Open("TownHUDUI");
  const TestScreen missions = OpenMissions();
  missions.Press("Crate/Collect");
  DestroyNow(missions.Top());
  town.Get<DailyMissionsAlertableItem>()->Refresh();
  TestClock::Frames(5);
  EXPECT_TRUE(town.IsShown("Missions/Crate/Safe"));
}

struct MissionsInTownTest : TestHomeScreen {};

TEST_F(MissionsInTownTest, AnimatesProgressInTownAndResetsNextDay) {
  const auto set = [&](const char* a_state, const char* a_mission, const char* a_progress) {
    std::string raids = T::Mission(1007, a_mission);
    raids.insert(1, a_progress);
    T::Set(game, "", T::Group(1, a_state, {raids}));
  };
  const auto refresh = [&] {
    town.Get<DailyMissionsAlertableItem>()->Refresh();
    TestClock::Frames(2);
  };
  set("", "", R"("PRG":1,)");
  refresh();
  EXPECT_EQ(town.Text("Missions/First/Bar"), "1 / 3");
  set("", "", R"("PRG":2,)");
  refresh();
  EXPECT_EQ(town.Text("Missions/First/Bar"), "1 / 3");  // the icon is still flying
  TestClock::Frames(100, 0.05f);
  EXPECT_EQ(town.Text("Missions/First/Bar"), "2 / 3");

  set(R"("FLG":1,"PRG":1)", T::c_collected, R"("PRG":3,)");
  refresh();
  TestClock::Frames(100, 0.05f);
  EXPECT_TRUE(town.IsShown("Missions/New"));
  set("", "", "");
  refresh();
  EXPECT_FALSE(town.IsShown("Missions/New"));
  EXPECT_EQ(town.Text("Missions/First/Bar"), "0 / 3");
}

// The response arrives while the other tab is open.
TEST_F(MissionsUITest, UpdatesOpenScreenOnNewDay) {
  constexpr const char* c_synchronise = "MissionsAPI/RequestSyncDailyMissionGroup";
  const DateTime end = TimeUtility::Server() + TimeSpan::FromSeconds(90);
  std::string group = SixOf(R"("FLG":3,"PRG":2)", T::c_collected);
  const std::string never = "4102444800000.0";
  group.replace(group.find(never), never.size(), std::to_string(end.ToUnixMilliseconds()) + ".0");
  T::Set(game, "", group);
  const TestScreen missions = OpenMissions();
  EXPECT_TRUE(missions.IsShown("Next/Clock"));
  EXPECT_THAT(T::Requests(), testing::IsEmpty());
  VTSServerTimeResponse midnight;
  midnight.UTCNow = end + TimeSpan::FromSeconds(1);
  VTSServerTime::Get().HandleResponse(&midnight);
  TestClock::Frames(400, 0.1f);
  EXPECT_THAT(T::Requests(), ElementsAre(c_synchronise));

  missions.Press("Tabs/Achievements/Other");
  const auto day = New<DailyMissionGroupData>();
  day->MissionTemplateID = 1;
  day->ResetTime = New<SyncedExpirationDate>(TimeUtility::Server() + TimeSpan::FromDays(1));
  const auto answer = New<DailyMissionGroupSyncResponse>();
  answer->DailyMissionData = {day};
  T::Answer(c_synchronise, Value(answer));
  TestClock::Frames(5);
  missions.Press("Tabs/Daily/Other");
  TestClock::Frames(5);
  EXPECT_FALSE(missions.IsShown("Next/Clock"));
  EXPECT_TRUE(missions.IsShown("PvP"));
  EXPECT_EQ(missions.Text("PvP/Progress"), "0 / 3");
}

// Crystals of all five kinds fall on Sundays, of two kinds on the other days.
TEST_F(MissionsUITest, ShowsCrystalsOfNewDay) {
  const TestScreen panel = game.Open("DailyArtifacts");
  const auto countShown = [&] {
    int32_t count = 0;
    for (int32_t slot = 1; slot <= 5; ++slot) {
      const SceneObject* crystal = panel.Find("Slot" + std::to_string(slot) + "/Artifact");
      count += crystal->Shown() && crystal->LocalScale().x > 0.9f ? 1 : 0;
    }
    return count;
  };
  TestClock::Frames(40, 0.1f);
  EXPECT_EQ(countShown(), 2);
  const DateTime today = TimeUtility::Server().Date();
  VTSServerTimeResponse sunday;
  sunday.UTCNow = today + TimeSpan::FromDays(7 - static_cast<int32_t>(today.DayOfWeek())) + TimeSpan::FromSeconds(1);
  VTSServerTime::Get().HandleResponse(&sunday);
  TestClock::Frames(40, 0.1f);
  EXPECT_EQ(countShown(), 5);
}

std::vector<int32_t> ShownAchievements(const TestScreen& a_missions) {
  std::vector<int32_t> ids;
  for (const AchievementEntry* entry : a_missions.Top()->GetAllInChildren<AchievementEntry>()) {
    ids.push_back(entry->index());
  }
  return ids;
}

TEST_F(MissionsUITest, CollectsAchievementsOneAfterTheOther) {
  const auto chain = [](int a_id, const char* a_state) {
    return T::Group(a_id, "", {T::Mission(a_id * 10 + 1, a_state)});
  };
  T::Set(game,
         chain(13, T::c_done) + "," + chain(14, "") + "," + chain(15, T::c_done) + "," + chain(16, T::c_collected) +
             "," + chain(17, ""),
         T::Group(1, "", {T::Mission(1007, "")}));
  const TestScreen missions = OpenMissions(false);
  EXPECT_THAT(ShownAchievements(missions), ElementsAre(15, 13, 14, 17, 16));
  EXPECT_TRUE(AchievementsPanel::HasActions());

  const auto entries = missions.Top()->GetAllInChildren<AchievementEntry>();
  const auto isMarked = [&](size_t a_index) { return TestScreen(entries[a_index]).IsShown("Right/Collected"); };
  EXPECT_FALSE(isMarked(0));
  EXPECT_TRUE(isMarked(4));
  auto* panel = missions.Get<AchievementsPanel>();
  for (int i = 0; i < 3; ++i) panel->OnRecordButtonClicked(entries[1]);
  panel->OnRecordButtonClicked(entries[0]);
  TestClock::Frames(5);
  ASSERT_EQ(T::Sent<CollectSubMissionAction>().size(), 1u);
  EXPECT_EQ(T::Sent<CollectSubMissionAction>()[0]->m_missionTemplateID, 131);
  T::AnswerMission(0, Gold(10));
  TestClock::Frames(5);
  ASSERT_EQ(T::Sent<CollectSubMissionAction>().size(), 2u);
  EXPECT_EQ(T::Sent<CollectSubMissionAction>()[1]->m_missionTemplateID, 151);
  T::AnswerMission(1, Gold(10));
  game.Settle();
  EXPECT_TRUE(missions.IsOpen());
  EXPECT_FALSE(AchievementsPanel::HasActions());
}

// The player has tapped the second achievement before the response for the first one.
TEST_F(MissionsUITest, KeepsCrateOpenWhileOtherAchievementWaits) {
  T::Set(game, T::Group(13, "", {T::Mission(133, T::c_done)}) + "," + T::Group(15, "", {T::Mission(151, T::c_done)}),
         T::Group(1, "", {}));
  const TestScreen missions = OpenMissions(false);
  const auto entries = missions.Top()->GetAllInChildren<AchievementEntry>();
  for (const int32_t id : {13, 15}) {
    TestScreen(*std::ranges::find(entries, id, &AchievementEntry::index)).Press("Right/Collect");
  }
  T::AnswerMission(0, GoldAndGems());
  TestClock::Frames(20, 0.05f);
  EXPECT_EQ(T::Sent<CollectSubMissionAction>().size(), 1u);
  EXPECT_TRUE(SafeOpenUI::IsOpen());
  SafeOpenUI::CloseSafeOpen();
  TestClock::Frames(5);
  EXPECT_EQ(T::Sent<CollectSubMissionAction>().size(), 2u);
}

TEST_F(MissionsUITest, ShowsCrateWithTokensOfOneFighter) {
  T::Set(game, T::Group(13, "", {T::Mission(133, T::c_done)}), T::Group(1, "", {}));
  const TestScreen missions = OpenMissions(false);
  missions.Press("Right/Collect");
  T::AnswerMission(0, T::Rewards({New<CitizenTokenReward>(1, 5)}));
  TestClock::Frames(5);
  EXPECT_TRUE(SafeOpenUI::IsOpen());
}

TEST_F(MissionsUITest, ShowsNextAchievementOfChain) {
  T::Set(game, T::Group(13, "", {T::Mission(131, T::c_done), T::Mission(132, "")}), T::Group(1, "", {}));
  const TestScreen missions = OpenMissions(false);
  EXPECT_EQ(missions.Text("Words/Text"), "Win a fight.");
  missions.Press("Right/Collect");
  T::AnswerMission(0, Gold(10));
  game.Settle();
  EXPECT_EQ(missions.Text("Words/Text"), "Win 10 fights.");
  EXPECT_EQ(missions.Text("Right/Progress"), "0 / 10");
}

// Switches tabs while the request is pending and during the sliding animation.
TEST_F(MissionsUITest, AdvancesAchievementWhileTabIsHidden) {
  T::Set(game, T::Group(13, "", {T::Mission(131, T::c_done), T::Mission(132, T::c_done), T::Mission(133, "")}),
         T::Group(1, "", {}));
  const TestScreen missions = OpenMissions(false);
  missions.Press("Right/Collect");
  missions.Press("Tabs/Daily/Other");
  T::AnswerMission(0, Gold(10));
  game.Settle();
  missions.Press("Tabs/Achievements/Other");
  game.Settle();
  EXPECT_EQ(missions.Text("Words/Text"), "Win 10 fights.");
  missions.Press("Right/Collect");
  T::AnswerMission(1, Gold(10));
  missions.Press("Tabs/Daily/Other");
  missions.Press("Tabs/Achievements/Other");
  game.Settle();
  EXPECT_EQ(missions.Text("Words/Text"), "Win 50 fights.");
}

TEST_F(MissionsUITest, ListsAchievementsOfReloadedPlayer) {
  const auto load = [this](const char* a_first) {
    T::Set(game, T::Group(13, "", {T::Mission(131, a_first), T::Mission(132, "")}), T::Group(1, "", {}));
  };
  load(T::c_done);
  const TestScreen missions = OpenMissions(false);
  missions.Press("Right/Collect");
  load(T::c_done);  // the response is lost
  game.Settle();
  EXPECT_THAT(ShownAchievements(missions), ElementsAre(13));
  missions.Press("Right/Collect");
  T::AnswerMission(1, Gold(10));
  game.Settle();
  EXPECT_EQ(missions.Text("Words/Text"), "Win 10 fights.");
  EXPECT_FALSE(AchievementsPanel::HasActions());
}

}  // namespace
}  // namespace qorv
