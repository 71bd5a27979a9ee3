/*
 * Checks how Runnable starts, tracks and ends named routines. Run() takes a routine's first step
 * at once, and later steps follow with the frames of the test clock, so the counters below tell
 * exactly how many steps were taken. Names are tracked until a routine ends, fails, or is stopped
 * or cancelled.
 */
#include "platform/tasks/Runnable.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"

namespace qorv {

static Routine Count(int* a_count) {
  for (;;) {
    ++*a_count;
    co_await NextFrame();
  }
}
static Routine Once(int* a_count) {
  ++*a_count;
  co_return;
}

struct RunnableTest : testing::Test {
  TestClock clock;
};

TEST_F(RunnableTest, StopsAfterOneMoreStepAndCancelsImmediately) {
  int stopped[2] = {}, cancelled = 0;
  Runnable::Run(Count(&stopped[0]), "stop");
  Runnable::Run(Count(&stopped[1]), "stop");
  Runnable::Run(Count(&cancelled), "cancel");
  clock.Frames(1);
  EXPECT_EQ(Runnable::TrackedCount("stop"), 2);
  // Stop() drops the name at once, but each routine still takes one step: 1 in Run(), 1 in the
  // frame, 1 after Stop() makes 3. Cancel() allows no further step, which leaves 2.
  Runnable::Stop("stop");
  Runnable::Cancel("cancel");
  EXPECT_EQ(Runnable::TrackedCount("stop"), 0);
  clock.Frames(3);
  EXPECT_EQ(stopped[0], 3);
  EXPECT_EQ(stopped[1], 3);
  EXPECT_EQ(cancelled, 2);
}

TEST_F(RunnableTest, ReturnsEmptyHandleIfRoutineEnds) {
  int count = 0;
  // The routine ends within Run(), so there is nothing left to hold or track.
  EXPECT_FALSE(Runnable::Run(Once(&count), "once"));
  EXPECT_EQ(count, 1);
  EXPECT_EQ(Runnable::TrackedCount("once"), 0);
}

// Must run inside Run(): the list is null when no routine is executing, and it is dereferenced
// here without a test.
static Routine CopyNames(std::vector<std::string>* a_names) {
  *a_names = *Runnable::GetExecutingRunnables();
  co_return;
}
static Routine TellNames(std::vector<std::string>* a_outer, std::vector<std::string>* a_inner) {
  co_await NextFrame();
  Runnable::Run(CopyNames(a_inner), "inner");
  *a_outer = *Runnable::GetExecutingRunnables();
  // The exception must also remove "outer" from the executing names, or the list would not be null
  // afterwards.
  throw std::runtime_error("broken");
}

TEST_F(RunnableTest, TracksNamesOfNestedRoutines) {
  std::vector<std::string> outer, inner;
  Runnable::Run(TellNames(&outer, &inner), "outer");
  clock.Frames(2);
  EXPECT_EQ(inner, (std::vector<std::string>{"outer", "inner"}));
  EXPECT_EQ(outer, (std::vector<std::string>{"outer"}));
  EXPECT_EQ(Runnable::GetExecutingRunnables(), nullptr);
  EXPECT_EQ(Runnable::TrackedCount("outer"), 0);
}

TEST_F(RunnableTest, RaisesEventsAndRejectsRoutinesAfterQuitting) {
  int frames = 0, count = 0;
  std::vector<bool> pauses;
  Runnable::OnUpdate.Add(nullptr, [&] { ++frames; });
  Runnable::OnPause.Add(nullptr, [&](bool a_paused) { pauses.push_back(a_paused); });
  Runnable::Run(Count(&count));
  clock.Frames(2);
  EXPECT_GE(frames, 1);
  FrameLoop::SetPaused(true);
  clock.Frames(1);
  FrameLoop::SetPaused(false);
  clock.Frames(1);
  EXPECT_EQ(pauses, (std::vector<bool>{true, false}));

  const int before = count;
  // Advances the routines by one step without a frame.
  Runnable::Get().PulseRunnables();
  EXPECT_EQ(count, before + 1);

  FrameLoop::Quit();
  FrameLoop::Finish();
  // After quitting not even the first step is taken, so `count` stays the same.
  EXPECT_FALSE(Runnable::Run(Count(&count)));
  EXPECT_EQ(count, before + 1);
}

}  // namespace qorv
