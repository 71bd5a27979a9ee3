// The clocks of the client's interval timers (FrameTimers.h): one runs with every frame, the other stands still while
// the game is paused. Pauses nest.
#pragma once

#include "platform/instances/Singleton.h"

namespace qorv {

class TimeManager final : public MonoSingleton<TimeManager> {
  QORV_TYPE(TimeManager, MonoSingleton<TimeManager>)
 public:
  // Right behind the runner, so that all others see the same time in a frame.
  static constexpr int c_frameOrder = -99;

  bool IsPaused() const { return m_pauseCount > 0; }
  void SetIsPaused(bool a_isPaused) { m_pauseCount += a_isPaused ? 1 : -1; }

  // Seconds since this was made, and those of this frame.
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
  // Summed up exactly: after some days a float no longer moves by the length of a frame.
  double m_timeReal = 0;
  double m_timePause = 0;
};

}  // namespace qorv
