// All time comes from here. Frame times are fixed for a whole frame; tests turn the clock by hand.
#pragma once

#include <cstdint>
#include <memory>

namespace qorv {

class DateTime;
class TimeSpan;

// Where the time comes from; the device's own clocks unless a test installs another.
class ClockSource {
 public:
  virtual ~ClockSource() = default;
  virtual double Real() const = 0;  // seconds since start, rising
  virtual DateTime Utc() const = 0;
  virtual TimeSpan Zone() const = 0;  // what local time is ahead of UTC
};

class Clock {
 public:
  static float Game();      // scaled seconds
  static float Step();      // scaled seconds of this frame
  static float RealStep();  // unscaled
  static float Scale();
  static void SetScale(float a_scale);  // 0 stops game time only
  static uint64_t Frame();
  static double Real();  // read live
  static DateTime Utc();
  static DateTime Local();
  static TimeSpan Zone();

  static void Install(std::shared_ptr<ClockSource> a_source);  // none: the device's

 private:
  friend class FrameLoop;
  static void Advance(float a_realStep);
};

}  // namespace qorv
