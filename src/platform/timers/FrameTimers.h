// Cheap interval timers in seconds on the clocks of TimeManager: for periodic checks, tap and idle times. Nobody steps
// them; they are asked.
#pragma once

namespace qorv {

class FrameTimer {
 public:
  float StartTime = 0;
  bool IsEnabled = false;
  float Scale = 0;  // how long it runs

  float ElapsedTime() const { return Now() - StartTime; }
  float RemainingTime() const { return Scale - ElapsedTime(); }                   // below 0 once the time is up
  float NormalizedTime() const { return Scale > 0 ? ElapsedTime() / Scale : 1; }  // goes on above 1
  bool IsUp() const { return IsEnabled && Scale <= ElapsedTime(); }

  // Starts anew, and enables it.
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

  // Disables it once the time is over; at the very end it still runs.
  bool CheckRunning();
  void Invalidate() { StartTime = Now() - Scale; }
};

// Stands still while the game is paused.
class TimerPausable : public FrameTimer {
 public:
  TimerPausable(float scale, bool enabled) : FrameTimer(Runs::UnlessPaused, scale, enabled) {}
  void CopyFrom(const TimerPausable& a_otherTimer) { *this = a_otherTimer; }

  // Disables it once the time is up.
  bool CheckRunning();
  void Invalidate();
};

}  // namespace qorv
