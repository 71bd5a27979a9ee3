#include "driver/screens/UnfilledTexts.h"

#include <gmock/gmock.h>

#include "engine/screen/text/MarkUp.h"
#include "tests/support/TestScreens.h"

namespace qorv {
namespace {

TEST(UnfilledTextsTest, FindsPlaceholdersExceptInNamesOfPlayers) {
  TestGame game;
  const auto faults = [&game](const std::string& a_text) {
    const TestScreen screen = game.OpenTree(
        R"({"rect": {"size": [400, 40]}, "parts": [{"type": "Label", "size": 30, "text": ")" + a_text + R"("}]})");
    TestClock::Frames(2);
    const size_t count = UnfilledTexts().size();
    DestroyNow(screen.Top());
    return count;
  };
  for (const char* text : {"$NUM$", "<b>{0}</b> gold", "-3 of 5"}) {
    EXPECT_EQ(faults(text), 1U) << text;
    EXPECT_EQ(faults("3 gold"), 0U);
  }
  EXPECT_EQ(faults(EscapeTags("$NUM$ {0}")), 0U);
}

}  // namespace
}  // namespace qorv
