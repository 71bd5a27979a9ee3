#include "ui/combat/ReplayEndUI.h"

#include <gtest/gtest.h>

#include "tests/support/TestScreens.h"

namespace qorv {

TEST(ReplayEnd, BothButtonsCallTheirCallbackAndClose) {
  TestGame game;
  std::string pressed;
  for (const char* button : {"Again", "Back"}) {
    const TestScreen screen = game.Open("ReplayEndUI");
    screen.Get<ReplayEndUI>()->Init([&] { pressed += "back "; }, [&] { pressed += "again "; });
    game.Settle();
    screen.Press(button);
    game.Settle();
    EXPECT_FALSE(screen.IsOpen());
  }
  EXPECT_EQ(pressed, "again back ");
}

}  // namespace qorv
