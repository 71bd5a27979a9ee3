/*
 * Checks three kinds of timers, each with its own source of time. Timer and TimedCounter use the
 * UTC clock of the device and can be read from JSON. TimerAbsolute and TimerPausable follow frame
 * time, and only the latter stops while TimeManager is paused. The test clock drives both: Pass()
 * and SetUtc() move the device time, Frames() the frame time.
 */
#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/text/String_Extension.h"
#include "platform/timers/FrameTimers.h"
#include "platform/timers/TimeManager.h"
#include "platform/timers/TimedCounter.h"
#include "platform/timers/Timer.h"
#include "serialization/json/QSJsonReader.h"

namespace qorv {
namespace {

struct Timers : testing::Test {
  TestClock clock;
};

TEST_F(Timers, UsesDeviceClock) {
  const Timer timer(TimeSpan::FromSeconds(8));
  EXPECT_EQ(timer.GetRemainingPercentage(), 0);
  clock.Pass(2);
  EXPECT_EQ(timer.GetRemainingPercentage(), 0.25f);
  EXPECT_EQ(timer.GetRemainingTime(), TimeSpan::FromSeconds(6));
  // The argument is the remaining time that still counts as complete: with 6 seconds left, 5.9 is
  // too little and 6.0 is enough.
  EXPECT_FALSE(timer.IsComplete(5.9f));
  EXPECT_TRUE(timer.IsComplete(6.0f));
  clock.Pass(6);
  EXPECT_TRUE(timer.IsComplete());
  EXPECT_EQ(timer.GetRemainingTime(), TimeSpan());
  EXPECT_EQ(timer.GetRemainingPercentage(), 1);

  // Start plus the greatest TimeSpan would overflow, so the end must be limited to a far date
  // instead of wrapping into the past.
  for (const DateTime& start : {clock.Utc(), clock.Utc() + TimeSpan::FromDays(9)}) {
    const Timer endless(start, TimeSpan(INT64_MAX));
    EXPECT_FALSE(endless.IsComplete());
    EXPECT_GT(endless.GetRemainingTime(), TimeSpan::FromDays(365 * 7000));
  }

  Timer cut(TimeSpan::FromSeconds(8));
  cut.ForceComplete();
  EXPECT_TRUE(cut.IsComplete());
  EXPECT_EQ(cut.GetRemainingPercentage(), 1);
}

TEST_F(Timers, ReadsTimerFromPlayerData) {
  // The start is in milliseconds since 1970, so 1000.0 is one second. The m_length inside "other"
  // must be skipped with its object.
  QSJsonReader reader(R"({"m_startTime": 1000.0, "other": {"m_length": 1}, "m_length": "1.02:03:04.5"})");
  const Timer timer(reader);
  EXPECT_EQ(timer.StartTime(), DateTime(1970, 1, 1, 0, 0, 1));
  EXPECT_EQ(timer.Length(), TimeSpan(1, 2, 3, 4, 500));
  const std::string text = ToJson(timer).ToText();  // the same format as in messages
  EXPECT_EQ(text, R"({"m_startTime":1000.0,"m_length":"1.02:03:04.5000000"})");
  EXPECT_EQ(FromJson<Ref<Timer>>(text)->EndTime(), timer.EndTime());

  QSJsonReader days(R"({"m_length": "3"})");
  // A length of "3" means three days, and without a start the timer begins at 1970-01-01.
  EXPECT_EQ(Timer(days).EndTime(), DateTime(1970, 1, 4));
  for (const char* text : {R"({"m_startTime": 1000})", R"({"m_length": "soon"})", R"({"m_length": null})"}) {
    QSJsonReader wrong(text);
    // The braces matter: Timer(wrong) as a statement would declare a new variable named `wrong`.
    EXPECT_THROW(Timer{wrong}, JsonError) << text;
  }
}

TEST_F(Timers, StopsOnlyPausableTimersDuringPause) {
  // Works without a TimeManager and must not create one.
  TimerAbsolute early(1, true);
  EXPECT_FALSE(TimeManager::HasInstance());
  TimeManager* manager = TimeManager::Instance();
  clock.Frames(1);
  TimerAbsolute real(1, true);
  TimerPausable pausable(1, true);
  manager->SetIsPaused(true);
  // Pauses are counted: after two requests, one release still leaves the game paused.
  manager->SetIsPaused(true);
  manager->SetIsPaused(false);
  clock.Frames(4, 0.25f);
  EXPECT_EQ(real.NormalizedTime(), 1);
  EXPECT_EQ(pausable.ElapsedTime(), 0);
  manager->SetIsPaused(false);
  clock.Frames(4, 0.25f);
  // The remaining time goes below 0 once the timer is overdue: 1 - 2 = -1.
  EXPECT_EQ(real.RemainingTime(), -1);
  EXPECT_EQ(pausable.RemainingTime(), 0);
  // One default frame of 0.125 plus eight frames of 0.25.
  EXPECT_EQ(early.ElapsedTime(), 2.125f);

  pausable.Delay(0.5f);
  EXPECT_FALSE(pausable.IsUp());
  pausable.Reset(0);
  // A length of 0 counts as finished, where elapsed time by length would be 0 / 0.
  EXPECT_EQ(pausable.NormalizedTime(), 1);
}

TEST_F(Timers, KeepsAbsoluteTimerRunningExactlyAtEnd) {
  TimeManager::Instance();
  TimerAbsolute absolute(1, true);
  TimerPausable pausable(1, true);
  clock.Frames(4, 0.25f);
  EXPECT_TRUE(absolute.IsUp());
  // Exactly at the end the two classes differ: the absolute timer is up and still running, the
  // pausable one is not running.
  EXPECT_TRUE(absolute.CheckRunning());
  EXPECT_TRUE(pausable.IsUp());
  EXPECT_FALSE(pausable.CheckRunning());
  EXPECT_FALSE(pausable.IsUp());  // CheckRunning has disabled it

  absolute.Reset();
  pausable.Reset();
  // Invalidate() makes a timer due at once, which gives the same results as reaching the end
  // exactly.
  absolute.Invalidate();
  pausable.Invalidate();
  EXPECT_TRUE(absolute.IsUp());
  EXPECT_TRUE(absolute.CheckRunning());
  EXPECT_TRUE(pausable.IsUp());
  EXPECT_FALSE(pausable.CheckRunning());
  clock.Frames(1);
  EXPECT_FALSE(absolute.CheckRunning());
}

TEST_F(Timers, IncreasesWeeklyCounter) {
  clock.SetUtc(DateTime(2026, 3, 7, 18, 0, 0));
  TimedCounter weekly(0, 7, 5);
  EXPECT_EQ(weekly.CounterValue(), 3);
  EXPECT_EQ(weekly.GetRemainingTime(), TimeSpan::FromHours(6));
  const auto seconds = static_cast<float>(weekly.GetRemainingTime().TotalSeconds());
  EXPECT_EQ(String_Extension::FormatTime(seconds, false), "6:00:00");
  EXPECT_EQ(String_Extension::FormatTime(seconds, true), "6h 00m");

  clock.SetUtc(DateTime(2026, 3, 8));
  EXPECT_EQ(weekly.CounterValue(), 3);  // exactly at the end of the period
  // A period ends only after its last moment, so one more millisecond raises the counter.
  clock.Pass(0.001);
  EXPECT_EQ(weekly.CounterValue(), 4);
  weekly.UpdateMaxCount(9);
  EXPECT_EQ(weekly.CounterValue(), 4);
  weekly.UpdateMaxCount(3);
  // The counter wraps at the maximum: 4 modulo 3 is 1.
  EXPECT_EQ(weekly.CounterValue(), 1);
}

TEST_F(Timers, ReadsCounterFromServerData) {
  clock.SetUtc(DateTime(2026, 3, 7, 18, 0, 0));
  auto weekly =
      FromJson<Ref<TimedCounter>>(R"({"m_startTime": "2026-02-15T00:00:00Z", "m_endTime": "2026-02-22T00:00:00Z",
                                                "m_counter": 4, "m_length": 7, "m_counterMax": 5})");
  // Two more periods have ended, on February 22 and March 1, so 4 + 2 = 6, and modulo 5 this is 1.
  // The current one ends on March 8.
  EXPECT_EQ(weekly->CounterValue(), 1);
  EXPECT_EQ(weekly->GetRemainingTime(), TimeSpan::FromHours(6));
}

TEST_F(Timers, KeepsCounterWithoutPeriodOrMaximum) {
  for (const char* text :
       {R"({"m_counter": 4})", R"({"m_counter": 4, "m_length": 7})", R"({"m_counter": 4, "m_counterMax": 5})"}) {
    auto counter = FromJson<Ref<TimedCounter>>(text);
    EXPECT_EQ(counter->CounterValue(), 4) << text;
    // A maximum of 0 means no wrapping, since a modulo by 0 is undefined.
    counter->UpdateMaxCount(0);
    EXPECT_EQ(counter->CounterValue(), 4) << text;
  }
}

}  // namespace
}  // namespace qorv
