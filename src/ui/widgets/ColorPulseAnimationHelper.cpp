/*
 * Fades a Visual between two colours with a routine that runs frame by frame. UpdatePulse alone
 * starts and stops it, while m_enabled records whether it should run and also ends the loop.
 */
#include "ui/widgets/ColorPulseAnimationHelper.h"

#include "engine/screen/Visual.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ColorPulseAnimationHelper) {
  QORV_FIELDS(m_image, m_startColor, m_endColor, m_totalPulseTime, m_playOnEnable, m_onlyPulseOnce);
}

ColorPulseAnimationHelper::ColorPulseAnimationHelper() = default;
ColorPulseAnimationHelper::~ColorPulseAnimationHelper() = default;

void ColorPulseAnimationHelper::EnablePulse(bool a_enable) {
  m_enabled = a_enable;
  UpdatePulse(a_enable);
}
void ColorPulseAnimationHelper::OnEnabled() {
  if (m_playOnEnable) UpdatePulse(m_enabled);
}
void ColorPulseAnimationHelper::OnDisabled() {
  UpdatePulse(false);
}

void ColorPulseAnimationHelper::UpdatePulse(bool a_runs) {
  // Prevents a second routine from running beside the first.
  if (a_runs == m_pulse.Running()) return;
  if (a_runs) {
    m_pulse = Start(PulseCR());
  } else {
    m_pulse.Stop();
    // A stopped routine does not reach its last line, so the colour is restored here.
    SetNewColor(m_startColor);
  }
}

void ColorPulseAnimationHelper::SetNewColor(Color a_color) {
  if (m_image) m_image->SetColor({a_color.r, a_color.g, a_color.b, 1});
}

Routine ColorPulseAnimationHelper::PulseCR() {
  const float half = m_totalPulseTime * 0.5f;
  float timer = 0;
  for (bool isLeaving = true; m_enabled; timer += Clock::Step()) {
    const Color from = isLeaving ? m_startColor : m_endColor;
    const Color to = isLeaving ? m_endColor : m_startColor;
    // With a total of 2 seconds, half is 1, and a timer of 0.25 gives a quarter of the way. A
    // total of 0 never gets here, which avoids the division.
    if (timer < half) {
      SetNewColor(Lerp(from, to, timer / half));
    } else {
      SetNewColor(to);
      // One pulse is the way out and back, so it ends only after the return.
      if (m_onlyPulseOnce && !isLeaving) m_enabled = false;
      timer = 0;
      isLeaving = !isLeaving;
    }
    co_await NextFrame();
  }
  SetNewColor(m_startColor);
}

}  // namespace qorv
