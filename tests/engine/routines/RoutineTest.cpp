/*
 * Pins down when routines start, resume and end. A routine is started on a Host component, runs at
 * once up to its first wait, and is then resumed by the frames that TestClock produces. Its steps
 * and the destruction of its locals are written to one log, so the expected lists check order as
 * well as content. A frame lasts 0.125 seconds here: a wait of 5 seconds ends in frame 40. The
 * later tests step routines by hand with Stepper, without regard to their waits.
 */
#include "engine/routines/Routine.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>

#include "driver/TestClock.h"
#include "engine/frame/MainThread.h"
#include "engine/routines/Operation.h"
#include "engine/scene/Scenes.h"
#include "foundation/types/Describe.h"

namespace qorv {

using testing::ElementsAre;
using testing::IsEmpty;

using Log = std::vector<std::string>;

// Component that the routines run on. It counts its late updates, and a test can run code of its
// own in OnFrame through the onFrame hook.
class Host : public Component {
  QORV_TYPE(Host, Component)
 public:
  void OnLateFrame() override { ++lateFrames; }
  void OnFrame() override {
    if (onFrame) onFrame();
  }
  Routine Count(int a_frames) {
    for (int i = 0; i < a_frames; ++i) {
      co_await NextFrame();
      ++counted;
    }
  }
  int lateFrames = 0;
  int counted = 0;
  std::function<void()> onFrame;
};
// Makes Count available by name, which Call relies on.
QORV_DESCRIBE(Host) {
  QORV_METHODS(Count);
}

// Records when the local variables of a routine are destroyed.
struct Scope {
  Scope(Log& a_log, std::string a_name) : log(a_log), name(std::move(a_name)) {}
  // A copy would record the same end twice.
  Scope(const Scope&) = delete;
  ~Scope() { log.push_back(name); }
  Log& log;
  std::string name;
};

struct RoutineTest : testing::Test {
  TestClock clock;
  Log log;
  Host* host = SceneObject::New("host")->Add<Host>();

  // Returns the entries so far and empties the log, so the next check sees new ones only.
  Log TakeLog() { return std::exchange(log, {}); }
  void Note(std::string a_what) { log.push_back(std::move(a_what)); }

  // Records its name at each step.
  Routine Steps(std::string a_name, int a_frames) {
    // Steps("a", 2) records a0 at the start, then a1 and a2 in the next two frames. With 0 frames
    // it ends without waiting.
    for (int i = 0; i <= a_frames; ++i) {
      if (i > 0) co_await NextFrame();
      Note(a_name + std::to_string(i));
    }
  }
  Routine Sleeps(std::string a_name, Wait a_wait) {
    // Recorded whether the routine finishes or is stopped. The bare name is recorded only after
    // the wait, so "end of x" without "x" means that the routine was stopped.
    Scope scope(log, "end of " + a_name);
    co_await std::move(a_wait);
    Note(a_name);
  }
  Routine Fails(int a_frames) {
    // With 0 frames the exception is thrown while the routine is being started, otherwise when it
    // is resumed.
    if (a_frames > 0) co_await NextFrame();
    throw std::runtime_error("on purpose");
  }
};

TEST_F(RoutineTest, WaitsForTimeAndFrames) {
  // The lambda needs a name, since the routine reaches the captures through the lambda object. A
  // temporary one would be gone when the routine resumes.
  auto routine = [&]() -> Routine {
    co_await Seconds(5);
    co_await NextFrame();
    co_await EndOfFrame();
    Note(std::to_string(host->lateFrames));
  };
  RoutineHandle handle = host->Start(routine());
  clock.Frames(40);
  EXPECT_TRUE(handle.Running());
  clock.Frames(1);
  EXPECT_FALSE(handle.Running());
  // The time is up in frame 40, NextFrame leads to frame 41, and EndOfFrame continues there after
  // OnLateFrame has counted it.
  EXPECT_THAT(log, ElementsAre("41"));
}

TEST_F(RoutineTest, EndsWhenHiddenButNotWhenDisabled) {
  RoutineHandle handle = host->Start(Sleeps("sleeper", Seconds(5)));
  // Disabling the component leaves its routines running. Only hiding the object ends them.
  host->SetEnabled(false);
  clock.Frames(20);
  EXPECT_TRUE(handle.Running());
  host->Owner().SetActive(false);
  EXPECT_FALSE(handle.Running());
  // On a hidden object not even the first step runs, so "hidden0" is missing from the log.
  EXPECT_FALSE(host->Start(Steps("hidden", 1)));
  host->Owner().SetActive(true);
  // Longer than the 5 seconds of the wait, which shows that showing the object again does not
  // revive the routine.
  clock.Frames(60);
  EXPECT_THAT(log, ElementsAre("end of sleeper"));
}

TEST_F(RoutineTest, RunsFirstStepImmediately) {
  // The routine has ended before Start returns, so the handle is false.
  EXPECT_FALSE(host->Start(Steps("short", 0)));
  EXPECT_THAT(TakeLog(), ElementsAre("short0"));
  // A routine that is started in OnFrame resumes in the next frame.
  host->onFrame = [&] {
    host->onFrame = nullptr;
    host->Start(Steps("framed", 1));
  };
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), ElementsAre("framed0"));
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), ElementsAre("framed1"));
}

