// Tests the test support: TestGame, and SeenScreen::Press, which fails for buttons that a player cannot tap.
#include <gtest/gtest.h>

#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "tests/support/TestScreens.h"

namespace qorv {
namespace {

TEST(TestGameTest, CreatesPlayerWithTown) {
  TestGame game("Trained");
  ASSERT_TRUE(game.Game().Player);
  EXPECT_EQ(game.Game().Player->TownLevel(), 1);
  EXPECT_TRUE(game.Game().Player->Map);
  game.Settle();
}

TEST(TestGameTest, PressesOnlyReachableButtons) {
  TestGame game;
  const SeenScreen screen = game.OpenTree(R"(
{ "name": "Screen", "rect": {"anchors": [0, 0, 1, 1], "size": [0, 0]},
  "children": [
    {"use": "@Stock/ButtonGo", "name": "Free", "rect": {"at": [0, 200]}},
    {"use": "@Stock/ButtonGo", "name": "Covered", "rect": {"at": [0, 100]}},
    {"use": "@Stock/ButtonGo", "name": "Off", "rect": {"at": [0, 0]}, "set": {"#/Button.interactive": false}},
    {"use": "@Stock/ButtonGo", "name": "Hidden", "active": false},
    {"use": "@Stock/ButtonGo", "name": "Outside", "rect": {"at": [2000, 0]}},
    {"name": "Lid", "rect": {"at": [0, 100], "size": [300, 60]}, "parts": [{"type": "Picture"}]} ] })");
  game.Settle();
  EXPECT_EQ(screen.Press("Free"), "");
  EXPECT_NE(screen.Press("Covered").find("Lid covers Covered"), std::string::npos);
  EXPECT_EQ(screen.Press("Off"), "Off is disabled");
  EXPECT_EQ(screen.Press("Hidden"), "Hidden is hidden");
  EXPECT_EQ(screen.Press("Outside"), "Outside is outside of the display");
  EXPECT_EQ(screen.Press("Nobody"), "there is no Nobody");
}

}  // namespace
}  // namespace qorv
