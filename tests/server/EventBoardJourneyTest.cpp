// The leaderboard of a live event, from a won fight to the reward for the player's rank.
#include <ranges>

#include "foundation/files/Files.h"
#include "net/TimeUtility.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginIDs.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/ports/LeaderboardPort.h"
#include "simulation/world/events/QorvEventComponentTemplate.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/WorldEventClient.h"
#include "tests/server/EventJourney.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/EventLeaderboardPopupRewardUI.h"
#include "ui/events/SegmentedLeaderboardParticipantEntry.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

struct EventBoardJourneyTest : EventJourney {
  EventBoardJourneyTest() { StartEvents({"Raid", "Squatters"}); }
  // Leaving the event's map reopens the events screen.
  static void WinFight() {
    Game().Combat->AttackEventPOI(Events().m_activeMapContainer.m_componentInstances[0], 101, false);
    Win();
    TestGameServer::Pass(4);
  }

  static const QorvEventLeaderboardComponentInstance& Raid() {
    return *Events().m_activeLeaderboardContainer.m_componentInstances.at(0);
  }
  // Returns the player's rank, which falls over time because other players score.
  static std::string Place() { return std::to_string(Raid().GetLeaderboard()->LocalUserScore()->rank); }
  void EndEvents() const {
    AdvanceServer(c_hour);
    TestGameServer::Pass(4);
  }
  // Returns the newest letter.
  Json FindLetter(const std::string& a_subject) const {
    const Json letters =
        Json::Parse(server.SendRequest("/mobile/rest/external/MailboxService/getMessagesV2", "cid=" + LoginIDs::CID()));
    const auto newest = letters["result"].Items() | std::views::reverse;
    const auto letter = std::ranges::find(newest, std::optional(a_subject),
                                          [](const Json& a_letter) { return a_letter["subject"].AsText(); });
    return letter == newest.end() ? Json() : *letter;
  }
};

}  // namespace

