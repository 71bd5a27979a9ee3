#include "ui/shop/AcceleratorPopupUI.h"

#include <gtest/gtest.h>

#include <memory>

#include "engine/screen/Button.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "support/TestScreens.h"

namespace qorv {

TEST(AcceleratorPopup, DisablesBuyButtonWithoutPrice) {
  TestGame game("Trained");
  const TestScreen popup = game.Open("AcceleratorPopupUI");
  bool isBought = false;
  const Ref<AcceleratorPopupUI> held(popup.Get<AcceleratorPopupUI>());
  const auto opener = std::make_shared<int>();
  held->Init(QorvEventBoosterManager::Instance()->GetBooster(1), [&isBought, opener] { isBought = true; });
  game.Settle();
  EXPECT_EQ(popup.Text("Title"), "Lantern");
  EXPECT_FALSE(popup.Find("Buy")->Get<Button>()->Interactive());  // the store is closed, so there is no price
  popup.Press("Close");
  game.Settle();
  EXPECT_FALSE(popup.IsOpen());
  EXPECT_FALSE(isBought);
  EXPECT_EQ(opener.use_count(), 1) << "it keeps whoever has opened it";
}

}  // namespace qorv
