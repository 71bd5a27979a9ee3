/*
 * Checks the frame loop: the order of its phases, the clocks, pauses, posted functions, messages
 * by name and the way it quits. Witness components note what happens to them in one shared log,
 * and the tests add lines of their own, so comparing the log with a list checks the order of
 * events. TakeLog returns the lines and empties the log; where its result is unused, it discards
 * the lines of the setup. Time passes only as the installed clock says, so steps and delays are
 * exact.
 */
#include "engine/frame/FrameLoop.h"

#include <stdexcept>
#include <thread>

#include "engine/frame/MainThread.h"
#include "engine/frame/Messages.h"
#include "engine/routines/Routine.h"
#include "engine/storage/Preferences.h"
#include "foundation/time/Stopwatch.h"
#include "foundation/types/Describe.h"
#include "tests/engine/scene/Witness.h"

namespace qorv {

using testing::ElementsAre;
using testing::IsEmpty;

class FirstWitness : public Witness {
  QORV_TYPE(FirstWitness, Witness)
 public:
  // The low number puts the frame hooks of this component before those of plain witnesses, even if
  // it was created last. Its start still follows the order of creation.
  static constexpr int c_frameOrder = -100;
  void Hear(const std::string& a_text) { Note("heard " + a_text); }
};
QORV_DESCRIBE(FirstWitness) {
  QORV_METHODS(Hear);
}

struct FrameTest : SceneTest {
  static void Log(std::string a_what) { Witness::s_log.push_back(std::move(a_what)); }
};

TEST_F(FrameTest, RunsStepsInFixedOrder) {
  using Part = FrameLoop::Phase;
  // The phases are registered in the reverse of the order in which they run, so the result cannot
  // come from the order of registration.
  for (auto [part, name] : {std::pair(Part::Drawing, "drawing"),
                            {Part::Layout, "layout"},
                            {Part::Animators, "animators"},
                            {Part::Pointers, "pointers"},
                            {Part::Inbox, "inbox"}}) {
    FrameLoop::Register(part, [name = name] { Log(name); });
  }
  // Within a phase, -1 runs before functions registered without a number.
  FrameLoop::Register(Part::Inbox, [] { Log("early inbox"); }, -1);
  // Throws before the other function of its phase, which must run all the same.
  FrameLoop::Register(Part::Animators, [] { throw std::runtime_error("stops nobody"); }, -1);
  Witness& witness = Live("w");
  auto routine = [](Wait a_wait, const char* a_name) -> Routine {
    co_await a_wait;
    Log(a_name);
  };
  witness.Start(routine(NextFrame(), "routine"));
  witness.Start(routine(EndOfFrame(), "end of frame"));
  // Destruction waits until the late hooks are done, so this component still starts and takes part
  // in the frame.
  Destroy(SceneObject::New("doomed")->Add<Witness>());
  MainThread::Post([] { Log("posted"); });
  SceneObject::New("first")->Add<FirstWitness>();
  TakeLog();
  clock.Frames(1);
  // Layout runs twice, before and after the routines that wait for the end of the frame, so their
  // changes can still be laid out before drawing.
  EXPECT_THAT(TakeLog(), ElementsAre("early inbox", "inbox", "posted", "started w", "started doomed", "started first",
                                     "pointers", "frame first", "frame w", "frame doomed", "routine", "animators",
                                     "late first", "late w", "late doomed", "disabled doomed", "destroyed doomed",
                                     "layout", "end of frame", "layout", "drawing"));
}

TEST_F(FrameTest, KeepsClocksConstantDuringFrame) {
  EXPECT_GE(Clock::Game(), 1000);
  Clock::SetScale(2);
  // At scale 2, a real step of 0.5 is a game step of 1. Game time goes from 1000 to 1001, real
  // time to 1000.5.
  clock.Frames(1, 0.5f);
  EXPECT_EQ(Clock::Step(), 1);
  EXPECT_EQ(Clock::RealStep(), 0.5f);
  EXPECT_EQ(Clock::Game(), 1001);
  EXPECT_EQ(Clock::Real(), 1000.5);
  EXPECT_EQ(Clock::Frame(), 1u);
  clock.SetUtc(DateTime(2021, 5, 6, 23, 0, 0, DateTimeKind::Utc));
  TestClock::SetZone(TimeSpan::FromHours(2));
  // 23:00 UTC plus two hours is 1:00 on the next day.
  EXPECT_EQ(Clock::Local(), DateTime(2021, 5, 7, 1, 0, 0));
  EXPECT_EQ(Clock::Zone(), TimeSpan::FromHours(2));

  Stopwatch watch = Stopwatch::Started();
  clock.Frames(2, 0.5f);
  watch.Stop();
  clock.Frames(1, 7);
  watch.Start();
  clock.Frames(1, 0.25f);
  // Two frames of 0.5 and one of 0.25 count. The 7 seconds passed while the watch was stopped.
  EXPECT_EQ(watch.Seconds(), 1.25);
}

// Only the date advances during a pause. The game clock neither counts the time nor catches up afterwards.
TEST_F(FrameTest, PauseStopsGameClockAndNotifiesShownComponents) {
  Witness& disabled = Live("disabled");
  // A disabled component is still told about the pause, while one whose object is inactive is not.
  disabled.SetEnabled(false);
  Live("hidden").Owner().SetActive(false);
  clock.Frames(1);
  TakeLog();
  FrameLoop::SetPaused(true);
  // The repeated call must have no effect; the log below holds each hook once.
  FrameLoop::SetPaused(true);
  const float before = Clock::Game();
  clock.Frames(10, 60);
  EXPECT_EQ(Clock::Game(), before);
  // One frame of 0.125 seconds and ten of 60 after the start at 1000.
  EXPECT_EQ(Clock::Real(), 1600.125);
  FrameLoop::SetFocus(true);  // some devices report the focus too early
  FrameLoop::SetPaused(false);
  EXPECT_THAT(TakeLog(), ElementsAre("unfocused disabled", "paused disabled", "resumed disabled", "focused disabled"));
  // The first step after a pause is 1/30, whatever the clock says, here 0.2. The next frame
  // measures the time again.
  clock.Frames(1, 0.2f);
  EXPECT_EQ(Clock::RealStep(), 1.0f / 30);
  clock.Frames(1, 0.25f);
  EXPECT_EQ(Clock::RealStep(), 0.25f);
}

TEST_F(FrameTest, SkipsPauseHookOfComponentsHiddenMeanwhile) {
  Witness& screen = Live("screen");
  Witness& popup = Live("popup");
  // The first of these hooks hides the popup while the pause is being announced. The popup is then
  // disabled and must get neither of the two hooks.
  screen.on["paused"] = screen.on["unfocused"] = [&](Witness&) { popup.Owner().SetActive(false); };
  TakeLog();
  FrameLoop::SetPaused(true);
  EXPECT_THAT(TakeLog(), ElementsAre("unfocused screen", "disabled popup", "paused screen"));
}

TEST_F(FrameTest, RunsPostedFunctionsInOrderInNextFrame) {
  std::thread([] {
    MainThread::Post([] { Log("one"); });
    MainThread::Post([] { throw std::runtime_error("stops nobody"); });
    MainThread::Post([] {
      Log(MainThread::IsCurrent() ? "two" : "elsewhere");
      // Posted while posted functions are running, so it waits for the next frame. A function that
      // posts itself again therefore cannot hold up a frame.
      MainThread::Post([] { Log("three"); });
    });
    Log(MainThread::IsCurrent() ? "main" : "other");
  }).join();
  EXPECT_THAT(TakeLog(), ElementsAre("other"));
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), ElementsAre("one", "two"));
  clock.Frames(1);
  EXPECT_THAT(TakeLog(), ElementsAre("three"));
}

