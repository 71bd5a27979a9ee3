/*
 * Measures the frame rate from the real time step of each frame and draws the results as an
 * overlay. OnFrame updates the statistics on every unpaused frame but rebuilds the texts only once
 * per UPDATE_INTERVAL, and OnDebugPanel draws these stored texts. The average, the extremes and
 * the number of drops run until ResetValues, which logs them first, as OnDestroyed does.
 */
#include "console/FPSDisplay.h"

#include <algorithm>

#include "console/OverlayColumn.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "engine/view/DisplaySettings.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(FPSDisplay) {}

LogSubSystem& FPSDisplay::SubSys = LogSubSystem::Create("FPS", LogLevel::All);

void FPSDisplay::OnStarted() {
  UpdateTargetFrameRate();
}

void FPSDisplay::UpdateTargetFrameRate() {
  const auto refreshRate = static_cast<float>(Display::Facts().refreshRate);
  switch (DisplaySettings::VerticalSync()) {
    case 0:
      m_fpsTarget = FrameLoop::TargetRate() > 0 ? static_cast<float>(FrameLoop::TargetRate()) : DEFAULT_TARGET_FPS;
      break;
    case 1:
      m_fpsTarget = refreshRate;
      break;
    case 2:
      m_fpsTarget = refreshRate / 2;
      break;
    default:
      break;
  }
  // The label takes the full target. The threshold is then lowered by 0.5, so that small jitter
  // does not count as a drop. At 60 Hz with a vertical sync of 2, the label is "30" and the
  // threshold 29.5.
  m_fpsTargetLabel = Fill("{0:F0}", m_fpsTarget);
  m_fpsTarget -= 0.5f;
}

void FPSDisplay::OnFrame() {
  const float step = Clock::RealStep();
  if (step <= 0) return;  // the game is paused
  m_timeLeft -= step;
  // Averages the rates of the frames, not their times: steps of 0.02 and 0.04 seconds give (50 +
  // 25) / 2 = 37.5.
  m_accum += 1 / step;
  ++m_frames;
  m_fpsCurrent = m_accum / static_cast<float>(m_frames);

  // Averages the running value of each frame. m_averageCount starts at 1 and is raised after the
  // division, so the first frame divides by 1.
  m_fpsTotal += m_fpsCurrent;
  m_fpsAverage = m_fpsTotal / static_cast<float>(m_averageCount++);
  m_fpsHigh = std::max(m_fpsCurrent, m_fpsHigh);
  m_fpsLow = std::min(m_fpsCurrent, m_fpsLow);

  // Counts drops, not slow frames: with a threshold of 29.5, the values 31, 28, 27, 31, 28 count
  // as 2.
  const bool isUnderTarget = m_fpsCurrent < m_fpsTarget;
  if (isUnderTarget && !m_lastUnderTarget) ++m_fpsUnderTargetCount;
  m_lastUnderTarget = isUnderTarget;

  if (m_timeLeft > 0) return;
  UpdateLabels();
  m_timeLeft = UPDATE_INTERVAL;
  m_accum = 0;
  m_frames = 0;
}

void FPSDisplay::UpdateLabels() {
  m_sceneLabel = Scenes::ActiveName().empty() ? "NOT FOUND" : Scenes::ActiveName();
  m_fpsCurrentLabel = Fill("{0:F2}", m_fpsCurrent);
  m_fpsAverageLabel = Fill("{0:F2}", m_fpsAverage);
  m_fpsHighLabel = Fill("{0:F2}", m_fpsHigh);
  m_fpsLowLabel = Fill("{0:F2}", m_fpsLow);
}

Color FPSDisplay::GetColorForFPS(float a_fps) {
  if (a_fps >= DEFAULT_TARGET_FPS) return OverlayColumn::Green;
  return a_fps >= DEFAULT_HALF_FPS ? OverlayColumn::Yellow : OverlayColumn::Red;
}

void FPSDisplay::OnDebugPanel() {
  OverlayColumn column({10, 10, 275, 290});
  column.Line("Scene = " + m_sceneLabel, Color::White, true);
  column.Line("CUR = " + m_fpsCurrentLabel, GetColorForFPS(m_fpsCurrent), false);
  column.Line("AVG = " + m_fpsAverageLabel, GetColorForFPS(m_fpsAverage), false);
  column.Line("LOW = " + m_fpsLowLabel, GetColorForFPS(m_fpsLow), false);
  column.Line("HIGH = " + m_fpsHighLabel, GetColorForFPS(m_fpsHigh), false);
  column.Line(Fill("Times < {0} = {1}", m_fpsTargetLabel, m_fpsUnderTargetCount),
              m_fpsUnderTargetCount < 1 ? OverlayColumn::Green : OverlayColumn::Red, false);
  if (column.Button("Reset")) ResetValues();
}

void FPSDisplay::ResetValues() {
  log::Final(SubSys.Status() + ToString());
  m_fpsTotal = 0;
  m_averageCount = 1;
  m_fpsAverage = 0;
  // Opposite extremes, so that the next measured frame replaces both.
  m_fpsHigh = -c_none;
  m_fpsLow = c_none;
  m_fpsUnderTargetCount = 0;
  m_lastUnderTarget = false;
  UpdateTargetFrameRate();
}

std::string FPSDisplay::ToString() const {
  return Fill("Scene[{0}] Average[{1:F0}] Low[{2:F0}] High[{3:F0}] Under{4}[{5}]", m_sceneLabel, m_fpsAverage, m_fpsLow,
              m_fpsHigh, m_fpsTargetLabel, m_fpsUnderTargetCount);
}

void FPSDisplay::OnDestroyed() {
  log::Final(SubSys.Status() + ToString());
}

}  // namespace qorv
