// Tests steps that change a part of a screen while they run.
#include "tutorial/staging/ScreenActions.h"

#include <gtest/gtest.h>

#include "engine/screen/Button.h"
#include "tests/support/TestScreens.h"
#include "tests/tutorial/Authored.h"

namespace qorv {

TEST(ScreenActionsTest, ChangesLabelUntilCleanUp) {
  TestGame game;
  const TestScreen sign = game.OpenTree(R"({"name": "Sign", "rect": {"size": [200, 100]}, "children": [
      {"name": "SignCaption", "rect": {"size": [200, 100]}, "parts": [
          {"type": "LocalizedText", "m_text": {"m_localizationSection": "Quest", "m_localizationKey": "00101Name"}}]}]})");
  game.Settle();
  const auto step = Authored<ChangeLocalizedTextAction>(R"({"m_textChangeTarget": "SignCaption",
      "m_textToChangeTo": {"m_localizationSection": "Quest", "m_localizationKey": "00102Name"}})");
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(sign.Text("SignCaption"), "Old grudges");
    EXPECT_TRUE(step->CanStart());
    EXPECT_TRUE(step->CanStart()) << "while others of its list are not ready";
    step->Start();
    TestClock::Frames(2);
    EXPECT_EQ(sign.Text("SignCaption"), "Sour apples");
    step->CleanUp();
    TestClock::Frames(2);
  }
}

TEST(ScreenActionsTest, DisablesAllNamedButtons) {
  TestGame game;
  const TestScreen screen = game.OpenTree(R"({"name": "Two", "rect": {}, "children": [
      {"name": "First", "rect": {}, "parts": [{"type": "Button"}]}, {"name": "Second", "rect": {}, "parts": [{"type": "Button"}]}]})");
  EXPECT_FALSE(Authored<SetButtonInteractionStateAction>(R"({"m_buttonNames": ["First", "Third"]})")->CanStart());
  const auto step = Authored<SetButtonInteractionStateAction>(R"({"m_buttonNames": ["First", "", "Second"]})");
  ASSERT_TRUE(step->CanStart());
  step->Start();
  for (const char* name : {"First", "Second"}) EXPECT_FALSE(screen.Find(name)->Get<Button>()->Interactive()) << name;
}

}  // namespace qorv
