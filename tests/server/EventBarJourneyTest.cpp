// The progress bar of a live event, from a won fight to the rewards, with a server that does not always respond.
#include <algorithm>

#include "engine/animation/Animator.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/events/QorvEventData.h"
#include "tests/server/EventJourney.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/ThermometerEventDetailsPanel.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

struct EventBarJourneyTest : EventJourney {
  using EventJourney::EventJourney;
  static int32_t ShownGold() { return ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->CurrentTextValue(); }
};

// A player with a unit that is expensive to level up.
struct SpenderJourneyTest : EventBarJourneyTest {
  SpenderJourneyTest()
      : EventBarJourneyTest({{"Trained", R"("TID": 1, "LVL": 1, "TOK": 0)", R"("TID": 2, "LVL": 6, "TOK": 45)"},
                             {"Trained", "\"m_occupantIDs\": [1", "\"m_occupantIDs\": [2"},
                             {"Trained", "\"GOLD\": 500", "\"GOLD\": 3000"}}) {}

  template <class Screen>
  static Screen* Find() {
    return MainUICanvas::Instance()->Owner().GetInChildren<Screen>();
  }
  // Costs 2400 gold, which completes every step of the event.
  void LevelUp() const {
    StartEvents({"Purse"});
    TestScreen(TownHUDUI::Instance()).Press("Menu/Arsenal");
    WaitUntilIdle();
    TestScreen(ArsenalUI::Instance()->ArsenalSlots().front().Get()).Press("");
    WaitUntilIdle();
    Seen<UnitDetailsUI>().Press("Upgrade/Button");
    WaitUntilIdle();
    for (int i = 0; i < 6 && !Find<ThermometerEventDetailsPanel>(); ++i) {
      if (Find<ArsenalUI>()) SeenScreen::PressBack();  // on the home screen, the back key would ask whether to quit
      WaitUntilIdle();
    }
  }
  static void Collect(const TestScreen& a_panel) {
    a_panel.Press("Collect");
    WaitUntilIdle();
    for (int taps = 0; taps < 100 && SafeOpenUI::IsOpen(); ++taps) {
      SafeOpenUI& reveal = *Find<SafeOpenUI>();
      reveal.Get<Animator>()->State().Is("Summary") ? reveal.Animator_OnClick() : TestScreen(&reveal).Press("Shade");
      TestGameServer::Pass(1);
    }
    TestGameServer::Pass(3);
  }
};

}  // namespace

TEST_F(EventBarJourneyTest, CollectsRewardOnceDespiteServerFaults) {
  constexpr int32_t c_purse = 60;
  StartEvents({"Harvest", "Squatters"});
  Game().Combat->AttackEventPOI(Events().m_activeMapContainer.m_componentInstances[0], 101, false);
  Win();
  WaitUntilIdle();
  const TestScreen screen = Seen<ActiveEventsUI>();  // opens by itself after the fight
  screen.Press("Rows/Harvest");
  WaitUntilIdle();

  // The event ends while its screen is open.
  AdvanceServer(c_hour);
  WaitUntilIdle();
  screen.Press("Close");
  WaitUntilIdle();
  EXPECT_TRUE(screen.IsShown("Harvest/Rewards"));
  screen.Press("Rows/Harvest");
  WaitUntilIdle();

  PressWithoutRequest(screen, "Segment/Collect");

  // The response is lost. On the second request, the server returns the same rewards.
  const int32_t gold = Gold();
  server.Disturb({.call = "RequestCollectThermometerBreakpoint", .what = Fault::LoseResponse});
  screen.Press("Segment/Collect");
  EXPECT_TRUE(LoadingPopupUI::Instance());  // blocks further taps
  WaitUntilIdle();
  EXPECT_FALSE(screen.IsShown("Segment/Collect"));
  EXPECT_EQ(Gold(), gold + c_purse);
  EXPECT_EQ(ShownGold(), gold + c_purse);
  EXPECT_EQ(GoldOnServer(), gold + c_purse);

  screen.Press("Close");
  WaitUntilIdle();
  EXPECT_FALSE(screen.IsShown("Harvest/Rewards"));

  // If the client assumes more progress than the server has, the player gets an error and no reward.
  using enum RewardProgressBarInstance::BreakpointState;
  Ref<RewardProgressBarInstance>& bar = Events().m_activeThermometerContainer.FindInLast(1)->m_progressBarInstance;
  bar = New<RewardProgressBarInstance>(101, 60, RewardProgressBarInstance::States{Collected, Complete});
  screen.Press("Rows/Harvest");
  WaitUntilIdle();
  screen.Press("Segment/Collect");
  WaitUntilIdle();
  const TestScreen message = Seen<QorvPlatformMessageBox>();
  EXPECT_EQ(message.Text("Message"), "This reward could not be collected. Please try again.");
  message.Press("Go");
  WaitUntilIdle();
  EXPECT_FALSE(screen.IsShown("Segment/Collect")) << "the player must see the progress that the server has";
  EXPECT_EQ(ShownGold(), gold + c_purse);
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

TEST_F(SpenderJourneyTest, OffersReachedRewardsStepByStep) {
  LevelUp();
  const TestScreen popup = Seen<ThermometerEventDetailsPanel>();
  for (const char* value : {"100", "250", "500", "1,000", "2,000"}) {
    EXPECT_EQ(popup.Text("Value/Reached"), value);
    Collect(popup);
  }
  EXPECT_FALSE(popup.IsOpen());
  EXPECT_EQ(GoldOnServer(), Gold());
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

// Each tier has four steps.
TEST_F(SpenderJourneyTest, ShowsNextTierOnceFirstIsCollected) {
  constexpr int32_t c_panel = 7020200;
  LevelUp();
  SeenScreen::PressBack();
  WaitUntilIdle();
  auto* panel = MainUICanvas::Instance()->LoadAndInstantiateTID<ThermometerEventDetailsPanel>(c_panel);
  const auto event = std::ranges::find(Events().m_events, "Purse", &QorvEventInstance::SourceWorldEvent);
  panel->Init(*event, nullptr);
  WaitUntilIdle();
  const TestScreen screen(panel);
  for (int step = 0; step < 4; ++step) {
    EXPECT_EQ(screen.Text("Bar/Tier"), "Bronze tier");
    Collect(screen);
  }
  EXPECT_EQ(screen.Text("Bar/Tier"), "Silver tier");
  EXPECT_EQ(screen.Text("Value/Reached"), "2,000");
}

}  // namespace qorv
