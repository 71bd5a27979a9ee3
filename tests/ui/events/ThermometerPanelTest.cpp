// Tests the progress bar of live events and the collection of its rewards.
#include <gtest/gtest.h>

#include "client/town/TownClientManager.h"
#include "driver/screens/ScreenEvents.h"
#include "engine/screen/Picture.h"
#include "net/Account.h"
#include "net/QVServiceClient.h"
#include "net/TimeUtility.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "tests/simulation/combat/TestServer.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/events/EventThermometerRewardBreakpointView.h"
#include "ui/events/ThermometerEventDetailsPanel.h"
#include "ui/events/TieredSpenderEventTimer.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/shop/ShopItemEntry.h"

namespace qorv {
namespace {

using BreakpointState = RewardProgressBarInstance::BreakpointState;
using States = RewardProgressBarInstance::States;

struct ThermometerPanelTest : testing::Test {
  static constexpr int32_t c_purse = 2, c_purseBar = 201;

  TestGame game{"Trained"};
  // The previous run, in its grace period.
  Ref<QorvEventInstance> lastTime = ScreenEvents::Start(game.Player(), c_purse, -3);
  Ref<QorvEventInstance> event = ScreenEvents::Start(game.Player(), c_purse);

  QorvEventThermometerComponentInstance& Thermometer() {
    return *game.Player().QorvEventData->m_activeThermometerContainer.m_componentInstances.back();
  }
  // a_collected: the number of collected rewards; the others that were reached are uncollected
  void SetProgress(int32_t a_progress, int32_t a_collected = 0) {
    const RewardProgressBarTemplate& kind = *RewardProgressBarManager::Get().FindRewardProgressBar(c_purseBar);
    States states(kind.m_breakpoints.size());
    for (int32_t index = 0; index < kind.GetRewardBreakpointIndexForProgress(a_progress); ++index) {
      states[size_t(index)] = index < a_collected ? BreakpointState::Collected : BreakpointState::Complete;
    }
    Thermometer().m_progressBarInstance = New<RewardProgressBarInstance>(c_purseBar, a_progress, std::move(states));
  }
  TestScreen Open(const char* a_panel) {
    const TestScreen screen = game.Open(a_panel);
    screen.Get<ThermometerEventDetailsPanel>()->Init(event, nullptr);
    game.Settle();
    return screen;
  }
  ThermometerEventDetailsPanel* Popup() const {
    return game.Canvas().Owner().GetInChildren<ThermometerEventDetailsPanel>();
  }
  static std::vector<float> Fills(const TestScreen& a_screen) {
    std::vector<float> fills;
    for (const auto* segment : a_screen.Top()->GetAllInChildren<EventThermometerRewardBreakpointView>()) {
      fills.push_back(TestScreen(segment).Find("Bar/Fill")->Get<Picture>()->FillAmount());
    }
    return fills;
  }
};

// The breakpoints are at 100, 250, 500, 1000 and 2000.
TEST_F(ThermometerPanelTest, FillsUpToTheNextGoal) {
  SetProgress(300, 1);
  const TestScreen screen = Open("TieredSpenderDetailsPanel");
  EXPECT_EQ(Fills(screen), (std::vector<float>{1, 1, 0.2f, 0, 0}));
  EXPECT_EQ(screen.Text("Bar/Next"), "Next reward at 500");
  EXPECT_EQ(screen.Text("Bar/Total"), "300");

  // The progress bar of a market has no thermometer.
  screen.Get<ThermometerEventDetailsPanel>()->Init(event, nullptr, Thermometer().m_progressBarInstance.Get());
  EXPECT_EQ(screen.Text("Bar/Total"), "300");
}

// A tier has four breakpoints. The content has five, so the last tier has only one.
TEST_F(ThermometerPanelTest, ShowsTierWithUncollectedReward) {
  struct Case {
    int32_t collected;
    std::vector<const char*> values;
    const char* tier;
  };
  SetProgress(5000);
  for (const Case& c : {Case{3, {"100", "250", "500", "1,000"}, "Bronze tier"}, Case{4, {"2,000"}, "Silver tier"},
                        Case{5, {"250", "500", "1,000", "2,000"}, "Bronze tier"}}) {
    SetProgress(5000, c.collected);
    const TestScreen screen = Open("ThermometerEventDetailsPanel");
    std::vector<std::string> values;
    for (const auto* segment : screen.Top()->GetAllInChildren<EventThermometerRewardBreakpointView>()) {
      values.push_back(TestScreen(segment).Text("Value/Reached"));
    }
    EXPECT_EQ(values, std::vector<std::string>(c.values.begin(), c.values.end())) << c.collected;
    EXPECT_EQ(screen.Text("Bar/Tier"), c.tier);
    EXPECT_EQ(screen.Text("Bar/Total"), "2,000");
    EXPECT_FALSE(screen.IsShown("Bar/Next"));
    DestroyNow(screen.Top());
  }
}

// The first check only stores which breakpoints were reached before.
TEST_F(ThermometerPanelTest, ShopOpensPopupOncePerBreakpoint) {
  auto& timer = *game.Open("QorvShopUI").Get<TieredSpenderEventTimer>();
  const auto check = [&](int32_t a_progress, int32_t a_collected = 1) {
    SetProgress(a_progress, a_collected);
    ShopItemEntry::OnPurchaseComplete.Raise();
    TestClock::Frames(20, 0.05f);
    return Popup() != nullptr;
  };
  game.Settle();
  EXPECT_TRUE(timer.IsTimerActive());
  EXPECT_FALSE(check(90));
  EXPECT_TRUE(check(260));
  EXPECT_EQ(TestScreen(Popup()).Text("Value/Reached"), "250");
  DestroyNow(&Popup()->Owner());
  EXPECT_FALSE(check(300));
  EXPECT_TRUE(check(500));
  DestroyNow(&Popup()->Owner());
  EXPECT_FALSE(check(1000, 4));  // all rewards were collected elsewhere

  // When the event starts again, its breakpoints are counted from the beginning.
  event->GMTActiveEndTime = QorvTime(TimeUtility::Server() - TimeSpan::FromHours(1));
  event = ScreenEvents::Start(game.Player(), c_purse, 24);
  timer.Owner().SetActive(false);
  timer.Owner().SetActive(true);
  EXPECT_FALSE(check(0, 0));
  EXPECT_TRUE(check(100, 0));

  // The progress already shown is reset when the account changes.
  DestroyNow(&Popup()->Owner());
  Account::OnChanging.Raise();
  EXPECT_FALSE(check(0, 0));
  EXPECT_TRUE(check(100, 0));
}

TEST_F(ThermometerPanelTest, ShowsPopupAfterOfferAndFight) {
  game.Open("QorvShopUI");
  game.Settle();
  const auto check = [&](int32_t a_progress) {
    SetProgress(a_progress, 1);
    ShopItemEntry::OnPurchaseComplete.Raise();
    TestClock::Frames(20, 0.05f);
    return Popup() != nullptr;
  };
  EXPECT_FALSE(check(90));
  game.Player().SystemStatus->m_dmOffersEnabled = true;
  const TestScreen offer = game.Open("DMOfferUISingle");
  EXPECT_FALSE(check(260));
  TieredSpenderEventTimer::OpenPopup(event);  // called by the notification about the progress
  EXPECT_FALSE(Popup());
  game.Game().Combat->CurrentStage = CombatManager::Stage::PreCombat;
  DestroyNow(offer.Top());
  TestClock::Frames(2);
  EXPECT_FALSE(Popup());
  game.Game().Combat->CurrentStage = CombatManager::Stage::OutOfCombat;
  TestClock::Frames(2);
  EXPECT_TRUE(Popup());
}

TEST_F(ThermometerPanelTest, PopupSkipsRewardsCollectedOnOtherDevice) {
  const TownClientManager* town = SceneObject::New("Towns")->Add<TownClientManager>();
  SetProgress(300);
  TieredSpenderEventTimer::OpenPopup(event);
  game.Settle();
  const TestScreen popup(Popup());
  EXPECT_EQ(popup.Text("Value/Reached"), "100");
  SetProgress(300, 1);
  town->OnPlayerReloadedEvent.Raise();
  EXPECT_EQ(popup.Text("Value/Reached"), "250");
  SetProgress(300, 2);
  town->OnPlayerReloadedEvent.Raise();
  game.Settle();
  EXPECT_FALSE(popup.IsOpen());
}

TEST_F(ThermometerPanelTest, ReopensPopupAfterMeteor) {
  constexpr int32_t c_meteor = 31;
  RewardProgressBarManager::Get().FindRewardProgressBar(c_purseBar)->m_breakpoints[0]->m_rewardIDs = {c_meteor};
  SetProgress(250);
  TieredSpenderEventTimer::OpenPopup(event);
  game.Settle();
  TestScreen(Popup()).Press("Collect");
  const auto answer = New<CollectProgressBarRewardResponse>();
  answer->m_rewardIDs = {c_meteor};
  answer->m_rewards = {New<LootTableRewards>()};
  answer->m_rewards[0]->Rewards = {New<ResourceReward>(Enums::RTYPE::DUST, 5)};
  TestServer::Answer("QorvEventsAPI/RequestCollectThermometerBreakpoint", QVServiceClient::ToJson(Value(answer)));
  game.Settle();
  EXPECT_FALSE(Popup());
  TestScreen(game.Canvas().Owner().GetInChildren<OpenMeteorUI>()).Press("Close");
  game.Settle();
  ASSERT_TRUE(Popup());
  EXPECT_EQ(TestScreen(Popup()).Text("Value/Reached"), "250");
}

}  // namespace
}  // namespace qorv