TEST_F(RoutineTest, ResumesInNextFrameAfterStartInInbox) {
  MainThread::Post([&] {
    host->Start(Steps("a", 1));
    // The wait is far shorter than a frame, but it must not end in the frame in which it began.
    host->Start(Sleeps("b", Seconds(0.01f)));
  });
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), ElementsAre("a0"));
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), ElementsAre("a1", "b", "end of b"));
}

TEST_F(RoutineTest, ResumesInOrderOfStart) {
  Host* other = SceneObject::New("other")->Add<Host>();
  // Two frames of 0.125 seconds, so it is due together with the second steps of the others.
  other->Start(Sleeps("slept", Seconds(0.25f)));
  host->Start(Steps("a", 3));
  host->Start(Sleeps("real", RealSeconds(0.25f)));
  other->Start(Steps("b", 3));
  clock.Frames(1);
  TakeLog();
  clock.Frames(1);
  // Neither the kind of wait nor the component matters for the order, only which routine was
  // started first.
  EXPECT_THAT(TakeLog(), ElementsAre("slept", "end of slept", "a2", "real", "end of real", "b2"));
}

TEST_F(RoutineTest, DistinguishesGameTimeFromRealTime) {
  // Game time stands still from here on, while real time goes on.
  Clock::SetScale(0);
  host->Start(Sleeps("game", Seconds(1)));
  host->Start(Sleeps("real", RealSeconds(1)));
  clock.Frames(7);
  EXPECT_THAT(log, IsEmpty());
  // The eighth frame completes one real second.
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), ElementsAre("real", "end of real"));
  clock.Frames(100);
  EXPECT_THAT(log, IsEmpty());
}

TEST_F(RoutineTest, WaitsTwoFramesForTwoFrameEnds) {
  auto routine = [&]() -> Routine {
    co_await EndOfFrame();
    Note("first");
    // The end of the current frame is already being handled, so this waits for the end of the next
    // one.
    co_await EndOfFrame();
    Note("second");
  };
  host->Start(routine());
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), ElementsAre("first"));
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), ElementsAre("second"));
}

TEST_F(RoutineTest, ChecksConditionImmediatelyThenOncePerFrame) {
  int left = 3;
  auto routine = [&]() -> Routine {
    // Waits as long as the condition holds. From 3, the check at the start leaves 2 and frame 1
    // leaves 1. Frame 2 reaches 0 and the routine goes on.
    co_await While([&] { return --left > 0; });
    Note("done");
  };
  host->Start(routine());
  EXPECT_EQ(left, 2);
  clock.Frames(1);
  EXPECT_EQ(left, 1);
  EXPECT_THAT(log, IsEmpty());
  clock.Frames(1);
  EXPECT_THAT(log, ElementsAre("done"));
  // The first check gives 0 at once, so the routine finishes without a frame.
  left = 1;
  host->Start(routine());
  EXPECT_THAT(log, ElementsAre("done", "done"));
}

TEST_F(RoutineTest, WaitsForOperationsAndOtherRoutines) {
  Ref<Operation> operation = New<Operation>();
  RoutineHandle work = host->Start(Steps("work", 2));
  host->Start(Sleeps("operation", Done(operation)));
  host->Start(Sleeps("routine", Done(work)));
  // An empty handle has nothing to wait for, yet the routine resumes in the next frame and not
  // immediately.
  host->Start(Sleeps("nothing", Done(RoutineHandle())));
  TakeLog();
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), ElementsAre("work1", "nothing", "end of nothing"));
  operation->Finish();
  clock.Frames(1);
  // The end of "work" resumes its waiter on the spot, ahead of "operation", which was started
  // earlier.
  EXPECT_THAT(TakeLog(), ElementsAre("work2", "routine", "end of routine", "operation", "end of operation"));

  work = host->Start(Steps("work", 9));
  host->Start(Sleeps("routine", Done(work)));
  TakeLog();
  work.Stop();
  // Stopping a routine also resumes those that wait for it, without a frame in between.
  EXPECT_THAT(TakeLog(), ElementsAre("routine", "end of routine"));
}

