// Tests the queue of progress banners on the home screen.
#include "ui/events/ProgressNotificationManager.h"

#include "client/start/QorvSimClient.h"
#include "driver/screens/ScreenEvents.h"
#include "net/TimeUtility.h"
#include "services/login/LoginManager.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "simulation/world/events/WorldEventClient.h"
#include "storage/LocalData.h"
#include "tests/simulation/combat/TestServer.h"
#include "tests/ui/flow/TestFlow.h"
#include "tests/ui/hud/TestHomeScreen.h"
#include "ui/base/MainUICanvas.h"
#include "ui/events/ProgressBanners.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {
namespace {

class ProgressNotificationManagerTest : public TestHomeScreen {
 protected:
  ProgressNotificationManagerTest() {
    TestFlow::Set(*notices, "m_achievementNotifTID", 7020010);
    TestFlow::Set(*notices, "m_eventStartingNotifTID", 7020011);
    TestFlow::Set(*notices, "m_donationNotifTID", 7020012);
    TestFlow::Set(*notices, "m_guildSafeNotifTID", 7020013);
    TestFlow::Set(*notices, "m_eventNotifTID", 7020014);
    TestFlow::Set(*notices, "m_eventLeaderboardNotifTID", 7020015);
  }
  ~ProgressNotificationManagerTest() override { DestroyNow(&notices->Owner()); }

  std::string Shown() const {
    const auto* banner = game.Canvas().Owner().GetInChildren<ProgressNotificationUI>(true);
    return banner ? banner->Type().Name() : "";
  }
  // Returns the number of banners that appear within the next 30 seconds.
  int CountBanners() const {
    int count = 0;
    std::string before;
    for (int frame = 0; frame < 600; ++frame) {
      TestClock::Frames(1, 0.05f);
      const std::string shown = Shown();
      if (!shown.empty() && before.empty()) ++count;
      before = shown;
    }
    return count;
  }
  Ref<AchievementData> Achieved() { return New<AchievementData>(nullptr, true, New<MissionInstance>(1), 0); }