#ifdef __SANITIZE_ADDRESS__
// The exceptions must be caught inside the thread, since one that left its function would end the
// process.
TEST_F(FrameTest, TestBuildsRefuseOtherThreadsInTheScene) {
  std::thread([] {
    EXPECT_THROW(SceneObject::New("made elsewhere"), std::logic_error);
    EXPECT_THROW(Preferences::Set("elsewhere", 1), std::logic_error);
  }).join();
}
#endif

TEST_F(FrameTest, MessagesReachEveryComponentThatHasTheMethod) {
  SceneObject* receiver = SceneObject::New("Receiver");
  receiver->Add<Witness>();
  receiver->Add<FirstWitness>();
  // Reactions are found by the note without the name of the owner, which the log adds: "heard
  // token" becomes "heard token Receiver". The plain Witness has no such method, so three
  // components give two lines.
  receiver->Add<FirstWitness>()->on["heard token"] = [](Witness&) { throw std::runtime_error("stops nobody"); };
  TakeLog();
  Messages::Send("Receiver", "Hear", "token");
  EXPECT_THAT(TakeLog(), ElementsAre("heard token Receiver", "heard token Receiver"));
  // An unknown method and an unknown receiver are both ignored without an exception.
  Messages::Send("Receiver", "Listen", "token");
  Messages::Send("Nobody", "Hear", "token");
  EXPECT_THAT(TakeLog(), IsEmpty());
}

