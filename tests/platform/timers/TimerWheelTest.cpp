/*
 * Checks the order and number of timer callbacks in TimerWheel. The wheel is a singleton, so the
 * fixture restarts it for each test, which drops old timers and sets its time to 0. Update() in
 * the fixture passes time, runs one update and returns the letters of the timers that fired in it.
 */
#include "platform/timers/TimerWheel.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

struct TimerWheelTest : testing::Test {
  // The second argument turns off automatic updates, so that timers fire only when a test calls
  // Update().
  TimerWheelTest() { wheel.Start(0, false); }

  // Adds a timer that appends its letter to `fired`.
  int Add(char a_letter, float a_interval, bool a_recurring = false, bool a_locked = false) {
    return wheel.AddTimer(a_interval, a_recurring, a_locked, [this, a_letter](TimerWheel::Timer& a_timer) {
      fired += a_letter;
      // The callback sees the time at which a recurring timer is due next, not the one that has
      // just passed.
      expiry = a_timer.m_fExpireTime;
    });
  }
  std::string Update(float a_seconds) {
    clock.Frames(1, a_seconds);
    fired.clear();
    wheel.Update();
    return fired;
  }

  TestClock clock;
  TimerWheel& wheel = TimerWheel::Get();
  std::string fired;
  float expiry = 0;
};

TEST_F(TimerWheelTest, FiresByTimeThenByOrderOfAdding) {
  Add('c', 3);
  Add('a', 1);
  const int b = Add('b', 1);
  Add('d', 4);
  TimerWheel::MaxTimersPerUpdate = 2;
  // At 3.5 the timers a, b and c are due, but the limit of 2 leaves c for the next update.
  EXPECT_EQ(Update(3.5f), "ab");
  EXPECT_EQ(Update(0), "c");
  EXPECT_FALSE(wheel.KillTimer(b));
  EXPECT_TRUE(wheel.Stop());
  EXPECT_FALSE(wheel.Stop());
  EXPECT_EQ(Update(9), "");
}

TEST_F(TimerWheelTest, KeepsScheduleOfLockedTimers) {
  Add('l', 1, true, true);
  EXPECT_EQ(Update(3.5f), "l");
  // A locked timer counts from its due time, 1 + 1 = 2. The unlocked one below counts from the
  // update, 3.5 + 1 = 4.5.
  EXPECT_EQ(expiry, 2);
  EXPECT_EQ(Update(0), "l");
  EXPECT_EQ(expiry, 3);
  wheel.Start(0, false);
  Add('u', 1, true);
  EXPECT_EQ(Update(3.5f), "u");
  EXPECT_EQ(expiry, 4.5f);
  EXPECT_EQ(Update(0), "");
}

TEST_F(TimerWheelTest, FiresOverdueTimerSeveralTimesPerUpdate) {
  Add('l', 1, true, true);
  Add('x', 2.5f);
  // A timer fires again in the same update only if its new time puts it behind the next waiting
  // timer.
  EXPECT_EQ(Update(3.5f), "lx");  // due again at 2, which is before x
  EXPECT_EQ(Update(0), "l");
  wheel.Start(0, false);
  Add('l', 1, true, true);
  Add('x', 1.5f);
  Add('y', 3);
  EXPECT_EQ(Update(3.5f), "lxlyl");  // due again at 2, after x, and at 3, after y
}

// An interval of 0 is always due again, so firing has to be limited to once per update.
TEST_F(TimerWheelTest, FiresOncePerUpdateWithoutInterval) {
  Add('a', 0, true);
  Add('b', 0, true, true);
  EXPECT_EQ(Update(1), "ab");
  EXPECT_EQ(Update(1), "ab");
}

TEST_F(TimerWheelTest, DefersTimersAddedByCallbacks) {
  std::function<void(TimerWheel::Timer&)> again = [&](TimerWheel::Timer&) {
    fired += 'a';
    // Ends the test if new timers fire in the same update, which would otherwise never finish.
    ASSERT_LT(fired.size(), 10u);
    wheel.AddTimer(0, false, false, again);
  };
  wheel.AddTimer(0, false, false, again);
  wheel.AddTimer(0, false, false, again);
  EXPECT_EQ(Update(1), "aa");
  EXPECT_EQ(Update(0), "aa");
}

TEST_F(TimerWheelTest, AllowsCallbacksToKillTimersAndThrow) {
  LogLines lines;
  // Captured by reference, because the numbers are known only after the callbacks have been
  // created.
  int next = 0, own = 0;
  own = wheel.AddTimer(1, true, false, [&](TimerWheel::Timer&) {
    fired += 'k';
    EXPECT_TRUE(wheel.KillTimer(next));
    EXPECT_TRUE(wheel.KillTimer(own));
    throw std::runtime_error("broken");
  });
  next = Add('n', 1);
  Add('z', 1);
  EXPECT_EQ(Update(1), "k");  // the timer after the removed one waits for the next update
  EXPECT_EQ(lines.Count("broken"), 1u);
  EXPECT_EQ(Update(0), "z");
}

TEST_F(TimerWheelTest, UpdatesItselfUntilProgramQuits) {
  wheel.Start(true);
  // The interval equals one default frame of the test clock, so the timer fires once per frame.
  Add('a', 0.125f, true);
  clock.Frames(3);
  EXPECT_EQ(fired, "aaa");
  TimerWheel::OnApplicationQuit();
  clock.Frames(3);
  EXPECT_EQ(fired, "aaa");
}

}  // namespace
}  // namespace qorv
