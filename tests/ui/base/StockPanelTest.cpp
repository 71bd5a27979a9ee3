// Example of a minimal screen based on the stock panel, and of a test for it.
#include <gmock/gmock.h>

#include "driver/screens/ScreenChecks.h"
#include "foundation/types/Describe.h"
#include "tests/support/TestScreens.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class PlainUI final : public QorvBaseUI {
  QORV_TYPE(PlainUI, QorvBaseUI)
 public:
  PlainUI() = default;
};
QORV_DESCRIBE(PlainUI) {}

namespace {

constexpr const char* c_tree = R"(
{ "use": "@Stock/Panel", "name": "PlainUI",
  "parts": [
    {"type": "UIPrefab", "m_parentTag": "Screens", "m_priority": 100, "m_modalTID": 7009010, "m_destroyOnClose": true,
     "m_animator": "#/Animator"},
    {"type": "PlainUI", "m_baseAnimator": "#/Animator"} ],
  "set": {"#Window/Header/Title/LocalizedText.text": "Mail"},
  "children": {
    "#Window/Body": [ {"use": "@Stock/List", "name": "Mails", "rect": {"anchors": [0, 0, 1, 1], "size": [-8, -50]}} ],
    "#Window/Foot": [ {"use": "@Stock/ButtonGo", "name": "TakeAll"} ] } })";

TEST(StockPanelTest, ClosesWithButtonOrBackKey) {
  TestGame game;
  for (const bool byKey : {false, true}) {
    TestScreen screen = game.OpenTree(c_tree);
    game.Settle();
    EXPECT_EQ(screen.Text("Title"), "Mail");
    byKey ? game.PressBack() : screen.Press("Close");
    game.Settle();
    EXPECT_FALSE(screen.IsOpen());
  }
}

TEST(StockPanelTest, ShrinksLongTitle) {
  TestGame game;
  const TestScreen screen = game.OpenTree(R"(
{ "use": "@Stock/Window",
  "set": {"#Header/Title/LocalizedText.m_text": {"m_localizationSection": "Friends", "m_localizationKey": "NameTown"}} })");
  game.Settle();
  LengthenTexts(*screen.Top());
  TestClock::Frames(1);
  EXPECT_THAT(FindLayoutFaults(*screen.Top()), testing::IsEmpty());
}

}  // namespace
}  // namespace qorv
