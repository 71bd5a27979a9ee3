#include "ui/events/ActiveEventsUI.h"

#include <gmock/gmock.h>

#include "driver/screens/ScreenChecks.h"
#include "driver/screens/ScreenEvents.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "net/TimeUtility.h"
#include "net/VTSServerTime.h"
#include "simulation/economy/rewards/MissionProgressResults.h"
#include "simulation/economy/rules/GameStateRequirements.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "simulation/world/events/QorvEventManager.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "tests/support/TestScreens.h"
#include "tests/ui/guild/TestGuildScreens.h"
#include "ui/events/EventDescriptionPanel.h"
#include "ui/events/EventMarketItemEntry.h"
#include "ui/events/ThermometerEventDetailsPanel.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {
namespace {

// Template ids of events in the content.
constexpr int32_t c_harvest = 1, c_purse = 2, c_raid = 3, c_squatters = 4, c_loosening = 6, c_announced = 15;

struct ActiveEventsUITest : testing::Test {
  // Returns the names of the rows, from top to bottom.
  static std::vector<std::string> Rows(const TestScreen& a_screen) {
    std::vector<std::string> names;
    const SceneObject* list = a_screen.Find("Rows/Content");
    for (int i = 0; i < list->ChildCount(); ++i) names.push_back(list->Child(i)->Name());
    return names;
  }

  TestScreen Open() {
    const TestScreen screen = game.Open("ActiveEventsUI");
    game.Settle();
    return screen;
  }
  Ref<QorvEventInstance> Start(int32_t a_event, float a_hours) {
    return ScreenEvents::Start(game.Player(), a_event, a_hours);
  }

  // Advances the server time, and then runs frames for about a second.
  static void PassHours(double a_hours) {
    VTSServerTimeResponse response;
    response.UTCNow = TimeUtility::Server() + TimeSpan::FromHours(a_hours);
    VTSServerTime::Get().HandleResponse(&response);
    TestClock::Frames(9);
  }