TEST_F(EventBoardJourneyTest, CollectsRewardForRank) {
  WinFight();
  const TestScreen screen = Seen<ActiveEventsUI>();
  screen.Press("Rows/Raid");
  TestGameServer::Pass(4);
  EXPECT_EQ(screen.Text("Board/Place"), "1");
  EXPECT_EQ(screen.Text("Board/Points"), std::to_string(Raid().Score()));
  EndEvents();
  EXPECT_NE(Place(), "1");
  EXPECT_EQ(screen.Text("Result"), "Your place: " + Place());
  EXPECT_FALSE(Seen<EventLeaderboardPopupRewardUI>().IsOpen());
  PressWithoutRequest(screen, "Collect");
  server.Disturb({.call = "RequestCollectLeaderboardReward", .what = Fault::LoseResponse});
  screen.Press("Collect");
  TestGameServer::Frames([] { return !SafeOpenUI::IsOpen(); });
  EXPECT_TRUE(Raid().m_collectedRewards);
  EXPECT_FALSE(screen.IsShown("Collect"));
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

TEST_F(EventBoardJourneyTest, SendsUncollectedRewardByMail) {
  WinFight();
  Seen<ActiveEventsUI>().Press("Close");
  TestGameServer::Pass(4);
  EndEvents();
  const int32_t place = Raid().GetLeaderboard()->LocalUserScore()->rank;
  const int32_t safe = Raid().Template()->GetBreakpointForRank(place)->m_rewardIDs.at(0);
  server.Forward(2 * c_hour);
  Sync();
  const Json raid = FindLetter("The long raid");
  EXPECT_EQ(raid["action"]["Gift"]["Safe" + std::to_string(safe)].AsInt(), 1);
  EXPECT_TRUE(raid["body"].AsText().value_or("").starts_with("Your place: " + std::to_string(place) + ". "));
  const Json squatters = FindLetter("Squatters");
  EXPECT_EQ(squatters["action"]["Gift"]["QV-QS-BASIC-1"].AsInt(), 60) << "for the first step";
  EXPECT_TRUE(squatters["body"].AsText().value_or("").ends_with("It has your name on it.")) << "no currency was left";
}

// The operator changes the end of running events, cancels them, and then adds them again.
TEST_F(EventBoardJourneyTest, KeepsPointsAndRewardsIfScheduleChanges) {
  WinFight();
  const int32_t points = Raid().Score();
  for (const char* event : {"Raid", "Squatters"}) server.StartEvent(event, 3 * c_hour, c_hour);
  const auto update = [] {
    WorldEventClient::Get().CSRForceRequestUpdate();
    WaitUntilIdle();
  };
  update();
  EXPECT_GT(Raid().m_instanceIdentifier->GMTActiveEndTime->AsDateTime(),
            TimeUtility::Server() + TimeSpan::FromHours(2));
  EXPECT_EQ(Raid().Score(), points);
  EXPECT_EQ(Raid().GetLeaderboard()->LocalUserScore()->value, points);

  ReplaceContent("server/Events.json", R"({"calendar": [], "raiders": []})");
  update();
  EXPECT_TRUE(Events().m_events.empty());
  EXPECT_TRUE(FindLetter("The long raid")["body"].AsText().value_or("").starts_with("Your place: 1. "));
  EXPECT_EQ(FindLetter("Squatters")["action"]["Gift"]["QV-QS-BASIC-1"].AsInt(), 60);

  ReplaceContent("server/Events.json", Files::Read("content/server/Events.json"));
  update();
  EXPECT_EQ(Raid().Score(), 0);
  WorldEventClient::Get().CSRUpdateEventProgress("Raid", 20);
  WaitUntilIdle();
  server.Forward(5 * c_hour);
  Sync();
  const std::string letter = FindLetter("The long raid")["body"].AsText().value_or("");
  EXPECT_FALSE(letter.starts_with("Your place: 1. ")) << letter;
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

// The events screen hides the town's buttons, and closes only when the other town is loaded.
TEST_F(EventBoardJourneyTest, ReturnsHomeAfterVisitFromEvents) {
  OpenEvents();
  WaitUntilIdle();
  QorvUserManager::Get().FindUserByName("Rival", [](const PlatformUsers& a_users) {
    WorldRegionTownNameHUDUI::Get().VisitFriendTownClicked(As<IAuthUser>(a_users.at(0).Holder()), false);
  });
  Wait([] { return Game().CurrentTown == Game().PlayerTown; });
  TestGameServer::Pass(2);
  TestScreen(TownHUDUI::Instance()).Press("Buttons/Home");
  Wait([] { return Game().CurrentTown != Game().PlayerTown; });
  EXPECT_EQ(Game().CurrentTown, Game().PlayerTown);
}

TEST_F(EventBoardJourneyTest, OpensProfileFromRow) {
  WinFight();
  const TestScreen screen = Seen<ActiveEventsUI>();
  screen.Press("Rows/Raid");
  TestGameServer::Pass(4);
  const auto profile = [] { return Seen<PlayerProfileDetailsUI>(); };
  for (const bool isPlayer : {false, true}) {
    const auto rows = screen.Top()->GetAllInChildren<SegmentedLeaderboardParticipantEntry>();
    const auto row = std::ranges::find_if(rows, [isPlayer](const SegmentedLeaderboardParticipantEntry* a_row) {
      return a_row->Owner().Shown() && a_row->score() > 0 && a_row->isPlayer() == isPlayer;
    });
    ASSERT_NE(row, rows.end());
    TestScreen(*row).Press("");
    TestGameServer::Pass(3);
    EXPECT_EQ(profile().Text("Right/Name"), TestScreen(*row).Text("Words/Name"));
    EXPECT_EQ(profile().IsShown("Foot/Add"), !isPlayer);
    if (!isPlayer) {  // this player exists only in the event
      profile().Press("Foot/Add");
      TestGameServer::Pass(3);
      Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
      TestGameServer::Pass(1);
    }
    profile().Press("Window/Close");
    TestGameServer::Pass(1);
  }
}

TEST_F(EventBoardJourneyTest, ShowsResultInTown) {
  WinFight();
  Seen<ActiveEventsUI>().Press("Close");
  TestGameServer::Pass(4);
  EndEvents();
  Wait([] { return !Seen<EventLeaderboardPopupRewardUI>().IsOpen(); });  // checked once per second
  const TestScreen result = Seen<EventLeaderboardPopupRewardUI>();
  ASSERT_TRUE(result.IsOpen());
  EXPECT_EQ(result.Text("Mine/Place"), Place());
  PressWithoutRequest(result, "Collect");
  result.Press("Collect");
  TestGameServer::Frames([] { return !SafeOpenUI::IsOpen(); });
  EXPECT_TRUE(Raid().m_collectedRewards);
  EXPECT_TRUE(Events().FindEventInstance(Raid())->HasSeenEventCompleted());
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

TEST_F(EventBoardJourneyTest, DelaysResultUntilPlayerIsBackInTown) {
  Game().Combat->AttackEventPOI(Events().m_activeMapContainer.m_componentInstances[0], 101, false);
  BeginFight();
  EndEvents();
  EXPECT_TRUE(Game().Combat->InCombat());
  EXPECT_FALSE(Seen<EventLeaderboardPopupRewardUI>().IsOpen());
  Fight();
  TestGameServer::Pass(10);
  TapPixel({568, 40});  // outside of the summary, to close it
  Wait([] { return Game().Combat->CurrentStage != CombatManager::Stage::OutOfCombat; });
  Wait([] { return !Seen<ActiveEventsUI>().IsOpen(); });
  TestGameServer::Pass(10);
  EXPECT_FALSE(Seen<EventLeaderboardPopupRewardUI>().IsOpen());
  Seen<ActiveEventsUI>().Press("Close");
  Wait([] { return !Seen<EventLeaderboardPopupRewardUI>().IsOpen(); });
  TestGameServer::Pass(2);
  Seen<EventLeaderboardPopupRewardUI>().Press("Close");
}

TEST_F(EventBoardJourneyTest, RanksPlayerWithoutFightLastWithoutReward) {
  EndEvents();
  const TestScreen result = Seen<EventLeaderboardPopupRewardUI>();
  EXPECT_EQ(result.Text("Mine/Place"), "11");
  EXPECT_FALSE(result.IsShown("Collect"));
  result.Press("Close");
  TestGameServer::Pass(1);
  // The town's level is too low for the events button.
  const TestScreen events(UIManager::Get().OpenUI<ActiveEventsUI>(GameSettings::Screens().EventsUITID()));
  TestGameServer::Pass(3);
  events.Press("Rows/Raid");
  TestGameServer::Pass(3);
  EXPECT_EQ(events.Text("Result"), "Your place: 11");
  EXPECT_TRUE(events.IsShown("NoReward"));
  EXPECT_FALSE(events.IsShown("Collect"));
}

}  // namespace qorv
