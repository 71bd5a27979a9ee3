/*
 * Fades the group in and out for as long as the component is enabled, beginning with a fade in
 * that takes m_fadeTime.
 */
#include "ui/widgets/FlashObjectHelper.h"

#include <algorithm>

#include "engine/screen/Effects.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(FlashObjectHelper) {
  QORV_FIELDS(m_canvasGroup, m_fadeTime);
}

FlashObjectHelper::FlashObjectHelper() = default;
FlashObjectHelper::~FlashObjectHelper() = default;

void FlashObjectHelper::OnEnabled() {
  if (m_canvasGroup && !m_flashCR.Running()) m_flashCR = Start(FlashCR());
}
void FlashObjectHelper::OnDisabled() {
  m_flashCR.Stop();
}

Routine FlashObjectHelper::FlashCR() {
  float timer = 0;
  for (bool isFadingOut = false; m_canvasGroup;) {
    timer += Clock::Step();
    // Without a positive fade time each step is complete at once, so the opacity flips every
    // frame.
    const float t = m_fadeTime > 0 ? std::clamp(timer / m_fadeTime, 0.0f, 1.0f) : 1;
    // Smooth at both ends: t = 0.25 gives about 0.16.
    const float share = t * t * (3 - 2 * t);
    m_canvasGroup->SetOpacity(isFadingOut ? 1 - share : share);
    if (share >= 1) {
      isFadingOut = !isFadingOut;
      timer = 0;
    }
    co_await NextFrame();
  }
}

}  // namespace qorv
