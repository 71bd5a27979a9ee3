// Simple interval timers in seconds, based on the clocks of TimeManager: for periodic checks, taps and idle times. They
// have no callbacks; callers check them.
#pragma once

namespace qorv {

class FrameTimer {
 public:
  float StartTime = 0;
  bool IsEnabled = false;
  float Scale = 0;  // duration

  float ElapsedTime() const { return Now() - StartTime; }
  float RemainingTime() const { return Scale - ElapsedTime(); }                   // negative after the end
  float NormalizedTime() const { return Scale > 0 ? ElapsedTime() / Scale : 1; }  // above 1 after the end
  bool IsUp() const { return IsEnabled && Scale <= ElapsedTime(); }

  // Restarts and enables the timer.
  void Reset();
  void Reset(float a_newScale);
  void Delay(float a_seconds) { StartTime += a_seconds; }
  void Disable() { IsEnabled = false; }

 protected:
  enum class Runs { Always, UnlessPaused };
  FrameTimer(Runs a_runs, float a_scale, bool a_enabled);
  float Now() const;

 private:
  Runs m_runs;
};

class TimerAbsolute : public FrameTimer {
 public:
  TimerAbsolute(float scale, bool enabled) : FrameTimer(Runs::Always, scale, enabled) {}
  void CopyFrom(const TimerAbsolute& a_otherTimer) { *this = a_otherTimer; }

  // Disables the timer after the end of its duration. Exactly at the end it is still running.
  bool CheckRunning();
  void Invalidate() { StartTime = Now() - Scale; }
};

// Stops while the game is paused.
class TimerPausable : public FrameTimer {
 public:
  TimerPausable(float scale, bool enabled) : FrameTimer(Runs::UnlessPaused, scale, enabled) {}
  void CopyFrom(const TimerPausable& a_otherTimer) { *this = a_otherTimer; }

  // Disables the timer at the end of its duration.
  bool CheckRunning();
  void Invalidate();
};

}  // namespace qorv