TEST_F(RoutineTest, WaitsForChildRoutineAndStopsIt) {
  auto parent = [&]() -> Routine {
    Scope scope(log, "end of parent");
    // A child that ends in its first step costs the parent no frame.
    co_await qorv::Run(Steps("short", 0));
    Note("on at once");
    co_await qorv::Run(Steps("child", 1));
    Note("after child");
    co_await qorv::Run(Sleeps("sleeper", Seconds(9)));
  };
  RoutineHandle handle = host->Start(parent());
  EXPECT_THAT(TakeLog(), ElementsAre("short0", "on at once", "child0"));
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), ElementsAre("child1", "after child"));
  handle.Stop();
  // The child is destroyed before the locals of the parent that waits for it.
  EXPECT_THAT(TakeLog(), ElementsAre("end of sleeper", "end of parent"));
}

TEST_F(RoutineTest, StopDestroysLocalsImmediatelyOrAtNextWait) {
  RoutineHandle other = host->Start(Sleeps("other", Seconds(9)));
  RoutineHandle own;
  auto routine = [&]() -> Routine {
    Scope scope(log, "end of own");
    co_await NextFrame();
    // Ends the other routine immediately. The calling one cannot be destroyed while it runs, so it
    // goes on to its next wait.
    host->StopAll();
    Note("runs on");
    own.Stop();
    co_await NextFrame();
    Note("never");
  };
  own = host->Start(routine());
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), ElementsAre("end of other", "runs on", "end of own"));
  EXPECT_FALSE(own.Running() || other.Running());
  // Stopping a routine that has ended does nothing.
  own.Stop();
}

// The routine hides its own object, after which it cannot start another routine.
TEST_F(RoutineTest, EndsAtNextWaitAfterHidingItsObject) {
  auto routine = [&]() -> Routine {
    co_await NextFrame();
    host->Owner().SetActive(false);
    // The child would record "child0" even without a wait, so the empty log shows that it was not
    // started.
    co_await qorv::Run(Steps("child", 0));
    Note("never");
  };
  host->Start(routine());
  clock.Frames(3);
  EXPECT_THAT(log, IsEmpty());
}

// The captures of the condition are stored in the routine that it ends.
TEST_F(RoutineTest, ConditionCanEndItsOwnRoutine) {
  auto routine = [&]() -> Routine {
    Scope scope(log, "end");
    bool first = true;
    co_await While([&] {
      // The check at the start just clears the flag. The one in frame 1 hides the object in the
      // middle of the condition, which must still be able to finish.
      if (!first) host->Owner().SetActive(false);
      first = false;
      return !first;
    });
    Note("never");
  };
  host->Start(routine());
  clock.Frames(1);
  EXPECT_THAT(log, ElementsAre("end"));
}

TEST_F(RoutineTest, DoesNotResumeWhileObjectIsBeingHidden) {
  // A child of the host object, so hiding the host hides both.
  Host* other = SceneObject::New("other", &host->Owner())->Add<Host>();
  RoutineHandle awaited = other->Start(Steps("awaited", 9));
  auto stopper = [&](RoutineHandle a_victim) -> Routine {
    // Stops the victim when the routine holding this struct is destroyed, that is, in the middle
    // of ending the other routines.
    struct Stops {
      RoutineHandle victim;
      ~Stops() { victim.Stop(); }
    } stops{a_victim};
    co_await Seconds(9);
  };
  other->Start(stopper(awaited));
  host->Start(Sleeps("waiter", Done(awaited)));
  TakeLog();
  host->Owner().SetActive(false);
  // "waiter" itself is missing: the end of the awaited routine must not resume a routine whose own
  // object is being hidden.
  EXPECT_THAT(log, ElementsAre("end of waiter"));
  host->Owner().SetActive(true);
  awaited = host->Start(Steps("awaited", 9));
  host->Start(stopper(awaited));
  host->Start(Sleeps("waiter", Done(awaited)));
  TakeLog();
  // The same holds if the routines belong to one component and are stopped together.
  host->StopAll();
  EXPECT_THAT(log, ElementsAre("end of waiter"));
}