  Ref<ProgressNotificationManager> notices{SceneObject::New("Notices")->Add<ProgressNotificationManager>()};
};

TEST_F(ProgressNotificationManagerTest, ShowsMostUrgentBannerFirst) {
  notices->QueueCompletedAchievements({Achieved()});
  notices->QueueDonationNotification(nullptr, DateTime(), true);
  notices->AddGuildStars(3);
  notices->AddGuildStars(4);
  notices->QueueGuildSafeNotification();
  EXPECT_FALSE(notices->HasGuildStarsQueued());

  std::vector<std::string> seen;
  for (int frame = 0; frame < 400; ++frame) {
    TestClock::Frames(1, 0.05f);
    if (const std::string shown = Shown(); seen.empty() || seen.back() != shown) seen.push_back(shown);
  }
  const std::vector<std::string> wanted{"", "ProgressNotificationGuildSafeUI",   "", "ProgressNotificationDonationUI",
                                        "", "ProgressNotificationAchievementUI", ""};
  EXPECT_EQ(seen, wanted);
}

// Closing a screen queues all completed missions again, while their banners are still waiting.
TEST_F(ProgressNotificationManagerTest, ShowsRepeatedlyQueuedMissionOnce) {
  for (int times = 0; times < 3; ++times) {
    notices->QueueCompletedAchievements({New<AchievementData>(nullptr, true, New<MissionInstance>(1008), 0)});
  }
  EXPECT_EQ(CountBanners(), 1);
}

TEST_F(ProgressNotificationManagerTest, BattleHidesBannerAndKeepsQueue) {
  notices->QueueCompletedAchievements({Achieved()});
  notices->QueueDonationNotification(nullptr, DateTime(), true);
  TestClock::Frames(8);
  EXPECT_EQ(Shown(), "ProgressNotificationDonationUI");
  bar().HideForCombat(true);
  TestClock::Frames(30);
  EXPECT_EQ(Shown(), "");
  bar().HideForCombat(false);
  TestClock::Frames(8);
  EXPECT_EQ(Shown(), "ProgressNotificationAchievementUI");
}

TEST_F(ProgressNotificationManagerTest, CountsEventProgressTowardsNextReward) {
  const auto bars = New<RewardProgressBarManager>();
  bars->Manifest = New<RewardProgressBarManager::RewardProgressBarManifest>();
  const auto steps = New<RewardProgressBarTemplate>();
  steps->m_templateID = 51;
  for (const int32_t value : {10, 20}) {
    steps->m_breakpoints.push_back(New<RewardProgressBarTemplate::RewardBreakpoint>());
    steps->m_breakpoints.back()->m_value = value;
  }
  bars->Manifest->Templates = {steps};
  bars->Manifest->OnPostLoad();

  const auto event = New<QorvEventInstance>();
  event->m_templateId = 5;
  event->GMTActiveStartTime = QorvTime(TimeUtility::Server());
  event->GMTActiveEndTime = event->GMTGracePeriodEndTime = QorvTime(TimeUtility::Server() + TimeSpan::FromHours(1));
  const auto thermometer = New<QorvEventThermometerComponentInstance>();
  thermometer->m_instanceIdentifier = event->Identifier();
  thermometer->m_progressBarInstance = New<RewardProgressBarInstance>(51, 12);
  QorvEventData& events = *game.Player().QorvEventData;
  events.m_hasAccess = true;
  events.m_events = {event};
  events.m_activeThermometerContainer.Add(thermometer);

  for (const int32_t gain : {3, 2}) {
    notices->AddEventProgress(5, gain, Enums::ActivitySource::PVP);
    notices->QueueEventNotification();
  }
  notices->AddEventProgress(5, 2, Enums::ActivitySource::PVP);  // while the banner is waiting
  TestClock::Frames(7);
  const TestScreen banner(game.Canvas().Owner().GetInChildren<ProgressNotificationUI>());
  ASSERT_TRUE(banner.IsOpen());
  EXPECT_EQ(banner.Text("Amount"), "5/10");
  TestClock::Frames(30);
  EXPECT_EQ(banner.Text("Amount"), "12/20");
  TestClock::Frames(30);
  EXPECT_FALSE(banner.IsOpen());
}

// The player may have quit before the banner of a new event was shown, and return after the event has ended.
TEST_F(ProgressNotificationManagerTest, AnnouncesOnlyEventsThatAreRunning) {
  game.Player().QorvEventData->m_hasAccess = true;
  for (const float hours : {5.0f, -1.0f}) {
    const Ref<QorvEventInstance> raid = ScreenEvents::Start(game.Player(), 3, hours);
    const TestScreen banner = game.Open("EventStartingNotice");
    banner.Get<ProgressNotificationEventStartingUI>()->Init(EventStartingData(raid->Identifier()));
    TestClock::Frames(2);
    EXPECT_EQ(banner.IsOpen(), hours > 0);
  }
}

TEST_F(ProgressNotificationManagerTest, AnnouncesCrystalEventsAfterFirstCrystal) {
  constexpr int32_t c_raid = 3, c_meltdown = 5, c_loosening = 6;
  game.Player().QorvEventData->m_hasAccess = true;
  for (const int32_t id : {c_raid, c_meltdown, c_loosening}) ScreenEvents::Start(game.Player(), id, 5);
  const Ref<LocalData> local = QorvSimClient::Get().LocalDataContainer = New<LocalData>();
  local->OnSyncEventData(game.Player().QorvEventData->m_events);
  for (const bool hasCrystals : {false, true}) {
    game.Player().Info->CrystalInventory->HasRevievedCrystal = hasCrystals;
    notices->QueueEventStartingNotification();
    EXPECT_EQ(CountBanners(), hasCrystals ? 2 : 1);
  }
}

TEST_F(ProgressNotificationManagerTest, ShowsRankAfterLeaderboardUpdate) {
  const Ref<QorvEventInstance> raid = ScreenEvents::Start(game.Player(), 3, 5);
  ScreenEvents::FillLeaderboard(*raid, 8, 5);
  QorvEventData& events = *game.Player().QorvEventData;
  events.m_hasAccess = true;
  const int32_t part = events.m_activeLeaderboardContainer.m_componentInstances.at(0)->m_componentId;
  WorldEventClient::Get().ReportNewTaskProgress(New<LeaderboardInstanceData>(*raid->Identifier(), part));
  notices->AddEventProgress(3, 14, Enums::ActivitySource::PVP);
  notices->QueueEventNotification();
  TestClock::Frames(10);
  const TestScreen banner(game.Canvas().Owner().GetInChildren<ProgressNotificationUI>());
  EXPECT_FALSE(banner.IsShown("Rank"));
  ScreenEvents::FillLeaderboard(*raid, 8, 4);
  TestServer::Answer("QorvEventsAPI/RequestUploadWorldEventTaskProgress", "");
  TestClock::Frames(4);
  EXPECT_EQ(banner.Text("Rank"), "#5");
  EXPECT_EQ(banner.Text("Stars"), "42");
}

TEST_F(ProgressNotificationManagerTest, SumsUpProgressPerEvent) {
  using Source = Enums::ActivitySource;
  notices->AddEventProgress(5, 5, Source::PVP);
  notices->AddEventProgress(6, 1, Source::Safe);
  notices->AddEventProgress(5, 7, Source::Social);
  notices->AddEventProgress(7, 0, Source::PVP);
  ASSERT_EQ(notices->QueuedEventData().size(), 2u);
  EXPECT_EQ(notices->QueuedEventData()[0]->TicketIncrease, 12);
  EXPECT_EQ(notices->QueuedEventData()[0]->TicketSource, Source::PVP);
  notices->ClearQueuedEventsNotifs(5);
  ASSERT_EQ(notices->QueuedEventData().size(), 1u);
  EXPECT_EQ(notices->QueuedEventData()[0]->EventID, 6);
}

}  // namespace
}  // namespace qorv
