// Shows the frame rate: current, average, lowest and highest, and how often it has dropped below the target of the
// device. The command FPS adds it to the object of CSRManager.
#pragma once

#include <cstdint>
#include <limits>
#include <string>

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class LogSubSystem;

class FPSDisplay final : public Component {
  QORV_TYPE(FPSDisplay, Component)
 public:
  static constexpr float DEFAULT_TARGET_FPS = 30;  // for the colors, and the target if the device has none
  static constexpr float DEFAULT_HALF_FPS = 15;
  static constexpr float UPDATE_INTERVAL = 0.5f;  // seconds between updates of the texts

  static LogSubSystem& SubSys;

  void ResetValues();
  static Color GetColorForFPS(float a_fps);
  std::string ToString() const override;

  void OnStarted() override;
  void OnFrame() override;
  void OnDebugPanel() override;
  void OnDestroyed() override;

 private:
  static constexpr float c_none = std::numeric_limits<float>::max();

  void UpdateTargetFrameRate();
  void UpdateLabels();

  // The values of the current interval.
  float m_accum = 0;
  int32_t m_frames = 0;
  float m_timeLeft = UPDATE_INTERVAL;
  float m_fpsCurrent = 0;

  // The values since the last reset.
  float m_fpsTotal = 0;
  int32_t m_averageCount = 1;
  float m_fpsAverage = 0;
  float m_fpsLow = c_none;
  float m_fpsHigh = -c_none;
  int32_t m_fpsUnderTargetCount = 0;
  bool m_lastUnderTarget = false;

  float m_fpsTarget = DEFAULT_TARGET_FPS;  // 0.5 below the target of the device

  std::string m_sceneLabel;
  std::string m_fpsAverageLabel;
  std::string m_fpsCurrentLabel;
  std::string m_fpsLowLabel;
  std::string m_fpsHighLabel;
  std::string m_fpsTargetLabel;
};

}  // namespace qorv
