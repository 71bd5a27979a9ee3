#include "ui/shop/AcceleratorPopupUI.h"

#include <gtest/gtest.h>

#include "simulation/world/events/QorvEventBoosterManager.h"
#include "support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvPlatformMessageBox.h"

namespace qorv {

TEST(AcceleratorPopup, TheClosedStoreSaysSo) {
  TestGame game("Trained");
  const TestScreen popup = game.Open("AcceleratorPopupUI");
  bool isBought = false;
  popup.Get<AcceleratorPopupUI>()->Init(QorvEventBoosterManager::Instance()->GetBooster(1), [&] { isBought = true; });
  game.Settle();
  EXPECT_EQ(popup.Text("Title"), "Lantern");
  popup.Press("Buy");
  game.Settle();
  const TestScreen message(game.Canvas().Owner().GetInChildren<QorvPlatformMessageBox>());
  ASSERT_TRUE(message.IsOpen());
  game.PressBack();
  game.Settle();
  EXPECT_TRUE(popup.IsOpen());
  popup.Press("Close");
  game.Settle();
  EXPECT_FALSE(popup.IsOpen());
  EXPECT_FALSE(isBought);
}

}  // namespace qorv
