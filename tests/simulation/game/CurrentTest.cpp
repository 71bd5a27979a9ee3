/*
 * Checks that a frame hook which uses a missing player is logged and stopped, while the frames go
 * on.
 */
#include "simulation/game/Current.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/scene/Scenes.h"
#include "foundation/types/Describe.h"
#include "simulation/player/PlayerInstance.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

class LevelLabel : public Component {
  QORV_TYPE(LevelLabel, Component)
 public:
  void OnFrame() override {
    // Counted before the player is used: the count shows that the hook ran, and the unchanged
    // level that it broke off in the next line.
    ++frames;
    level = Current::Player()->TownLevel();
  }
  int32_t frames = 0;
  int32_t level = -1;
};
QORV_DESCRIBE(LevelLabel) {}

TEST(CurrentTest, LogsHooksThatUseMissingPlayer) {
  const TestClock clock;
  const LogLines log;
  const LevelLabel& label = *SceneObject::New("Label")->Add<LevelLabel>();
  TestClock::Frames(2);
  EXPECT_EQ(label.frames, 2);
  EXPECT_EQ(label.level, -1);
  EXPECT_EQ(log.Count("OnFrame: The reference is null."), 2u);
}

}  // namespace
}  // namespace qorv
