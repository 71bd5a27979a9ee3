/*
 * Holds the frame times and the time scale in one shared State and asks the installed ClockSource
 * for the real time and the date. Advance() derives the scaled step from the real one and adds it
 * to the game time, so readers see constant values between two calls. Real() and Utc() read the
 * source anew on each call.
 */
#include "foundation/time/Clock.h"

#include <time.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>

#include "foundation/time/DateTime.h"
#include "foundation/time/TimeZone.h"

namespace qorv {

namespace {

class DeviceClock final : public ClockSource {
 public:
  double Real() const override { return SinceBoot() - m_start; }
  DateTime Utc() const override {
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, TimeSpan::c_ticksPerSecond>>;
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return DateTime(DateTime::c_epochTicks + std::chrono::duration_cast<Ticks>(sinceEpoch).count(), DateTimeKind::Utc) +
           m_ahead;
  }

 private:
  // std::chrono::steady_clock stops while the device is suspended.
  static double SinceBoot() {
    timespec now{};
    ::clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
  }

  // Tests set QORV_CLOCK_AHEAD to a number of seconds, to choose the date for themselves and for child processes.
  static TimeSpan Ahead() {
    // An unset variable or text that is not a number gives 0. The value is read once, when the
    // clock is created, and shifts Utc() but not Real().
    const char* seconds = std::getenv("QORV_CLOCK_AHEAD");
    return TimeSpan::FromSeconds(seconds ? std::atoi(seconds) : 0);
  }

  const double m_start = SinceBoot();
  const TimeSpan m_ahead = Ahead();
};

// Created on first use, through The(), so Real() counts from the first access to the clock state.
DeviceClock& Device() {
  static DeviceClock clock;
  return clock;
}

struct State {
  ClockSource* source = &Device();
  double game = 0;
  float step = 0;
  float realStep = 0;
  float scale = 1;
  uint64_t frame = 0;
};

State& The() {
  static State state;
  return state;
}

}  // namespace

double Clock::Game() {
  return The().game;
}
float Clock::Step() {
  return The().step;
}
float Clock::RealStep() {
  return The().realStep;
}
float Clock::Scale() {
  return The().scale;
}
void Clock::SetScale(float a_scale) {
  // Negative scales become 0, so that game time cannot run backwards.
  The().scale = std::max(a_scale, 0.0f);
}
uint64_t Clock::Frame() {
  return The().frame;
}
double Clock::Real() {
  return The().source->Real();
}
DateTime Clock::Utc() {
  return The().source->Utc();
}
DateTime Clock::Local() {
  return Utc().ToLocal();
}
TimeSpan Clock::Zone() {
  return TimeZone::Local().OffsetAt(Utc().Ticks());
}

ClockSource& Clock::Source() {
  return *The().source;
}

// Only the game time is reset. Scale, steps and frame number keep their values.
void Clock::Install(ClockSource* a_source) {
  State& state = The();
  state.source = a_source ? a_source : &Device();
  state.game = state.source->Real();
}

void Clock::BeginFrame() {
  ++The().frame;
}
void Clock::Advance(float a_realStep) {
  State& state = The();
  state.realStep = a_realStep;
  // At scale 0.5, a real step of 0.02 s adds 0.01 s. A new scale first takes effect here, not in
  // the step already published.
  state.step = a_realStep * state.scale;
  state.game += state.step;
}

}  // namespace qorv
