#include <SDL2/SDL_events.h>
#include <dlfcn.h>
#include <gtest/gtest.h>

#include "engine/frame/FrameLoop.h"
#include "engine/frame/MainThread.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/view/DisplaySettings.h"
#include "engine/window/Window.h"

namespace qorv {
namespace {

// Sends SDL events to the window and checks the result in the next frame.
struct WindowEventsTest : testing::Test {
  void SetUp() override {
    std::string fault;
    ASSERT_TRUE(Window::Open(200, 100, "Test", true, fault)) << fault;
    FrameLoop::Step(0.1f);
  }
  void TearDown() override { FrameLoop::Finish(); }

  static void Report(SDL_Event a_event) {
    // The tests are not linked with SDL.
    static const auto push = reinterpret_cast<int (*)(SDL_Event*)>(dlsym(RTLD_DEFAULT, "SDL_PushEvent"));
    push(&a_event);
  }
  static SDL_Event Key(Uint32 a_type, SDL_Keycode a_key) {
    SDL_Event event{.type = a_type};
    event.key.keysym.sym = a_key;
    return event;
  }
};

TEST_F(WindowEventsTest, ConvertsMousePositions) {
  SDL_Event press{.type = SDL_MOUSEBUTTONDOWN};
  press.button.button = SDL_BUTTON_LEFT;
  press.button.x = 30;
  press.button.y = 10;
  Report(press);
  FrameLoop::Step(0.1f);
  EXPECT_EQ(Input::Pointer(), Vector2(30, 90));
  EXPECT_TRUE(Input::Down());
  EXPECT_TRUE(Input::Fingers().empty());

  SDL_Event other{.type = SDL_MOUSEBUTTONUP};
  other.button.button = SDL_BUTTON_RIGHT;
  Report(other);
  FrameLoop::Step(0.1f);
  EXPECT_TRUE(Input::Held()) << "another button was released";

  SDL_Event lost{.type = SDL_WINDOWEVENT};
  lost.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  Report(lost);
  FrameLoop::Step(0.1f);
  EXPECT_FALSE(Input::Held()) << "the release would go to another window";
  EXPECT_TRUE(Input::WasCancelled());
}

TEST_F(WindowEventsTest, LetsDisplaySleepWhileMinimised) {
  const auto maySleep = reinterpret_cast<SDL_bool (*)()>(dlsym(RTLD_DEFAULT, "SDL_IsScreenSaverEnabled"));
  EXPECT_TRUE(maySleep());
  DisplaySettings::SetMaySleep(false);
  SDL_Event change{.type = SDL_WINDOWEVENT};
  for (const bool isMinimised : {false, true, false}) {
    change.window.event = isMinimised ? SDL_WINDOWEVENT_MINIMIZED : SDL_WINDOWEVENT_RESTORED;
    Report(change);
    FrameLoop::Step(0.1f);
    EXPECT_EQ(maySleep(), isMinimised ? SDL_TRUE : SDL_FALSE);
  }
}

TEST_F(WindowEventsTest, IgnoresEmulatedMouseEvents) {
  SDL_Event touch{.type = SDL_FINGERDOWN};
  touch.tfinger.fingerId = 3;
  touch.tfinger.x = 0.25f;
  touch.tfinger.y = 0.1f;
  Report(touch);
  SDL_Event echo{.type = SDL_MOUSEMOTION};  // SDL also reports touches as mouse events
  echo.motion.which = SDL_TOUCH_MOUSEID;
  Report(echo);
  FrameLoop::Step(0.1f);
  ASSERT_EQ(Input::Fingers().size(), 1u);
  EXPECT_EQ(Input::Fingers()[0].id, 3);
  EXPECT_EQ(Input::Fingers()[0].at, Vector2(50, 90));
  EXPECT_EQ(Input::Pointer(), Vector2(50, 90));
}

// A response that arrived before the pause must be processed before OnPaused.
TEST_F(WindowEventsTest, RunsPostedFunctionsBeforeEvents) {
  SDL_Event window{.type = SDL_WINDOWEVENT};
  window.window.event = SDL_WINDOWEVENT_MINIMIZED;
  Report(window);
  Report(Key(SDL_KEYDOWN, SDLK_RETURN));
  bool isTooLate = true;
  MainThread::Post([&] { isTooLate = FrameLoop::Paused() || Input::Key(KeyCode::Return).held; });
  FrameLoop::Step(0.1f);
  EXPECT_FALSE(isTooLate);
  EXPECT_TRUE(FrameLoop::Paused() && Input::Key(KeyCode::Return).held);
}

TEST_F(WindowEventsTest, PassesWheelAndPastedText) {
  SDL_Event wheel{.type = SDL_MOUSEWHEEL};
  wheel.wheel.preciseY = -2;
  Report(wheel);
  static const auto copy = reinterpret_cast<int (*)(const char*)>(dlsym(RTLD_DEFAULT, "SDL_SetClipboardText"));
  copy("code");
  SDL_Event paste = Key(SDL_KEYDOWN, SDLK_v);
  Report(paste);
  paste.key.keysym.mod = KMOD_LCTRL;
  Report(paste);
  paste.key.keysym.sym = 0x43c;  // the letter on the same key of a Russian keyboard
  paste.key.keysym.scancode = SDL_SCANCODE_V;
  Report(paste);
  FrameLoop::Step(0.1f);
  EXPECT_EQ(Input::Wheel(), Vector2(0, -2));
  ASSERT_EQ(Input::TypedNow().size(), 2u);
  for (const Typed& typed : Input::TypedNow()) EXPECT_EQ(typed.text, "code");
  FrameLoop::Step(0.1f);
  EXPECT_EQ(Input::Wheel(), Vector2());
}

TEST_F(WindowEventsTest, PassesKeysTextPauseAndQuit) {
  Report(Key(SDL_KEYDOWN, SDLK_AC_BACK));
  SDL_Event text{.type = SDL_TEXTINPUT};
  std::snprintf(text.text.text, sizeof text.text.text, "é");
  Report(text);
  FrameLoop::Step(0.1f);
  EXPECT_TRUE(Input::Key(KeyCode::Escape).wentDown) << "the device's back key";
  ASSERT_FALSE(Input::TypedNow().empty());
  EXPECT_EQ(Input::TypedNow().back().text, "é");

  SDL_Event window{.type = SDL_WINDOWEVENT};
  window.window.event = SDL_WINDOWEVENT_MINIMIZED;
  Report(window);
  FrameLoop::Step(0.1f);
  EXPECT_TRUE(FrameLoop::Paused());
  window.window.event = SDL_WINDOWEVENT_RESTORED;
  Report(window);
  FrameLoop::Step(0.1f);
  EXPECT_FALSE(FrameLoop::Paused());

  Report({.type = SDL_QUIT});
  FrameLoop::Run();  // returns because of SDL_QUIT
}

}  // namespace
}  // namespace qorv
