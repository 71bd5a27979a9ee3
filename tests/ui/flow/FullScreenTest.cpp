/*
 * Checks that open FullScreenUI views hide the background only after a delay, and that it returns
 * once the last of them is gone. The tests advance the frames by hand.
 */
#include "client/camera/QorvSimCamera.h"
#include "tests/ui/flow/TestFlow.h"
#include "ui/flow/FullScreenUI.h"

namespace qorv {
namespace {

struct FullScreenTest : testing::Test {
  TestFlow test;

  static Ref<FullScreenUI> Open() { return SceneObject::New("View")->Add<FullScreenUI>(); }
  static bool IsSeen() { return MainUICanvas::Instance()->VignietteTrans()->Active(); }
};

}  // namespace

TEST_F(FullScreenTest, ShowsBackgroundAfterLastViewCloses) {
  const Ref<FullScreenUI> first = Open();
  const Ref<FullScreenUI> second = Open();
  TestClock::Frames(7);
  EXPECT_TRUE(IsSeen());
  TestClock::Frames(3);
  EXPECT_FALSE(IsSeen());
  EXPECT_TRUE(first->HidingComplete());

  first->ShutDown();
  Destroy(&first->Owner());  // must not be counted twice
  TestClock::Frames(1);
  // If closing and destroying the first view counted separately, both openings would be used up
  // and the background would be back.
  EXPECT_FALSE(IsSeen());
  EXPECT_TRUE(FullScreenUI::FullScreenUIShowing());
  Destroy(&second->Owner());
  TestClock::Frames(1);
  EXPECT_TRUE(IsSeen());
  EXPECT_FALSE(FullScreenUI::FullScreenUIShowing());
}

TEST_F(FullScreenTest, ViewClosedBeforeDelayHidesNothing) {
  const Ref<FullScreenUI> view = Open();
  TestClock::Frames(4);
  view->ShutDown();
  // With the 4 frames before, this passes the 10 frames after which the other test finds the
  // background hidden, so a hide that is still pending would show.
  TestClock::Frames(8);
  EXPECT_TRUE(IsSeen());
}

}  // namespace qorv
