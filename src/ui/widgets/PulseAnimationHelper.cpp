/*
 * Runs one endless routine that moves the scale between two values. m_enabled keeps the last
 * request of EnablePulse, so a pulse stopped by OnDisabled resumes in OnEnabled.
 */
#include "ui/widgets/PulseAnimationHelper.h"

#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(PulseAnimationHelper) {
  QORV_FIELDS(m_startScale, m_endScale, m_totalPulseTime, m_pulseXScale, m_pulseYScale, m_pulseZScale);
}

void PulseAnimationHelper::EnablePulse(bool a_enable) {
  m_enabled = a_enable;
  UpdatePulse(a_enable);
}
void PulseAnimationHelper::OnEnabled() {
  UpdatePulse(m_enabled);
}
void PulseAnimationHelper::OnDisabled() {
  UpdatePulse(false);
}

void PulseAnimationHelper::UpdatePulse(bool a_runs) {
  // A repeated request neither restarts the pulse nor resets the scale.
  if (a_runs == m_pulse.Running()) return;
  if (a_runs) {
    m_pulse = Start(PulseCR());
  } else {
    m_pulse.Stop();
    SetScale(m_startScale);
  }
}

void PulseAnimationHelper::SetScale(float a_scale) {
  const Vector3 scale = Owner().LocalScale();
  Owner().SetLocalScale(
      {m_pulseXScale ? a_scale : scale.x, m_pulseYScale ? a_scale : scale.y, m_pulseZScale ? a_scale : scale.z});
}

Routine PulseAnimationHelper::PulseCR() {
  const float half = m_totalPulseTime * 0.5f;
  float timer = 0;
  for (bool isGrowing = true;; timer += Clock::Step()) {
    const float from = isGrowing ? m_startScale : m_endScale;
    const float to = isGrowing ? m_endScale : m_startScale;
    // Also keeps a half of 0 from being divided by. With a total of 2 seconds, half is 1, so at
    // 0.25 the scale is a quarter of the way.
    if (timer < half) {
      SetScale(Lerp(from, to, timer / half));
    } else {
      SetScale(to);
      timer = 0;
      isGrowing = !isGrowing;
    }
    co_await NextFrame();
  }
}

}  // namespace qorv
