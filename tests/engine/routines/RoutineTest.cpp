#include "engine/routines/Routine.h"

#include <gtest/gtest.h>

#include "engine/scene/Scenes.h"
#include "engine/types/Describe.h"
#include "support/TestClock.h"

namespace qorv {

class Host : public Component {
  QORV_TYPE(Host, Component)
 public:
  void OnLateFrame() override { ++lateFrames; }
  int lateFrames = 0;
};
QORV_DESCRIBE(Host) {}

struct Guard {
  bool* ended;
  ~Guard() { *ended = true; }
};

struct RoutineTest : testing::Test {
  TestClock clock;
  Host* host = SceneObject::New("host")->Add<Host>();
};

static Routine Long(Host* a_host, int* a_lateFrames, bool* a_guard) {
  Guard guard{a_guard};
  co_await Seconds(5);
  co_await NextFrame();
  co_await EndOfFrame();
  *a_lateFrames = a_host->lateFrames;
}

TEST_F(RoutineTest, WaitsForTimeFramesAndTheirEnd) {
  int lateFrames = 0;
  bool guard = false;
  RoutineHandle handle = host->Start(Long(host, &lateFrames, &guard));
  clock.Frames(40);
  EXPECT_TRUE(handle.Running());
  EXPECT_EQ(lateFrames, 0);
  clock.Frames(1);
  EXPECT_FALSE(handle.Running());
  EXPECT_EQ(lateFrames, 41);
  EXPECT_TRUE(guard);
}

TEST_F(RoutineTest, EndsWhenItsObjectIsHidden) {
  int lateFrames = 0;
  bool guard = false;
  host->Start(Long(host, &lateFrames, &guard));
  clock.Frames(20);
  host->Owner().SetActive(false);
  EXPECT_TRUE(guard);
  host->Owner().SetActive(true);
  clock.Frames(60);
  EXPECT_EQ(lateFrames, 0);
}

}  // namespace qorv
