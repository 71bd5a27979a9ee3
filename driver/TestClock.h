// A clock that advances only through FrameLoop::Step, Pass and SetUtc. Active while the object exists. Starts at 1000
// seconds, because many places treat 0 as "never", and on 2020-01-01 UTC. Time budgets never run out, since no time
// passes within a frame. Other threads may read it.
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

  // Runs `a_count` frames of `a_seconds` each.
  static void Frames(int a_count, float a_seconds = 0.125f) {
    for (int i = 0; i < a_count; ++i) FrameLoop::Step(a_seconds);
  }

 private:
  std::atomic<double> m_real = 1000;
  std::atomic<int64_t> m_utc = DateTime(2020, 1, 1, DateTimeKind::Utc).Ticks();
};

}  // namespace qorv
