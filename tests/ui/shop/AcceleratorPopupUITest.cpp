#include "ui/shop/AcceleratorPopupUI.h"

#include <gtest/gtest.h>

#include <memory>

#include "driver/screens/ScreenEvents.h"
#include "engine/screen/Button.h"
#include "net/TimeUtility.h"
#include "net/VTSServerTime.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "tests/store/offers/TestOffers.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

TEST(AcceleratorPopup, DisablesBuyButtonWithoutPrice) {
  TestGame game("Trained");
  const TestScreen popup = game.Open("AcceleratorPopupUI");
  bool isBought = false;
  const Ref<AcceleratorPopupUI> held(popup.Get<AcceleratorPopupUI>());
  const auto opener = std::make_shared<int>();
  held->Init(QorvEventBoosterManager::Get().GetBooster(1), [&isBought, opener] { isBought = true; });
  game.Settle();
  EXPECT_EQ(popup.Text("Title"), "Lantern");
  EXPECT_FALSE(popup.Find("Buy")->Get<Button>()->Interactive());  // the store is closed, so there is no price
  popup.Press("Close");
  game.Settle();
  EXPECT_FALSE(popup.IsOpen());
  EXPECT_FALSE(isBought);
  EXPECT_EQ(opener.use_count(), 1) << "it keeps whoever has opened it";
}

TEST(AcceleratorPopup, IsHiddenWhileShopIsOpen) {
  TestGame game("Trained");
  const TestScreen popup = game.Open("AcceleratorPopupUI");
  game.Settle();
  QorvShopUI::OnStoreOpen.Raise();
  EXPECT_FALSE(popup.IsShown("Window"));
  QorvShopUI::OnStoreClose.Raise();
  EXPECT_TRUE(popup.IsShown("Window"));
}

struct AcceleratorPopupTest : TestOffers {};

TEST_F(AcceleratorPopupTest, CanBeClosedAfterItemLeftCatalog) {
  Open(R"({"sku": "event_lantern", "currency": "premium", "cost": 50, "sale": 40, "products": []})");
  const TestScreen popup = game.Open("AcceleratorPopupUI");
  popup.Get<AcceleratorPopupUI>()->Init(QorvEventBoosterManager::Get().GetBooster(1), nullptr);
  TestGameServer::Pass(1);
  EXPECT_EQ(popup.Text("Price/Number"), "40") << "the player pays the sale price";
  Refresh("");
  popup.Press("Buy");
  TestGameServer::Pass(1);
  EXPECT_FALSE(popup.Find("Buy")->Get<Button>()->Interactive());
  popup.Press("Close");
  game.Settle();
  EXPECT_FALSE(popup.IsOpen());
}

TEST_F(AcceleratorPopupTest, AsksAgainIfPriceHasChanged) {
  Open(R"({"sku": "event_lantern", "currency": "premium", "sale": 40, "products": []})");
  const TestScreen popup = game.Open("AcceleratorPopupUI");
  bool isBought = false;
  popup.Get<AcceleratorPopupUI>()->Init(QorvEventBoosterManager::Get().GetBooster(1), [&] { isBought = true; });
  TestGameServer::Pass(1);
  Refresh(R"({"sku": "event_lantern", "currency": "premium", "sale": 90, "products": []})");
  popup.Press("Buy");
  TestGameServer::Pass(1);
  EXPECT_FALSE(isBought);
  EXPECT_EQ(popup.Text("Price/Number"), "90");
}

// ActiveEventEntry calls SetPurchaseButtonInteractable once a second.
TEST_F(AcceleratorPopupTest, KeepsBuyButtonDisabledDuringPurchase) {
  Open(R"({"sku": "event_lantern", "currency": "premium", "cost": 40, "products": []})");
  const TestScreen popup = game.Open("AcceleratorPopupUI");
  popup.Get<AcceleratorPopupUI>()->Init(QorvEventBoosterManager::Get().GetBooster(1), nullptr);
  TestGameServer::Pass(1);
  const Button& buy = *popup.Find("Buy")->Get<Button>();
  EXPECT_TRUE(buy.Interactive());
  popup.Press("Buy");
  popup.Get<AcceleratorPopupUI>()->SetPurchaseButtonInteractable(true);
  EXPECT_FALSE(buy.Interactive());
}

// The booster opens places of the event's map, which also open by themselves.
TEST_F(AcceleratorPopupTest, DisablesBuyButtonOnceBoosterHasNoEffect) {
  Open(R"({"sku": "event_lantern", "currency": "premium", "cost": 40, "products": []})");
  constexpr int32_t c_squatters = 4;
  ScreenEvents::Start(game.Player(), c_squatters, 100);
  ScreenEvents::FillBars(game.Player(), 1);
  const TestScreen events = game.Open("ActiveEventsUI");
  game.Settle();
  events.Press("Squatters/Booster");
  TestGameServer::Pass(2);
  auto* popup = game.Canvas().Owner().GetInChildren<AcceleratorPopupUI>();
  ASSERT_TRUE(popup);
  const Button& buy = *TestScreen(popup).Find("Buy")->Get<Button>();
  EXPECT_TRUE(buy.Interactive());
  VTSServerTimeResponse response;
  response.UTCNow = TimeUtility::Server() + TimeSpan::FromHours(80);
  VTSServerTime::Get().HandleResponse(&response);
  TestGameServer::Pass(2);
  EXPECT_FALSE(buy.Interactive());
}

}  // namespace qorv
