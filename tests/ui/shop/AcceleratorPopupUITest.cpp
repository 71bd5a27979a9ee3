#include "ui/shop/AcceleratorPopupUI.h"

#include <gtest/gtest.h>

#include <memory>

#include "engine/screen/Button.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "tests/store/offers/TestOffers.h"
#include "tests/support/TestScreens.h"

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

struct AcceleratorPopupTest : TestOffers {};

TEST_F(AcceleratorPopupTest, CanBeClosedAfterItemLeftCatalog) {
  Open(R"({"sku": "event_lantern", "currency": "premium", "cost": 40, "products": []})");
  const TestScreen popup = game.Open("AcceleratorPopupUI");
  popup.Get<AcceleratorPopupUI>()->Init(QorvEventBoosterManager::Get().GetBooster(1), nullptr);
  TestGameServer::Pass(1);
  EXPECT_EQ(popup.Text("Price/Number"), "40");
  Refresh("");
  popup.Press("Buy");
  TestGameServer::Pass(1);
  EXPECT_FALSE(popup.Find("Buy")->Get<Button>()->Interactive());
  popup.Press("Close");
  game.Settle();
  EXPECT_FALSE(popup.IsOpen());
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

}  // namespace qorv
