/*
 * Starts a countdown on each activation and stops it on deactivation, so an early hide and
 * reactivation gives the full time again.
 */
#include "ui/widgets/LimitedLifetime.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(LimitedLifetime) {
  QORV_FIELDS(m_secsToLive);
}

void LimitedLifetime::OnEnabled() {
  m_timerCR.Stop();
  m_timerCR = Start(HideCR());
}
void LimitedLifetime::OnDisabled() {
  m_timerCR.Stop();
}

Routine LimitedLifetime::HideCR() {
  co_await Seconds(m_secsToLive);
  Owner().SetActive(false);
}

}  // namespace qorv