// A division by zero can result in NaN. In the sorted list of times, it would block the other routines.
TEST_F(RoutineTest, TreatsNanAsNextFrame) {
  // Comparisons with NaN are false, so it has no proper place in an ordered list.
  const float none = std::numeric_limits<float>::quiet_NaN();
  host->Start(Sleeps("a", Seconds(0.125f)));
  host->Start(Sleeps("none", Seconds(none)));
  host->Start(Sleeps("real", RealSeconds(none)));
  host->Start(Sleeps("b", Seconds(0.25f)));
  const Ref<SceneObject> early = SceneObject::New("early"), late = SceneObject::New("late");
  // Delayed destruction has to cope with NaN as well.
  Destroy(early.Get(), none);
  Destroy(late.Get(), 0.25f);
  clock.Frames(3);
  std::erase_if(log, [](const std::string& a) { return a.starts_with("end"); });
  // The first three are due in frame 1, in order of start, and "b" follows in frame 2.
  EXPECT_THAT(TakeLog(), ElementsAre("a", "none", "real", "b"));
  EXPECT_FALSE(early || late);
}

// A screen that ends with its scene was not closed by the player, so routines must not continue as if it was.
TEST_F(RoutineTest, DoesNotResumeWhileSceneOrProgramEnds) {
  // The handle and the name are taken by value, so they are stored in the routine and outlive this
  // call.
  const auto wait = [this](RoutineHandle a_screen, std::string a_name) -> Routine {
    co_await Done(a_screen);
    Note(a_name + " goes on in " + Scenes::ActiveName());
  };
  Scenes::SetSource([](const std::string&) { return Scenes::Trees(); });
  const auto show = [&] { return SceneObject::New("screen")->Add<Host>()->Start(Sleeps("screen", Seconds(100))); };
  RoutineHandle screen = show();
  SceneObject::New("mission")->Add<Host>()->Start(wait(screen, "mission"));
  // The host survives the change of scene, while the mission object goes with the old one.
  host->Owner().KeepAcrossScenes();
  host->Start(wait(screen, "manager"));
  Scenes::Load("next");
  clock.Frames(1);
  // The manager resumes once the new scene is active. The mission must not resume, although the
  // screen it waits for has ended.
  EXPECT_THAT(TakeLog(), ElementsAre("end of screen", "manager goes on in next"));

  screen = show();
  host->Start(wait(screen, "manager"));
  // Ends the program, after which not even the kept manager may go on.
  FrameLoop::Finish();
  EXPECT_THAT(TakeLog(), ElementsAre("end of screen"));
}

TEST_F(RoutineTest, ExceptionEndsOnlyItsRoutine) {
  RoutineHandle failing = host->Start(Fails(1));
  host->Start(Sleeps("waiter", Done(failing)));
  host->Start(Steps("other", 1));
  // The exception does not leave Start. It ends the routine, and the handle is false.
  EXPECT_FALSE(host->Start(Fails(0)));
  auto badCondition = [&]() -> Routine {
    Scope scope(log, "end of condition");
    bool first = true;
    // The first check succeeds and the second one throws. The trailing true merely gives the
    // throwing expression the type bool.
    co_await While([&] { return std::exchange(first, false) || (throw std::runtime_error("condition"), true); });
  };
  host->Start(badCondition());
  TakeLog();
  clock.Frames(1);
  EXPECT_FALSE(failing.Running());
  // The exceptions in frame 1 do not keep the other routines from running, and a waiter resumes
  // after a failure too.
  EXPECT_THAT(log, ElementsAre("waiter", "end of waiter", "other1", "end of condition"));
}

