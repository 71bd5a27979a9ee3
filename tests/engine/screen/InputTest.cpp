#include "engine/screen/Input.h"

#include <gtest/gtest.h>

#include "engine/frame/FrameLoop.h"

namespace qorv {
namespace {

void InputFrame() {
  FrameLoop::Step(0.02f);
}

TEST(InputTest, FingerMovesPointerAndRemainsForOneFrame) {
  Input::FingerDown(4, {10, 20});
  Input::FingerUp(4, {10, 20});  // before the next frame: both events are processed
  InputFrame();
  ASSERT_EQ(Input::Fingers().size(), 1u);
  EXPECT_EQ(Input::Fingers()[0].phase, FingerPhase::Began);
  EXPECT_TRUE(Input::Down() && Input::Held());
  EXPECT_EQ(Input::Pointer(), Vector2(10, 20));
  InputFrame();
  EXPECT_EQ(Input::Fingers()[0].phase, FingerPhase::Ended);
  EXPECT_TRUE(Input::Up() && !Input::Held());
  InputFrame();
  EXPECT_TRUE(Input::Fingers().empty());
  EXPECT_FALSE(Input::Up());

  // The pointer remains pressed while any finger is down.
  Input::FingerDown(1, {1, 1});
  Input::FingerDown(2, {2, 2});
  InputFrame();
  Input::FingerMove(2, {3, 3});
  Input::FingerUp(1, {1, 1});
  InputFrame();
  EXPECT_EQ(Input::Fingers()[1].phase, FingerPhase::Moved);
  EXPECT_TRUE(Input::Held() && !Input::Up());
  EXPECT_EQ(Input::Pointer(), Vector2(3, 3));

  Input::FingerUp(2, {3, 3});
  InputFrame();
  InputFrame();
  Input::MouseMove({5, 5});
  Input::MouseDown();
  InputFrame();
  EXPECT_TRUE(Input::Down() && Input::Fingers().empty());
}

TEST(InputTest, ReportsQuickPressAtItsPosition) {
  Input::FingerDown(1, {10, 20});
  Input::FingerMove(1, {80, 20});
  InputFrame();
  EXPECT_EQ(Input::Fingers()[0].at, Vector2(10, 20));
  InputFrame();
  EXPECT_EQ(Input::Fingers()[0].at, Vector2(80, 20));
  EXPECT_EQ(Input::Fingers()[0].phase, FingerPhase::Moved);
  Input::FingerUp(1, {80, 20});
  InputFrame();
  InputFrame();

  Input::MouseMove({10, 20});
  Input::MouseDown();
  Input::MouseMove({80, 20});
  InputFrame();
  EXPECT_EQ(Input::Pointer(), Vector2(10, 20));
  InputFrame();
  EXPECT_EQ(Input::Pointer(), Vector2(80, 20));
}

TEST(InputTest, DoesNotCancelReleasedPress) {
  Input::MouseDown();
  InputFrame();
  Input::MouseUp();
  Input::ReleaseAll();  // the window has lost the focus before the next frame
  InputFrame();
  EXPECT_TRUE(Input::Up());
  EXPECT_FALSE(Input::WasCancelled());
}

TEST(InputTest, ReportsKeyPressAndReleaseInSeparateFrames) {
  Input::KeyDown(KeyCode::Escape);
  Input::KeyUp(KeyCode::Escape);
  InputFrame();
  EXPECT_TRUE(Input::Key(KeyCode::Escape).wentDown && Input::Key(KeyCode::Escape).held);
  InputFrame();
  EXPECT_TRUE(Input::Key(KeyCode::Escape).wentUp && !Input::Key(KeyCode::Escape).held);
  InputFrame();
  EXPECT_FALSE(Input::Key(KeyCode::Escape).wentUp);
}

}  // namespace
}  // namespace qorv
