// All time comes from here. Frame times are fixed for a whole frame; tests turn the clock by hand (TestClock).
#pragma once

#include <cstdint>

namespace qorv {

class DateTime;
class TimeSpan;

// Where the time comes from; the device's own clocks unless a test installs another.
class ClockSource {
 public:
  virtual ~ClockSource() = default;
  virtual double Real() const = 0;  // seconds since start, rising
  virtual DateTime Utc() const = 0;
  // A frame was stepped by hand and counts so many seconds. The device's clocks go on by themselves.
  virtual void Pass(double /*a_seconds*/) {}
};

class Clock {
 public:
  static float Game();      // scaled seconds
  static float Step();      // scaled seconds of this frame
  static float RealStep();  // unscaled
  static float Scale();
  static void SetScale(float a_scale);  // 0 stops game time only
  static uint64_t Frame();
  static double ExactGame();  // Game() before it is rounded, for what is added up over hours
  static double Real();       // read live
  static DateTime Utc();
  static DateTime Local();
  static TimeSpan Zone();  // what local time is ahead of UTC now

  static void Install(ClockSource* a_source);  // borrowed; none: the device's. Game() starts anew at its Real()

 private:
  friend class FrameLoop;
  static ClockSource& Source();
  static void BeginFrame();
  static void Advance(float a_realStep);
};

}  // namespace qorv