TEST_F(FrameTest, QuitsByFrameOrderAndDestroysNewestFirst) {
  Witness& runner = *SceneObject::New("runner")->Add<FirstWitness>();
  runner.Owner().KeepAcrossScenes();
  Live("old");
  Live("hidden").Owner().SetActive(false);
  // An object created during the final destruction must not survive it, as the check for empty
  // roots at the end shows.
  Live("new").on["destroyed"] = [&](Witness&) { Live("too late"); };
  runner.on["quit"] = [&](Witness& a) {
    EXPECT_TRUE(FrameLoop::Quitting());
    // Destroying itself in its quit hook makes the runner the first to be destroyed, after the
    // quit hooks of all the others.
    Destroy(&a.Owner());
    Preferences::Set("quit", 1);
  };
  runner.on["destroyed"] = [&](Witness& a) {
    auto routine = []() -> Routine { co_await NextFrame(); };
    // A component that is being destroyed refuses new routines.
    EXPECT_FALSE(a.Start(routine()));
  };
  auto routine = []() -> Routine {
    // The 100 seconds never pass, so this destructor runs only because the routine is destroyed
    // together with its component.
    struct Scope {
      ~Scope() { Log("routine ended"); }
    } scope;
    co_await Seconds(100);
  };
  Scenes::Find("old")->Get<Witness>()->Start(routine());
  FrameLoop::Register(FrameLoop::Phase::Closing, [] { Log("closing"); });
  FrameLoop::Register(FrameLoop::Phase::Drawing, [] {
    TakeLog();
    // Quit only asks for the end: this function continues, and "drawn" comes before the first quit
    // hook.
    FrameLoop::Quit();
    Log("drawn");
  });
  FrameLoop::Run();
  FrameLoop::Finish();
  // The hidden object was inactive already, so it is destroyed without a "disabled" line.
  EXPECT_THAT(TakeLog(), ElementsAre("drawn", "quit new", "quit hidden", "quit old", "quit runner", "disabled runner",
                                     "destroyed runner", "disabled new", "destroyed new", "destroyed hidden",
                                     "disabled old", "routine ended", "destroyed old", "closing"));
  EXPECT_THAT(Scenes::Roots(), IsEmpty());
}

TEST_F(FrameTest, WaitsForSavingBeforeQuit) {
  int toSave = -1;  // until the pause, which starts the saving
  FrameLoop::WaitWhileSaving([&] { return toSave > 0; });
  Live("player").on["paused"] = [&](Witness&) { toSave = 3; };
  // The first frame asks to quit, which pauses the game, and the paused hook sets toSave to 3.
  // Paused frames then count down to 0, and only after that may the quit hooks run.
  FrameLoop::Register(FrameLoop::Phase::Drawing, [&] { FrameLoop::Paused() ? void(--toSave) : FrameLoop::Quit(); });
  Live("player").on["quit"] = [&](Witness&) { EXPECT_EQ(toSave, 0); };
  FrameLoop::Run();
  EXPECT_TRUE(FrameLoop::Quitting());
}

TEST_F(FrameTest, QuitsInTimeIfFramesAreSlowWhileSaving) {
  int frames = 0;
  // The saving never ends here, so a time limit must end the wait. With one second per frame it is
  // reached after three frames.
  FrameLoop::WaitWhileSaving([] { return true; });
  FrameLoop::Register(FrameLoop::Phase::Drawing, [&] {
    ++frames;
    clock.Pass(1);
  });
  FrameLoop::Quit();
  FrameLoop::Run();
  EXPECT_EQ(frames, 3);
}

TEST_F(FrameTest, QuitsNormallyAfterErrorWhileSaving) {
  // An error in this function ends the wait, and the quit hooks must still run.
  FrameLoop::WaitWhileSaving([]() -> bool { throw std::logic_error("saving failed"); });
  Live("player").on["quit"] = [](Witness&) { Log("quit"); };
  FrameLoop::Quit();
  FrameLoop::Run();
  EXPECT_THAT(TakeLog(), testing::Contains("quit"));
}

TEST_F(FrameTest, FramesThatAreNearlyOnTimeHaveEqualSteps) {
  struct : ClockSource {
    double Real() const override { return seconds; }
    DateTime Utc() const override { return {}; }
    double seconds = 0;
  } device;
  Clock::Install(&device);
  FrameLoop::SetTargetRate(30);
  std::vector<float> steps;
  FrameLoop::Register(FrameLoop::Phase::Drawing, [&] {
    steps.push_back(Clock::Step());
    const double delay = steps.size() % 2 ? 0.0002 : 0.0001;
    // Frames come 0.1 or 0.2 milliseconds late in turn, which must not show in the steps. The
    // fifth takes 0.1 seconds, far too long to be evened out, so the sixth step is about 0.1.
    device.seconds += steps.size() == 5 ? 0.1 : 1 / 30.0 + delay;
  });
  FrameLoop::Run(8);
  // The local clock is destroyed at the end of this test, so the one of the fixture must be back
  // in place before that.
  Clock::Install(&clock);
  constexpr float c_frame = 1 / 30.0f;
  EXPECT_THAT(steps,
              ElementsAre(0, c_frame, c_frame, c_frame, c_frame, testing::FloatNear(0.1f, 0.001f), c_frame, c_frame));
}

TEST_F(FrameTest, SleepsDuringLongPause) {
  int frames = 0, sleeps = 0;
  FrameLoop::Register(FrameLoop::Phase::Drawing, [&] {
    if (++frames == 1) FrameLoop::SetPaused(true);
    clock.Pass(1);
  });
  FrameLoop::Register(FrameLoop::Phase::Asleep, [&] {
    if (++sleeps == 3) FrameLoop::SetPaused(false);
  });
  // Paused frames are drawn at first, then the loop sleeps until the third call ends the pause.
  // Sleeps do not count towards the ten frames.
  FrameLoop::Run(10);
  EXPECT_EQ(frames, 10);
  EXPECT_EQ(sleeps, 3);
}

}  // namespace qorv
