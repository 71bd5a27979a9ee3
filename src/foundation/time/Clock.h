// The source of all times in the program. Frame times do not change during a frame. Tests advance the clock manually
// (TestClock).
#pragma once

#include <cstdint>

namespace qorv {

class DateTime;
class TimeSpan;

// Provides the times for Clock: the device's clocks, unless a test installs its own.
class ClockSource {
 public:
  virtual ~ClockSource() = default;
  virtual double Real() const = 0;  // seconds since the start, also while the device is suspended; never decreases
  virtual DateTime Utc() const = 0;
  // Called when a frame was advanced manually by that many seconds. Test clocks advance then; the device's clock
  // ignores the call.
  virtual void Pass(double /*a_seconds*/) {}
};

class Clock {
 public:
  static double Game();     // scaled seconds, constant during a frame
  static float Step();      // scaled duration of this frame in seconds
  static float RealStep();  // unscaled duration of this frame in seconds
  static float Scale();
  static void SetScale(float a_scale);  // 0 stops game time, but not real time
  static uint64_t Frame();
  static double Real();  // seconds, not constant during a frame
  static DateTime Utc();
  static DateTime Local();
  static TimeSpan Zone();  // the current offset of local time from UTC

  // Installs a source, which must outlive its use, or the device's clocks for null. Game() restarts at the source's
  // Real().
  static void Install(ClockSource* a_source);

 private:
  friend class FrameLoop;
  static ClockSource& Source();
  static void BeginFrame();
  static void Advance(float a_realStep);
};

}  // namespace qorv
