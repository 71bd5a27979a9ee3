// A clock that a test turns by hand: it moves only by FrameLoop::Step and when told. Installed while it lives. Starts
// at 1000 s, since 0 means "never" in many places, on 2020-01-01 in UTC. No time budget ever runs out under it. Other
// threads may look at it.
#pragma once

#include <atomic>

#include "engine/frame/FrameLoop.h"
#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"
#include "foundation/time/TimeZone.h"

namespace qorv {

class TestClock : public ClockSource {
 public:
  TestClock() {
    TimeZone::SetLocal(TimeZone::Fixed(TimeSpan()));
    Clock::Install(this);
  }
  ~TestClock() override { Clock::Install(nullptr); }
  TestClock(const TestClock&) = delete;
  TestClock& operator=(const TestClock&) = delete;

  double Real() const override { return m_real; }
  DateTime Utc() const override { return DateTime(m_utc, DateTimeKind::Utc); }
  void Pass(double a_seconds) override {
    m_real += a_seconds;
    m_utc += TimeSpan::FromSeconds(a_seconds).Ticks();
  }

  void SetUtc(DateTime a_utc) { m_utc = a_utc.Ticks(); }
  static void SetZone(TimeSpan a_fromUtc) { TimeZone::SetLocal(TimeZone::Fixed(a_fromUtc)); }

  // So many frames of that length.
  static void Frames(int a_count, float a_seconds = 0.125f) {
    for (int i = 0; i < a_count; ++i) FrameLoop::Step(a_seconds);
  }

 private:
  std::atomic<double> m_real = 1000;
  std::atomic<int64_t> m_utc = DateTime(2020, 1, 1, DateTimeKind::Utc).Ticks();
};

}  // namespace qorv