  TestGame game{"Trained"};
};

using Names = std::vector<std::string>;

TEST_F(ActiveEventsUITest, SortsEventsByState) {
  Start(c_squatters, -1);
  ScreenEvents::FillBars(game.Player(), 0.5f);
  Start(c_announced, 1);
  Start(c_harvest, 5);
  Start(c_loosening, -2);
  Start(c_purse, 2);
  const TestScreen screen = Open();
  EXPECT_EQ(Rows(screen), (Names{"Squatters", "Purse", "Harvest", "Loosening", "Meltdown, announced"}));
  EXPECT_TRUE(screen.IsShown("Squatters/Waits"));
  EXPECT_FALSE(screen.IsShown("Loosening/Waits"));
  EXPECT_EQ(screen.Text("Purse/Clock/Time"), "2h");
}

TEST_F(ActiveEventsUITest, RemovesEventAfterGracePeriod) {
  Start(c_harvest, 5);
  Start(c_purse, 1);
  const TestScreen screen = Open();
  EXPECT_FALSE(screen.IsShown("Purse/Waits"));
  ScreenEvents::FillBars(game.Player(), 0.5f);
  screen.Press("Purse");
  game.Settle();
  EXPECT_TRUE(screen.IsShown("Purse/Waits"));
  EXPECT_FALSE(screen.IsShown("Purse/Rewards"));
  EXPECT_FALSE(screen.IsShown("Panel/Over"));
  PassHours(1.1);
  EXPECT_TRUE(screen.IsShown("Purse/Rewards"));
  EXPECT_TRUE(screen.IsShown("Panel/Over"));
  EXPECT_EQ(screen.Text("Panel/Clock/Time"), "23h 54m");

  PassHours(24);
  game.Settle();
  EXPECT_FALSE(screen.IsShown("Close/Back"));  // the details are closed
  EXPECT_EQ(Rows(screen), Names{"Harvest"});
}

TEST_F(ActiveEventsUITest, FollowsChangesByServer) {
  Start(c_harvest, 5);
  Start(c_purse, 5);
  Start(c_squatters, 5);
  const TestScreen screen = Open();
  screen.Press("Purse");
  game.Settle();
  std::erase_if(game.Player().QorvEventData->m_events,
                [](const Ref<QorvEventInstance>& a_event) { return a_event->m_templateId != c_squatters; });
  Start(c_harvest, 2);
  QorvEventData::OnSynced.Raise();
  game.Settle();
  EXPECT_FALSE(screen.IsShown("Close/Back"));  // the details are closed
  EXPECT_EQ(Rows(screen), (Names{"Harvest", "Squatters"}));
  EXPECT_EQ(screen.Text("Harvest/Clock/Time"), "2h");
  screen.Press("Harvest/Shop");
  game.Settle();
  EXPECT_TRUE(screen.Find("Shop/Strip")->GetInChildren<EventMarketItemEntry>());
}

struct GuildMemberEventsTest : TestGuildScreens {};

TEST_F(GuildMemberEventsTest, ListsNewEventAboveGuildSafe) {
  SetGuild(Guild("Oaks", 1), {Member("me", 0, 1, 1000)});
  ScreenEvents::Start(game.Player(), c_harvest, 5);
  const TestScreen screen = game.Open("ActiveEventsUI");
  game.Settle();
  ScreenEvents::Start(game.Player(), c_purse, 6);
  QorvEventData::OnSynced.Raise();
  game.Settle();
  EXPECT_EQ(ActiveEventsUITest::Rows(screen), (Names{"Harvest", "Purse", "GuildSafeEventEntry(Clone)"}));
}

TEST_F(ActiveEventsUITest, HidesCurrencyWhileStoreIsOpen) {
  Start(c_harvest, 5);
  const TestScreen screen = Open();
  ASSERT_TRUE(screen.IsShown("Currency"));
  screen.Press("Harvest");
  game.Settle();
  QorvShopUI::OnStoreOpen.Raise();
  game.Settle();
  EXPECT_FALSE(screen.IsShown("Currency"));
  Start(c_purse, 5);
  QorvEventData::OnSynced.Raise();
  game.Settle();
  EXPECT_FALSE(screen.IsShown("Currency"));
  QorvShopUI::OnStoreClose.Raise();
  game.Settle();
  EXPECT_TRUE(screen.IsShown("Currency"));
}

// The content of this client may be older than the server's.
TEST_F(ActiveEventsUITest, KeepsRowsDespiteUnknownEvent) {
  const Ref<QorvEventInstance> harvest = Start(c_harvest, 5);
  const auto unknown = New<QorvEventInstance>();
  unknown->m_templateId = 999;
  unknown->GMTActiveEndTime = harvest->GMTActiveEndTime;
  unknown->GMTGracePeriodEndTime = harvest->GMTGracePeriodEndTime;
  game.Player().QorvEventData->m_events.push_back(unknown);
  const TestScreen screen = Open();
  const Ref<SceneObject> row = screen.Find("Harvest");
  QorvEventData::OnSynced.Raise();
  game.Settle();
  EXPECT_TRUE(row) << "the list was created again, and scrolled to its start";
}

TEST_F(ActiveEventsUITest, HidesBestRewardAfterEvent) {
  Start(c_harvest, 1);
  ScreenEvents::FillBars(game.Player(), 0.5f);
  const TestScreen screen = Open();
  EXPECT_TRUE(screen.IsShown("Harvest/Reward"));
  PassHours(1.1);
  EXPECT_TRUE(screen.IsShown("Harvest/Rewards"));
  EXPECT_FALSE(screen.IsShown("Harvest/Reward"));
}

TEST_F(ActiveEventsUITest, FitsTextsOfOtherLanguages) {
  Display::SetSize(800, 1280);
  Start(c_harvest, 42);
  const TestScreen screen = Open();
  LengthenTexts(*screen.Find("Harvest"));
  LengthenTexts(*screen.Find("Harvest/About"));  // four lines
  screen.Find("Harvest/Clock/Time")->Get<Label>()->SetText("1 Tag 18 Std");
  TestClock::Frames(2);
  EXPECT_THAT(FindLayoutFaults(*screen.Find("Harvest")), testing::IsEmpty());
}

TEST_F(ActiveEventsUITest, OffersBoosterWhileItHasAnEffect) {
  Start(c_squatters, 100);
  ScreenEvents::FillBars(game.Player(), 1);
  const TestScreen screen = Open();
  EXPECT_TRUE(screen.IsShown("Squatters/Booster")) << "opens places of the map early";
  PassHours(50);
  EXPECT_FALSE(screen.IsShown("Squatters/Booster"));
  ScreenEvents::FillBars(game.Player(), 0.5f);
  TestClock::Frames(9);
  EXPECT_TRUE(screen.IsShown("Squatters/Booster"));
}

TEST_F(ActiveEventsUITest, OffersBoosterForCurrencyOfMarket) {
  QorvEventManager::FindEvent(c_harvest)->m_boosterID = QorvEventManager::FindEvent(c_squatters)->m_boosterID;
  Start(c_harvest, 5);
  ScreenEvents::FillBars(game.Player(), 1);
  EXPECT_TRUE(Open().IsShown("Harvest/Booster"));
}

TEST_F(ActiveEventsUITest, RemindsOfBalanceAfterEvent) {
  Start(c_harvest, -1);
  auto& market = *game.Player().QorvEventData->m_activeMarketContainer.m_componentInstances.at(0);
  market.CurrencyBalance = 10;
  const TestScreen screen = Open();
  EXPECT_EQ(screen.Text("Harvest/Over"), "It is over. Spend what you have left!");
  market.CurrencyBalance = 9;  // buys nothing
  TestClock::Frames(9);
  EXPECT_EQ(screen.Text("Harvest/Over"), "It is over. It leaves the list in:");
}

TEST_F(ActiveEventsUITest, MentionsRewardsOnlyWhileSomeAreLeft) {
  Start(c_loosening, -1);
  Start(c_purse, -1);
  ScreenEvents::FillBars(game.Player(), 0.5f);
  const TestScreen screen = Open();
  screen.Press("Loosening");
  game.Settle();
  EXPECT_EQ(screen.Text("Panel/Over"), "It is over. It leaves the list in:");
  screen.Press("Close/Back");
  game.Settle();
  screen.Press("Purse");
  game.Settle();
  EXPECT_EQ(screen.Text("Panel/Over"), "It is over. Time left for your rewards:");
  ScreenEvents::FillBars(game.Player(), 0);
  TestClock::Frames(9);
  EXPECT_EQ(screen.Text("Panel/Over"), "It is over. It leaves the list in:");
}

TEST_F(ActiveEventsUITest, ClosesOneLayerAtATime) {
  Start(c_raid, 5);
  std::vector<bool> heard;
  const EventToken hearing = ActiveEventsUI::OnOpen.Add(nullptr, [&](bool a_isOpen) { heard.push_back(a_isOpen); });
  const TestScreen screen = Open();
  screen.Press("Raid");
  game.Settle();
  TestGame::PressBack();
  game.Settle();
  EXPECT_FALSE(screen.IsShown("Close/Back"));
  screen.Press("Close");
  game.Settle();
  EXPECT_FALSE(screen.Top());
  EXPECT_EQ(heard, (std::vector{true, false}));
  ActiveEventsUI::OnOpen.Remove(hearing);
}

TEST_F(ActiveEventsUITest, HidesWhileShopIsOpen) {
  Start(c_harvest, -1);
  ScreenEvents::FillBars(game.Player(), 0.5f);
  const TestScreen screen = Open();
  screen.Press("Harvest");
  game.Settle();
  QorvShopUI::OnStoreOpen.Raise();
  game.Settle();
  EXPECT_FALSE(screen.IsShown("Window"));
  QorvShopUI::OnStoreClose.Raise();
  game.Settle();
  EXPECT_TRUE(screen.IsShown("Harvest/Rewards"));
  EXPECT_FALSE(screen.IsShown("Close/Back"));
}

TEST_F(ActiveEventsUITest, OpensDetailsOfEvent) {
  Start(c_harvest, 5);
  Start(c_raid, 5);
  const TestScreen screen = game.Open("ActiveEventsUI");
  screen.Get<ActiveEventsUI>()->OpenToEvent(c_raid);
  game.Settle();
  TestClock::Frames(10);
  EXPECT_EQ(screen.Text("Panel/Title"), "The long raid");
}

TEST_F(ActiveEventsUITest, PrefersRunWithUncollectedRewards) {
  const Ref<QorvEventInstance> over = Start(c_harvest, -1);
  ScreenEvents::FillBars(game.Player(), 0.5f);
  Start(c_harvest, 5);
  const TestScreen screen = game.Open("ActiveEventsUI");
  screen.Get<ActiveEventsUI>()->OpenToEvent(c_harvest);
  game.Settle();
  TestClock::Frames(10);
  EXPECT_EQ(screen.Top()->GetInChildren<ThermometerEventDetailsPanel>()->EventInstance(), over.Get());
}

TEST_F(ActiveEventsUITest, KeepsListForAnnouncedEvent) {
  Start(c_announced, 5);
  const TestScreen screen = game.Open("ActiveEventsUI");
  screen.Get<ActiveEventsUI>()->OpenToEvent(c_announced);
  game.Settle();
  TestClock::Frames(10);
  EXPECT_TRUE(screen.IsShown("Meltdown, announced"));
  EXPECT_FALSE(screen.IsShown("Close/Back"));
}

TEST_F(ActiveEventsUITest, ShowsBoosterGainOfActivity) {
  const TestScreen row = game.Open("EventDescriptionPanel");
  auto* panel = row.Get<EventDescriptionPanel>();
  RewardProgressBarTemplate::Activity activity;
  activity.m_debugName = "Win";
  activity.m_goal = 50;
  activity.m_progressAmt = -1;
  activity.m_resetInterval = RewardProgressBarTemplate::ActivityResetInterval::Daily;
  activity.m_results = New<ServerShared::ResultList>();
  const auto result = New<ResIncrementProgressByEnergySpent>();
  result->m_ResultRequirements->AddRequirement(New<ReqRewardActivityCompleteLimit>(3));
  activity.m_results->AddResult(result);

  panel->UpdateView(activity, nullptr, FixedValue(1.01f));  // 50.5 points are shown as 50
  EXPECT_EQ(row.Text("Reward"), "+50");
  EXPECT_EQ(row.Text("Limit"), "3 times a day");
  panel->UpdateView(activity, nullptr, FixedValue(1.5f));
  EXPECT_EQ(row.Text("Reward"), "+50 +25");
}

TEST_F(ActiveEventsUITest, MarksCompletedActivity) {
  constexpr int32_t c_feast = 101;
  const auto bar = New<RewardProgressBarInstance>(c_feast, 0);
  // Can be completed only once.
  const RewardProgressBarTemplate::Activity& missions = *bar->Template()->m_activities.back();
  const TestScreen row = game.Open("EventDescriptionPanel");
  row.Get<EventDescriptionPanel>()->UpdateView(missions, bar.Get(), FixedValue::ONE);
  EXPECT_FALSE(row.IsShown("Done"));
  RewardProgressBarInstance::ActivityChanges done = {{missions.GetID(), missions.m_goal}};
  bar->ApplyActivityChanges(done, nullptr, 1);
  row.Get<EventDescriptionPanel>()->UpdateView(missions, bar.Get(), FixedValue::ONE);
  EXPECT_TRUE(row.IsShown("Done"));
}

}  // namespace
}  // namespace qorv
