// The clocks for the interval timers in FrameTimers.h: one also runs while the game is paused, the other does not.
// Pauses can be nested.
#pragma once

#include "platform/instances/Singleton.h"

namespace qorv {

class TimeManager final : public MonoSingleton<TimeManager> {
  QORV_TYPE(TimeManager, MonoSingleton<TimeManager>)
 public:
  // Directly after Runnable, so that all other components see the same time during a frame.
  static constexpr int c_frameOrder = -99;

  bool IsPaused() const { return m_pauseCount > 0; }
  void SetIsPaused(bool a_isPaused) { m_pauseCount += a_isPaused ? 1 : -1; }

  // Seconds since this object was created, and seconds of the current frame.
  float TimeReal() const { return static_cast<float>(m_timeReal); }
  float TimePause() const { return static_cast<float>(m_timePause); }
  float DeltaTimeReal() const { return m_deltaTimeReal; }
  float DeltaTimePause() const { return m_deltaTimePause; }
  void SetTimeReal(float a_seconds) { m_timeReal = a_seconds; }
  void SetTimePause(float a_seconds) { m_timePause = a_seconds; }

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnFrame() override;

 private:
  int32_t m_pauseCount = 0;
  float m_deltaTimeReal = 0;
  float m_deltaTimePause = 0;
  // Summed in double precision: after some days, adding the duration of a frame to a float would have no effect.
  double m_timeReal = 0;
  double m_timePause = 0;
};

}  // namespace qorv
