// Tests events with a leaderboard: the leaderboard, the rewards of its tiers, and the end of the event.
#include <gtest/gtest.h>

#include "driver/screens/ScreenEvents.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "net/QVServiceClient.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/QorvEventComponentInstance.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/WorldEventClient.h"
#include "tests/simulation/combat/TestServer.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/EventLeaderboardPopupRewardUI.h"
#include "ui/events/LiveEvents.h"
#include "ui/events/SegmentedLeaderboardEventDetailsPanel.h"
#include "ui/events/SegmentedLeaderboardParticipantEntry.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/safes/SafeDetailsUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

constexpr int32_t c_rankedRaid = 3;  // its tiers end at the ranks 1, 3 and 10
constexpr const char* c_collect = "QorvEventsAPI/RequestCollectLeaderboardReward";

struct EventLeaderboardTest : testing::Test {
  TestGame game{"Trained"};
  Ref<QorvEventInstance> raid;

  // a_place: the player's rank; 0 for none
  void Begin(float a_hours, int32_t a_names, int32_t a_place) {
    raid = ScreenEvents::Start(game.Player(), c_rankedRaid, a_hours);
    ScreenEvents::FillLeaderboard(*raid, a_names, a_place);
  }
  TestScreen Open() {
    const TestScreen screen = game.Open("ActiveEventsUI");
    game.Settle();
    screen.Press("Raid");
    game.Settle();
    return TestScreen(screen.Get<SegmentedLeaderboardEventDetailsPanel>());
  }
  static std::string Tiers(const TestScreen& a_panel) {
    std::string shown;
    for (const std::string tier : {"Tier1", "Tier2", "Tier3"}) {
      if (a_panel.IsShown(tier)) shown += (shown.empty() ? "" : ", ") + a_panel.Text(tier + "/Place");
    }
    return shown;
  }
  static size_t Rows(const TestScreen& a_screen) {
    return a_screen.Top()->GetAllInChildren<SegmentedLeaderboardParticipantEntry>().size();
  }
  // Returns a response with 60 of each resource.
  static std::string Won(std::initializer_list<Enums::RTYPE> a_resources) {
    const auto rewards = New<LootTableRewards>();
    for (const Enums::RTYPE resource : a_resources) rewards->Rewards.push_back(New<ResourceReward>(resource, 60));
    const auto reply = New<CollectProgressBarRewardResponse>();
    reply->m_rewards = {rewards};
    reply->m_rewardIDs = {22};
    return QVServiceClient::ToJson(Value(reply));
  }
};

TEST_F(EventLeaderboardTest, ShowsLeaderboardAndTierRewards) {
  Begin(5, 6, 2);
  const TestScreen panel = Open();
  EXPECT_EQ(Rows(panel), 5U);
  EXPECT_EQ(Tiers(panel), "1st, 2–3rd, 4–10th");
  EXPECT_FALSE(panel.IsShown("Result"));
  panel.Press("Tier2/Place");
  game.Settle();
  EXPECT_NE(game.Canvas().Owner().GetInChildren<SafeDetailsUI>(), nullptr);

  // A new leaderboard replaces the old rows.
  ScreenEvents::FillLeaderboard(*raid, 4, 3);
  panel.Get<SegmentedLeaderboardEventDetailsPanel>()->RefreshView();
  game.Settle();
  EXPECT_EQ(Rows(panel), 3U);
}

TEST_F(EventLeaderboardTest, ScrollsToOwnRowOnce) {
  const auto top = [](const TestScreen& a_panel) { return a_panel.Get<ScrollView>()->Position().y; };
  Begin(5, 20, 3);
  EXPECT_EQ(top(Open()), 1);
  TestGame::PressBack();
  TestGame::PressBack();
  game.Settle();

  ScreenEvents::FillLeaderboard(*raid, 20, 15);
  const TestScreen panel = Open();
  EXPECT_LT(top(panel), 0.5f);
  panel.Get<ScrollView>()->SetPosition({0, 1});
  panel.Get<SegmentedLeaderboardEventDetailsPanel>()->RefreshView();
  game.Settle();
  EXPECT_EQ(top(panel), 1);
}

TEST_F(EventLeaderboardTest, CollectsRewardOfOwnTier) {
  Begin(-1, 6, 5);
  const TestScreen panel = Open();
  EXPECT_EQ(Rows(panel), 5U);
  EXPECT_EQ(Tiers(panel), "4–10th");
  EXPECT_EQ(panel.Find("Tier3")->Rect()->Height(), 160);
  EXPECT_EQ(panel.Text("Result"), "Your place: 5");
  EXPECT_FALSE(panel.IsShown("NoReward"));

  // The rank still counts if a later leaderboard does not contain the player.
  ScreenEvents::FillLeaderboard(*raid, 9, 0);
  panel.Get<SegmentedLeaderboardEventDetailsPanel>()->RefreshView();
  game.Settle();
  EXPECT_EQ(panel.Text("Result"), "Your place: 5");

  panel.Press("Collect");
  panel.Press("Collect");  // ignored while the request is pending
  EXPECT_EQ(TestServer::Count(c_collect), 1U);
  TestServer::Answer(c_collect, Won({Enums::RTYPE::GOLD, Enums::RTYPE::DUST}));
  game.Settle();
  EXPECT_TRUE(SafeOpenUI::IsOpen());
  EXPECT_FALSE(panel.IsShown("Collect"));
}

