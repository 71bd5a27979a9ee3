#include "platform/timers/FrameTimers.h"

#include "platform/timers/TimeManager.h"

namespace qorv {

FrameTimer::FrameTimer(Runs a_runs, float a_scale, bool a_enabled)
    : IsEnabled(a_enabled), Scale(a_scale), m_runs(a_runs) {
  if (TimeManager::HasInstance()) StartTime = Now();
}

float FrameTimer::Now() const {
  const TimeManager* manager = TimeManager::Instance();
  if (!manager) return 0;  // the program is shutting down
  return m_runs == Runs::Always ? manager->TimeReal() : manager->TimePause();
}

void FrameTimer::Reset() {
  if (TimeManager::HasInstance()) StartTime = Now();
  IsEnabled = true;
}
void FrameTimer::Reset(float a_newScale) {
  Scale = a_newScale;
  Reset();
}

bool TimerAbsolute::CheckRunning() {
  if (IsEnabled && ElapsedTime() > Scale) IsEnabled = false;
  return IsEnabled;
}

bool TimerPausable::CheckRunning() {
  if (IsEnabled && ElapsedTime() >= Scale) IsEnabled = false;
  return IsEnabled;
}

void TimerPausable::Invalidate() {
  IsEnabled = true;
  StartTime = Now() - Scale - 0.01f;
}

}  // namespace qorv
