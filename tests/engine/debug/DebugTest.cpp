/*
 * Checks that a component's debug panel can be recorded and pressed by label without a window, and
 * that debug lines vanish once their duration is over. The test clock drives the frames, so each
 * expectation depends on how many frames ran before it.
 */
#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/debug/DebugLines.h"
#include "engine/debug/DebugPanel.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"

namespace qorv {

class RatePanel : public Component {
  QORV_TYPE(RatePanel, Component)
 public:
  int passes = 0;
  int resets = 0;
  void OnDebugPanel() override {
    ++passes;
    DebugPanel::Box({10, 10, 275, 290});
    DebugPanel::Text({20, 10, 255, 40}, "CUR = 30.00", {.size = 30, .color = {0, 1, 0}, .italic = true});
    if (DebugPanel::Button({20, 50, 245, 40}, "Reset")) ++resets;
  }
};
QORV_DESCRIBE(RatePanel) {}

namespace {

struct DebugTest : testing::Test {
  TestClock clock;
  RatePanel* panel = SceneObject::New("Panel")->Add<RatePanel>();
};

TEST_F(DebugTest, RecordsAndPressesPanelsWithoutWindow) {
  TestClock::Frames(3);
  EXPECT_EQ(panel->passes, 0) << "nobody looks";
  DebugPanel::SetRecording(true);
  TestClock::Frames(2);
  EXPECT_EQ(panel->passes, 2);
  const std::vector<DebugPanel::Item>& items = DebugPanel::Recorded();
  // Two recorded frames ran the panel twice, but the list holds only the box, the text and the
  // button of one pass.
  ASSERT_EQ(items.size(), 3u);
  EXPECT_EQ(items[0].area, Rect(10, 10, 275, 290));
  EXPECT_EQ(items[1].text, "CUR = 30.00");
  EXPECT_EQ(items[1].style.color, Color(0, 1, 0));
  EXPECT_TRUE(items[1].style.italic);

  DebugPanel::Press("Reset");
  // The second frame shows that one press counts once and is not repeated.
  TestClock::Frames(2);
  EXPECT_EQ(panel->resets, 1);
}

TEST_F(DebugTest, RemovesLinesAfterTheirDuration) {
  DebugLines::Line({}, {1, 0, 0}, Color::White);
  // Without a duration a line is gone after one frame. This one outlasts that frame, but not the
  // seven after it.
  DebugLines::Line({}, {2, 0, 0}, Color::White, 1);
  EXPECT_EQ(DebugLines::All().size(), 2u);
  TestClock::Frames(1);
  ASSERT_EQ(DebugLines::All().size(), 1u);
  TestClock::Frames(7);
  EXPECT_EQ(DebugLines::All().size(), 0u);
}

}  // namespace
}  // namespace qorv