TEST_F(RoutineTest, StepperIgnoresWaitsAndResumesInnermostRoutine) {
  auto inner = [&]() -> Routine {
    Note("inner 1");
    co_await Seconds(60);
    Note("inner 2");
  };
  auto outer = [&]() -> Routine {
    // Through runs the inner routine as a part of this one, so the stepper sees the waits of both
    // in turn.
    co_await Through(inner());
    Note("outer");
    co_await EndOfFrame();
    co_await Through(Fails(0));
  };
  Stepper stepper(outer());
  // Creating a stepper does not run the routine yet.
  EXPECT_THAT(log, IsEmpty());
  EXPECT_TRUE(stepper.Step());
  EXPECT_EQ(stepper.WaitsFor().GetKind(), Wait::Kind::Seconds);
  EXPECT_EQ(stepper.WaitsFor().Duration(), 60);
  std::vector<Stepper> moved;
  // Moving a stepper must keep the position of its routine.
  moved.push_back(std::move(stepper));
  // Skips the 60 seconds, finishes the inner routine and stops at EndOfFrame in the outer one.
  EXPECT_TRUE(moved[0].Step());
  EXPECT_THAT(log, ElementsAre("inner 1", "inner 2", "outer"));
  // Unlike in a started routine, the exception reaches the caller. The stepper counts as ended
  // afterwards.
  EXPECT_THROW(moved[0].Step(), std::runtime_error);
  EXPECT_TRUE(moved[0].Ended());
  EXPECT_FALSE(moved[0].Step());
}

// Runnable wraps routines in this way, which must not change their timing.
TEST_F(RoutineTest, WrappedRoutineKeepsItsTiming) {
  // Passes each wait of the inner routine on as its own, so the inner one resumes as if it had
  // been started directly.
  auto wrap = [](Routine a_routine) -> Routine {
    Stepper stepper(std::move(a_routine));
    while (stepper.Step()) co_await stepper.Wait();
  };
  int asked = 0;
  auto routine = [&]() -> Routine {
    co_await While([&] { return ++asked < 3; });
    Note("asked");
    co_await qorv::Run(Steps("child", 1));
    co_await Seconds(0.25f);
    Note("slept");
    co_await EndOfFrame();
    Note("end");
  };
  host->Start(wrap(routine()));
  EXPECT_EQ(asked, 1);
  // The condition is asked once at the start and once in each of the two frames. The third answer
  // ends the wait.
  clock.Frames(2);
  EXPECT_EQ(asked, 3);
  EXPECT_THAT(TakeLog(), ElementsAre("asked", "child0"));
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), ElementsAre("child1"));
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), IsEmpty());
  clock.Frames(1);
  // The 0.25 seconds begin in frame 3 and end in frame 5, whose end is still to come, so both
  // entries fall into that frame.
  EXPECT_THAT(TakeLog(), ElementsAre("slept", "end"));
}

// If a routine is stepped past its wait, the routine that it has started continues on its own until the first one ends.
TEST_F(RoutineTest, AbandonedRoutineContinues) {
  auto hurried = [&]() -> Routine {
    // The driver steps again in the next frame, long before the child has finished.
    co_await qorv::Run(Steps("child", 3));
    Note("hurried");
    co_await NextFrame();
  };
  auto driver = [&]() -> Routine {
    Stepper stepper(hurried());
    while (stepper.Step()) co_await NextFrame();
  };
  host->Start(driver());
  clock.Frames(1);
  // The driver was started first, so in frame 1 "hurried" comes before the second step of the
  // child.
  EXPECT_THAT(TakeLog(), ElementsAre("child0", "hurried", "child1"));
  clock.Frames(3);
  // In frame 2 the driver runs first and ends the hurried routine, which stops the child before it
  // can record "child2".
  EXPECT_THAT(TakeLog(), IsEmpty());
}

TEST_F(RoutineTest, StartsRoutineReturnedByMethod) {
  EXPECT_TRUE(host->Call("Count", 2));
  // An argument that cannot be converted to the parameter type, or an unknown name as below, makes
  // the call fail without starting anything.
  EXPECT_FALSE(host->Call("Count", "many"));
  EXPECT_FALSE(host->Call("Cuont", 2));
  clock.Frames(5);
  EXPECT_EQ(host->counted, 2);
}

// Thousands of routines that wait at the same time must not affect each other.
TEST_F(RoutineTest, HandlesManyRoutines) {
  std::vector<RoutineHandle> handles;
  // Spreads the waits over 1 to 7 frames: number 6 waits 0.875 seconds, number 7 again 0.125.
  for (int i = 0; i < 2000; ++i)
    handles.push_back(host->Start(Sleeps(std::to_string(i), Seconds(0.125f * (i % 7 + 1)))));
  // Stops those with even numbers, which are mixed with the others among the waits.
  for (int i = 0; i < 2000; i += 2) handles[i].Stop();
  TakeLog();
  clock.Frames(8);
  std::erase_if(log, [](const std::string& a) { return a.starts_with("end"); });
  // The odd half remains, and 8 frames cover the longest wait.
  EXPECT_EQ(log.size(), 1000u);
}

}  // namespace qorv