TEST_F(EventLeaderboardTest, ListStopsAnnouncingCollectedReward) {
  constexpr int32_t c_points = 301;
  Begin(-1, 6, 5);
  LiveEvents::LeaderboardOf(*raid)->m_progressBarInstance = New<RewardProgressBarInstance>(c_points, 5);
  const TestScreen panel = Open();
  const SceneObject* sign = TestScreen(game.Canvas().Owner().GetInChildren<ActiveEventsUI>()).Find("Raid/Rewards");
  EXPECT_TRUE(sign->Active());
  panel.Press("Collect");
  TestServer::Answer(c_collect, Won({Enums::RTYPE::GOLD, Enums::RTYPE::DUST}));
  TestClock::Frames(20, 0.1f);
  EXPECT_FALSE(sign->Active());
}

TEST_F(EventLeaderboardTest, ShowsRewardAfterScreenIsClosed) {
  Begin(-1, 6, 5);
  const TestScreen panel = Open();
  panel.Press("Collect");
  for (int i = 0; i < 2; ++i) {
    TestGame::PressBack();
    game.Settle();
  }
  ASSERT_FALSE(panel.Top());
  TestServer::Answer(c_collect, Won({Enums::RTYPE::GOLD, Enums::RTYPE::DUST}));
  game.Settle();
  EXPECT_TRUE(SafeOpenUI::IsOpen());
}

TEST_F(EventLeaderboardTest, NoRewardBelowLastTier) {
  Begin(-1, 12, 11);
  const TestScreen panel = Open();
  EXPECT_EQ(Tiers(panel), "");
  EXPECT_TRUE(panel.IsShown("NoReward"));
  EXPECT_FALSE(panel.IsShown("Collect"));
}

TEST_F(EventLeaderboardTest, AnnouncesRewardOnlyForRanksWithReward) {
  constexpr int32_t c_points = 301;
  Begin(-1, 12, 10);
  LiveEvents::LeaderboardOf(*raid)->m_progressBarInstance = New<RewardProgressBarInstance>(c_points, 5);
  EXPECT_TRUE(ActiveEventsUI::EventHasUnclaimedRewards(*raid));
  ScreenEvents::FillLeaderboard(*raid, 12, 11);
  EXPECT_FALSE(ActiveEventsUI::EventHasUnclaimedRewards(*raid));
}

TEST_F(EventLeaderboardTest, ShowsMessageUntilLeaderboardArrives) {
  Begin(5, 6, 5);
  WorldEventClient::Get().UpdateLeaderboards({});
  const TestScreen panel = Open();
  EXPECT_TRUE(panel.IsShown("Later"));
  EXPECT_EQ(Tiers(panel), "");

  // The leaderboard arrives while the panel is open, and stays if the next response contains none.
  ScreenEvents::FillLeaderboard(*raid, 6, 5);
  game.Settle();
  WorldEventClient::Get().UpdateLeaderboards({});
  game.Settle();
  EXPECT_FALSE(panel.IsShown("Later"));
  EXPECT_EQ(Rows(panel), 5U);
}

// --- EventLeaderboardPopupRewardUI ---

struct EventResultTest : EventLeaderboardTest {
  TestScreen hud = game.Open("TownHUDUI");
  TestScreen popup{static_cast<SceneObject*>(nullptr)};

  void CheckTown() {
    hud.Get<TownHUDUI>()->CheckForLeaderboardEventEnd();
    game.Settle();
    popup = TestScreen(game.Canvas().Owner().GetInChildren<EventLeaderboardPopupRewardUI>());
  }
};

TEST_F(EventResultTest, TownShowsResultOnce) {
  Begin(5, 8, 5);
  CheckTown();
  EXPECT_FALSE(popup.IsOpen());

  Begin(-1, 8, 5);
  CheckTown();
  ASSERT_TRUE(popup.IsOpen());
  EXPECT_EQ(popup.Text("Title"), "The long raid");
  EXPECT_EQ(Rows(popup), 4U);  // the top three and the player's own row
  EXPECT_EQ(popup.Text("Mine/Place"), "5");
  EXPECT_TRUE(popup.IsShown("Reward/Safe"));
  popup.Press("Collect");
  TestServer::Answer(c_collect, Won({Enums::RTYPE::GOLD, Enums::RTYPE::DUST}));
  game.Settle();
  EXPECT_TRUE(SafeOpenUI::IsOpen());
  EXPECT_FALSE(popup.IsOpen());

  CheckTown();
  EXPECT_FALSE(popup.IsOpen());
}

TEST_F(EventResultTest, ShowsOwnRowInAdditionToTopRanks) {
  Begin(-1, 8, 2);
  CheckTown();
  EXPECT_EQ(Rows(popup), 4U);
}

}  // namespace
}  // namespace qorv
